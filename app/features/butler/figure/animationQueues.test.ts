import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ButlerBubbleAction, ButlerInfo } from '../../../../shared/records/butler'
import { appEventBus } from '../../../core/AppEventBus'
import { answerCalls } from '../../../net/testing'
import { butlerService } from '../ButlerService'
import { butlerStore } from '../ButlerStore'
import { ButlerChangedEvent } from '../events'
import type { ActionQueue } from './ActionQueue'
import { ButlerAnimationQueue } from './ButlerAnimationQueue'
import { ButlerEggAnimationQueue, eggStandby } from './ButlerEggAnimationQueue'

type Step = string | { identifier: string; loop?: boolean; duration?: number }
const action = (shape: string, priority: number, ...steps: Step[]) =>
  ButlerBubbleAction.fromJson({
    shape,
    priority,
    action_message: typeof steps[0] === 'string' ? steps[0] : '',
    animation: steps.map((step) => (typeof step === 'string' ? { identifier: step } : step)),
  })
const hatched = { phase: 3, action: { list: [action('bear', 0, { identifier: 'daiji', loop: true })] } }
const egg = { phase: 1, action: { list: [action('egg', 1, { identifier: 'egg-huxi', loop: true })] } }

const playing = (queue: ActionQueue) => queue.skeletonController.valueOrNull?.playing?.name
/** Time goes on, in small steps as a screen draws. */
async function pass(queue: ActionQueue, seconds: number): Promise<void> {
  for (let passed = 0; passed < seconds; passed += 0.1) {
    queue.skeletonController.value.advance(0.1)
    await vi.advanceTimersByTimeAsync(100)
  }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function shown(butler: object, told: string[] = []): Promise<ButlerAnimationQueue> {
  answerCalls({ 'GET /api/keeper': () => butler })
  butlerStore().saveButlerInfo(ButlerInfo.fromJson(JSON.parse(JSON.stringify(butler))))
  const queue = new ButlerAnimationQueue('测试', ({ action_message }) => told.push(action_message))
  await queue.showFigure()
  await pass(queue, 0.1)
  return queue
}

test('an action waits its turn, unless it is urgent; at the end the butler stands by again', async () => {
  const told: string[] = []
  const queue = await shown(hatched, told)
  expect(playing(queue)).toBe('daiji')
  queue.enqueueButlerAnimations([action('bear', 0, 'a-happy-tiao')], '测试')
  expect(playing(queue)).toBe('daiji')
  await pass(queue, 4)
  expect(playing(queue)).toBe('a-happy-tiao')
  queue.enqueueButlerAnimations([action('bear', 1, 'gift-food-ck', 'food-finnish')], '测试')
  await pass(queue, 0.1)
  expect(playing(queue)).toBe('gift-food-ck')
  await pass(queue, 4.5)
  expect(playing(queue)).toBe('food-finnish')
  await pass(queue, 3)
  expect(playing(queue)).toBe('daiji')
  expect(told).toEqual(['', 'a-happy-tiao', 'gift-food-ck', ''])
})

test('a short action is followed by the next one', async () => {
  const queue = await shown(hatched)
  queue.enqueueButlerAnimations([action('bear', 1, 'b-unhappy-emo-on')], '测试')
  queue.enqueueButlerAnimations([action('bear', 0, 'gift-food-ck')], '测试')
  await pass(queue, 1)
  expect(playing(queue)).toBe('gift-food-ck')
})

test('a bear that has become hungry looks so: since it was last seen, and while it is looked at', async () => {
  const resting = (identifier: string) => ({
    phase: 3,
    action: { list: [action('bear', 0, { identifier, loop: true })] },
  })
  butlerStore().saveButlerInfo(ButlerInfo.fromJson(hatched))
  const answers = { 'GET /api/keeper': resting('d-hungry-chixu') }
  answerCalls(answers)
  const queue = new ButlerAnimationQueue('测试')
  await queue.showFigure()
  await pass(queue, 0.3)
  expect(playing(queue)).toBe('d-hungry-chixu')
  answers['GET /api/keeper'] = resting('b-unhappy-emo-chixu')
  await butlerService().refreshButlerState()
  queue.followMood()
  await pass(queue, 0.3)
  expect(playing(queue)).toBe('b-unhappy-emo-chixu')
})

test.each([
  ['without steps', [action('bear', 1)]],
  ['of another figure', [action('bear', 1, 'a-happy-tiao', 'egg-poke')]],
  ['of no figure', [action('cat', 1, 'daiji')]],
])('an action %s is refused as a whole', async (_, actions) => {
  const queue = await shown(hatched)
  queue.enqueueButlerAnimations(actions, '测试')
  await pass(queue, 0.1)
  expect(playing(queue)).toBe('daiji')
})

test('the same action twice in a row is played once', async () => {
  const told: string[] = []
  const queue = await shown(hatched, told)
  const jump = action('bear', 0, 'a-happy-tiao')
  queue.enqueueButlerAnimations([jump, jump], '测试')
  await pass(queue, 12)
  expect(told.filter((words) => words === 'a-happy-tiao')).toHaveLength(1)
})

test('a loop gives way to the next step after its duration', async () => {
  const queue = await shown(hatched)
  const loop = { identifier: 'a-happy-yaohuang-chixu', loop: true, duration: 5 }
  queue.enqueueButlerAnimations([action('bear', 1, loop, 'food-finnish')], '测试')
  await pass(queue, 4.5)
  expect(playing(queue)).toBe('a-happy-yaohuang-chixu')
  await pass(queue, 1)
  expect(playing(queue)).toBe('food-finnish')
})

test('the egg becomes a bear when there is something for the bear to do, and stays one', async () => {
  const queue = await shown(egg)
  expect(playing(queue)).toBe('egg-huxi')
  queue.enqueueButlerAnimations([action('bear', 1, 'gift-food-hb')], '测试')
  await pass(queue, 0.3)
  expect(playing(queue)).toBe('gift-food-hb')
  queue.enqueueButlerAnimations([action('egg', 1, 'egg-yao')], '测试')
  await pass(queue, 0.1)
  expect(playing(queue)).toBe('daiji')
})

test('an egg cracks also when its figure comes after the knock', async () => {
  answerCalls({ 'GET /api/keeper': hatched })
  const queue = new ButlerEggAnimationQueue('测试')
  queue.enqueueButlerAnimations([action('egg', 1, 'egg-poke')], '测试', true)
  await queue.showFigure()
  await pass(queue, 0.1)
  expect(playing(queue)).toBe('egg-poke')
})

test('once the egg has cracked nothing calls it back, and the pages move on a second later', async () => {
  answerCalls({ 'GET /api/keeper': hatched })
  const moves: number[] = []
  appEventBus().subscribeEvent(
    ButlerChangedEvent,
    ({ refreshTab, butlerInfo }) => refreshTab && moves.push(butlerInfo.phase),
    'test',
  )
  const queue = new ButlerEggAnimationQueue('测试')
  await queue.showFigure()
  expect(playing(queue)).toBe('egg-huxi')
  queue.enqueueButlerAnimations([action('egg', 1, 'egg-poke')], '测试', true)
  queue.enqueueButlerAnimations([eggStandby()], '测试')
  await pass(queue, 4.5)
  expect([playing(queue), moves]).toEqual(['egg-poke', []])
  await pass(queue, 1)
  expect([playing(queue), moves]).toEqual(['egg-poke', [3]])
})
