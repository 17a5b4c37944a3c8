import { expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, appRouter, definePage, setAppRouter } from '../../core/router'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { SavingsPlanForm } from '../plan/SavingsPlanForm'
import { WishCompleteViewModel } from './complete/WishCompleteViewModel'
import { WishEditorViewModel } from './editor/WishEditorViewModel'
import { WishCompletedEvent, WishCreatedEvent } from './events'

const lost = { code: -1, data: null, msg: '' }
const aPage = definePage({ viewModel: () => new BaseViewModel(), view: () => null })

function editor() {
  const page = new WishEditorViewModel()
  page.name.value = ' 看极光 '
  page.amount.value = 19.99
  page.targetDate.value = '2027.03.08'
  return { page, save: () => page.saveAndClose() }
}

function completion() {
  const page = new WishCompleteViewModel(SavingsPlanForm.fromJson({ id: 7, title: '看极光', target: 1999 }))
  return { page, save: () => page.submitWishCompletion() }
}

test.each([
  {
    ...{ open: editor, call: 'POST /api/wish', Event: WishCreatedEvent },
    sent: { title: '看极光', target: 1999, end_time: '2027-03-08', cover: '', remark: '' },
  },
  {
    ...{ open: completion, call: 'PUT /api/wish/complete/7', Event: WishCompletedEvent },
    sent: { title: '看极光', target: 1999, remark: '' },
  },
])('$call is sent once at a time, and known to the server when it comes again', async (expected) => {
  setAppRouter(new AppRouter({ loadPage: async () => aPage, redirect: () => null, onLoadFailed() {} }))
  let answer: object = lost
  const calls = answerCalls({ [expected.call]: () => answer })
  const fired: unknown[] = []
  appEventBus().subscribeEvent(expected.Event, (event) => fired.push(event), 'test')
  const { save } = expected.open()
  await Promise.all([save(), save()])
  expect([calls.length, fired]).toEqual([1, []])
  answer = { id: 7 }
  await save()
  await Promise.resolve()
  expect(fired).toHaveLength(1)
  const [first, second] = calls as [HttpRequest, HttpRequest]
  expect(second.headers['X-Request-ID']).toBe(first.headers['X-Request-ID'])
  expect(second.body).toMatchObject(expected.sent)
})

test('covers that had not come with the page are asked for again by a tap', async () => {
  const open = vi.spyOn(appRouter(), 'push').mockResolvedValue('http://pocket.test/2.png')
  const toasts = vi.spyOn(toast, 'showToast').mockReturnValue()
  const answers: Record<string, unknown> = { 'GET /api/plan/covers': lost }
  answerCalls(answers)
  const page = new WishEditorViewModel()
  page.initViewModel()
  await page.openWishCoverPicker()
  expect([toasts.mock.lastCall, open.mock.calls]).toEqual([['暂时只有一个封面呢'], []])
  answers['GET /api/plan/covers'] = [{ url: 'http://pocket.test/1.png' }, { url: 'http://pocket.test/2.png' }]
  await page.openWishCoverPicker()
  expect(page.cover.value).toBe('http://pocket.test/2.png')
})

test('a wish needs a name and an amount', async () => {
  const calls = answerCalls({})
  const page = new WishEditorViewModel()
  page.amount.value = 0.01
  page.name.value = '  '
  expect(page.canSave).toBe(false)
  expect(await page.saveWish()).toBeNull()
  page.name.value = '看'
  expect(page.canSave).toBe(true)
  expect(calls).toEqual([])
})
