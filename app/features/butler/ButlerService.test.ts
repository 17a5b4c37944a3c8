import { beforeEach, expect, test, vi } from 'vitest'
import { ButlerInfo, ButlerTask } from '../../../shared/records/butler'
import { appEventBus } from '../../core/AppEventBus'
import { forgetSingles } from '../../core/single'
import { answerCalls } from '../../net/testing'
import { logout } from '../account/logout'
import { refreshUserProfile } from '../account/profileSync'
import { userStore } from '../account/UserStore'
import { imService } from '../chat/IMService'
import { butlerService } from './ButlerService'
import { butlerStore } from './ButlerStore'
import { ButlerChangedEvent, ButlerRedDotEvent } from './events'

const settled = () => vi.waitFor(() => new Promise((done) => setTimeout(done)))
const nameOf = (butler: ButlerInfo | null) => butler?.keeper_name

beforeEach(() => userStore().saveUserInfoJson({ id: 1 }))

test('what the server tells of is shown, kept for the next start, and told to the open pages', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const calls = answerCalls({
    'GET /api/keeper': { keeper_name: '团子', phase: 1, hatch_time: 100 },
    'GET /api/keeper/dot': { mood: true, satiety: false },
  })
  const told: unknown[] = []
  appEventBus().subscribeEvent(ButlerChangedEvent, ({ refreshTab }) => told.push(refreshTab), 'changed')
  appEventBus().subscribeEvent(ButlerRedDotEvent, ({ moodDot }) => told.push({ moodDot }), 'dots')
  expect(butlerService().currentButlerInfo).toBeNull()
  for (const type of [8, 10, 4]) await imService().onCmdMessage(JSON.stringify({ type }))
  await settled()
  expect(calls).toHaveLength(2)
  expect(told).toEqual([false, { moodDot: true }])

  vi.setSystemTime(Date.now() + 40_000)
  forgetSingles()
  expect(nameOf(butlerService().currentButlerInfo)).toBe('团子')
  expect(butlerService().secondsToHatching()).toBeLessThanOrEqual(60)
  vi.useRealTimers()
})

test('an older answer never takes the place of a newer one', async () => {
  const answers: ((butler: object) => void)[] = []
  answerCalls({ 'GET /api/keeper': () => new Promise((answer) => answers.push(answer)) })
  const both = [butlerService().fetchButlerState(), butlerService().fetchButlerState()]
  await settled()
  answers[1]?.({ keeper_name: '新' })
  await settled()
  answers[0]?.({ keeper_name: '旧' })
  expect((await Promise.all(both)).map(nameOf)).toEqual(['新', '新'])
})

test.each([
  ['a sign-out', false, () => logout('')],
  ['another pairing', true, () => void refreshUserProfile()],
])('nobody sees the butler of before %s, also when its answer comes late', async (_, isSignedIn, change) => {
  const answers: ((butler: object) => void)[] = []
  answerCalls({
    'GET /api/keeper': () => new Promise((answer) => answers.push(answer)),
    'GET /api/user/profile': { me: { id: 1 }, ta: { id: 3 }, match: { id: 8 } },
  })
  userStore().saveMatchInfo({ id: 7 })
  butlerStore().saveButlerInfo(ButlerInfo.fromJson({ keeper_name: '旧' }))
  const asked = butlerService().fetchButlerState()
  expect(nameOf(butlerService().currentButlerInfo)).toBe('旧')
  change()
  await settled()
  answers[0]?.({ keeper_name: '旧' })
  await settled()
  expect([butlerService().currentButlerInfo, butlerStore().readSavedButlerInfo()]).toEqual([null, null])
  answers[1]?.({ keeper_name: '新' })
  expect(nameOf(await asked)).toBe(isSignedIn ? '新' : undefined)
})

test('a reward that is refused shows the state as it is', async () => {
  const calls = answerCalls({
    'GET /api/keeper': {},
    'GET /api/keeper/task/reward/42': { code: 400, data: null },
  })
  await butlerService().claimButlerTaskReward(ButlerTask.fromJson({ task_id: 42 }))
  expect(calls.map(({ path }) => path)).toEqual(['/api/keeper/task/reward/42', '/api/keeper'])
})
