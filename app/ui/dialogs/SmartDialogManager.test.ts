import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, appRouter, definePage, setAppRouter } from '../../core/router'
import { dismissOverlay, leavingTime, showOverlay } from '../overlay'
import { SmartDialogManager } from './SmartDialogManager'

let queue: SmartDialogManager
let shown: string[]
let closeShown: (result?: string) => void

beforeEach(() => {
  vi.useFakeTimers()
  queue = new SmartDialogManager()
  shown = []
})
afterEach(() => {
  vi.useRealTimers()
})

const dialog = (name: string) => () => {
  shown.push(name)
  return new Promise<string | undefined>((close) => {
    closeShown = close
  })
}
async function close(result?: string) {
  closeShown(result)
  await vi.advanceTimersByTimeAsync(100)
}

test('dialogs come one by one, the most important first, among equals the newest', async () => {
  void queue.showQueuedDialog(dialog('open'))
  void queue.showQueuedDialog(dialog('low'))
  void queue.showQueuedDialog(dialog('newer low'))
  void queue.showQueuedDialog(dialog('high'), { priority: 'high' })
  void queue.showQueuedDialog(dialog('normal'), { priority: 'normal' })
  expect(shown).toEqual(['open'])
  for (let count = 0; count < 5; count += 1) await close()
  expect(shown).toEqual(['open', 'high', 'normal', 'newer low', 'low'])
})

test('a tag waits or shows once, and is free again when its dialog has closed', async () => {
  const first = queue.showQueuedDialog(dialog('first'), { tag: 'match' })
  expect(await queue.showQueuedDialog(dialog('second'), { tag: 'match' })).toBeUndefined()
  await close('yes')
  expect(await first).toBe('yes')
  void queue.showQueuedDialog(dialog('third'), { tag: 'match' })
  expect(shown).toEqual(['first', 'third'])
})

test.each([
  ['later', () => Promise.reject(new Error('broken'))],
  [
    'at once',
    () => {
      throw new Error('broken')
    },
  ],
])('a dialog that fails %s tells its caller and does not stop the next', async (_when, fail) => {
  const failed = expect(queue.showQueuedDialog(fail, { tag: 'broken' })).rejects.toThrow('broken')
  void queue.showQueuedDialog(dialog('next'))
  await vi.advanceTimersByTimeAsync(100)
  await failed
  expect(shown).toEqual(['next'])
})

test('what can wait covers neither another page nor what somebody has opened', async () => {
  const page = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
  setAppRouter(new AppRouter({ loadPage: () => page, redirect: () => null, onLoadFailed() {} }))
  queue = new SmartDialogManager()
  await appRouter().go('/home')
  void appRouter().push('/bill')
  await vi.advanceTimersByTimeAsync(0)
  void queue.showQueuedDialog(dialog('offer'), { waitsForHome: true })
  void queue.showQueuedDialog(dialog('urgent'))
  await close()
  expect(shown).toEqual(['urgent'])
  void showOverlay('sheet', { tag: 'sheet' })
  appRouter().pop()
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown).toEqual(['urgent'])
  dismissOverlay('sheet')
  await vi.advanceTimersByTimeAsync(leavingTime)
  expect(shown).toEqual(['urgent', 'offer'])
})
