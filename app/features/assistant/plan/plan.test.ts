import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { answerCalls } from '../../../net/testing'
import { BillSaveEvent } from '../../bill/events'
import { AssistantExclusivePlanViewModel } from './AssistantExclusivePlanViewModel'
import type { ExclusiveTaskViewModel } from './ExclusiveTaskViewModel'

const guide = { areAnswersKept: vi.fn(async () => true), openHome: vi.fn(async () => {}) }
const push = vi.fn(async () => {})
let page: AssistantExclusivePlanViewModel
let task: ExclusiveTaskViewModel

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  answerCalls({ 'GET /api/configs/v2': {} })
  push.mockClear()
  appRouter().push = push as never
  page = new AssistantExclusivePlanViewModel({ goalText: '', tagTitle: '', tags: [] }, guide)
  page.initViewModel()
  void page.onAnalysisNext()
  task = page.firstTask.value
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the first task stays open until a bill is saved, and is celebrated once', async () => {
  await task.startExclusiveTask('去完成')
  expect([push.mock.calls.length, task.stage.value]).toEqual([1, 'open'])
  // "再记" saves, and the editor then closes without a result.
  push.mockImplementationOnce(async () => appEventBus().fireEvent(new BillSaveEvent()))
  void task.startExclusiveTask('记一笔')
  await vi.advanceTimersByTimeAsync(5000)
  expect([task.stage.value, page.showStartButton.value]).toEqual(['praised', false])
  await vi.advanceTimersByTimeAsync(400)
  expect(page.showStartButton.value).toBe(true)
  await task.startExclusiveTask('记一笔')
  expect(push).toHaveBeenCalledTimes(2)
})

test('it opens nothing while the server lacks the answers; the plan is in reach once all was told', async () => {
  guide.areAnswersKept.mockResolvedValueOnce(false)
  await task.startExclusiveTask('记一笔')
  expect(push).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(7800)
  expect(page.swipeEnabled.value).toBe(false)
  await vi.advanceTimersByTimeAsync(100)
  expect(page.swipeEnabled.value).toBe(true)
})
