import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ButlerPhase } from '../../../../shared/records/butler'
import { appEventBus } from '../../../core/AppEventBus'
import { host } from '../../../host/bridge'
import { answerCalls } from '../../../net/testing'
import { MatchStateEvent } from '../../account/events'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { butlerService } from '../ButlerService'
import { ButlerTabViewModel } from '../ButlerTabViewModel'
import { ButlerEggViewModel } from './ButlerEggViewModel'

const { incubating, unhatch, hatched } = ButlerPhase

/** As the server has it; none while it can't be reached. */
let butler: object | undefined
let calls: ReturnType<typeof answerCalls>
const callsTo = (call: string) => calls.filter(({ method, path }) => `${method} ${path}` === call).length

beforeEach(() => {
  vi.useFakeTimers()
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  userStore().saveUserInfoJson({ id: 1 })
  calls = answerCalls({ 'GET /api/keeper': () => butler, 'PUT /api/keeper/break': {} })
})
afterEach(() => vi.useRealTimers())
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

test('a butler that could not be loaded says so, and loads when asked or when the server is back', async () => {
  butler = undefined
  const page = new ButlerTabViewModel()
  const state = () => [page.butler.valueOrNull?.phase, page.hasFailed.value]
  page.initViewModel()
  expect(state()).toEqual([undefined, false])
  await pass()
  expect(state()).toEqual([undefined, true])
  void page.reloadAdoptedButler()
  expect(state()).toEqual([undefined, false])
  await pass()
  butler = { phase: incubating.number }
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await pass()
  expect(state()).toEqual([incubating.number, false])
})

test('the page stays with the egg until it has cracked, and leaves a former butler at once', async () => {
  butler = { phase: unhatch.number }
  const page = new ButlerTabViewModel()
  page.initViewModel()
  await pass()
  butler = { phase: hatched.number }
  await imService().onCmdMessage('{"type": 8}')
  await pass()
  expect(butlerService().currentButlerInfo?.phase).toBe(hatched.number)
  expect(page.butler.valueOrNull?.phase).toBe(unhatch.number)

  butlerService().resetButlerState()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await Promise.resolve()
  expect(page.butler.valueOrNull).toBeNull()
})

test('the countdown runs to a moment, and then asks one call at a time until the egg is ready', async () => {
  butler = { phase: incubating.number, hatch_time: 90_061 }
  await butlerService().fetchButlerState()
  const egg = new ButlerEggViewModel()
  egg.initViewModel()
  expect(egg.hatchCountdown.value).toEqual({ days: 1, hours: 1, minutes: 1, seconds: 1 })
  // The page wasn't seen meanwhile.
  vi.setSystemTime(Date.now() + 90_058_000)
  await pass(1000)
  expect(egg.hatchCountdown.value).toEqual({ days: 0, hours: 0, minutes: 0, seconds: 2 })

  let answer: (butler: object) => void = () => {}
  calls = answerCalls({ 'GET /api/keeper': () => new Promise((done) => (answer = done)) })
  await pass(5000)
  expect(callsTo('GET /api/keeper')).toBe(1)
  answer({ phase: incubating.number, hatch_time: 0 })
  await pass(1000)
  expect(callsTo('GET /api/keeper')).toBe(2)
  answer({ phase: unhatch.number })
  await pass(5000)
  expect([callsTo('GET /api/keeper'), egg.phase]).toEqual([2, unhatch])
  egg.disposeViewModel()
})

test('a knock counts once within two seconds, and only when the egg is ready', async () => {
  const egg = new ButlerEggViewModel()
  const knocks = async (phase: ButlerPhase) => {
    butler = { phase: phase.number }
    await butlerService().fetchButlerState()
    for (const _ of [1, 2, 3]) void egg.pokeButlerEgg()
    await pass()
    return callsTo('PUT /api/keeper/break')
  }
  expect(await egg.pokeButlerEgg()).toBeUndefined()
  expect(await knocks(incubating)).toBe(0)
  expect(await knocks(unhatch)).toBe(1)
  await pass(1999)
  expect(await knocks(unhatch)).toBe(1)
  await pass(1)
  expect(await knocks(unhatch)).toBe(2)
})

test('both eggs crack when one of the two has knocked, and nothing else moves them', async () => {
  const egg = new ButlerEggViewModel()
  egg.initViewModel()
  const played = vi.spyOn(egg.animations, 'enqueueButlerAnimations').mockReturnValue()
  const step = (identifier: string) => ({ identifier })
  const list = [
    { shape: 'egg', animation: [step('egg-yao'), step('egg-poke')] },
    { shape: 'egg', animation: [step('egg-yao')] },
    { shape: 'bear', animation: [step('egg-poke')] },
  ]
  await imService().onCmdMessage(JSON.stringify({ type: 6, list, from_break: true }))
  const [[actions, , isLast] = []] = played.mock.calls
  expect(actions?.map(({ animation }) => animation.map(({ identifier }) => identifier))).toEqual([
    ['egg-poke'],
  ])
  expect(isLast).toBe(true)
  egg.disposeViewModel()
})
