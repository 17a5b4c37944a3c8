import { beforeEach, expect, test, vi } from 'vitest'
import { formatDate, minutePattern } from '../../../shared/dates'
import { SopFileType, SubmitType } from '../../../shared/records/feedback'
import type { RoutePath } from '../../../shared/routes'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../core/router'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { host } from '../../host/bridge'
import { connectivityService } from '../../host/ConnectivityService'
import { answerCalls, answerUploads } from '../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'
import * as toast from '../../ui/toast'
import { loadFeedbackDraft } from './feedbackDraft'
import { BugFeedbackViewModel } from './form/BugFeedbackViewModel'
import { OccurrenceTimeVM } from './form/OccurrenceTimeVM'
import { feedbackOption } from './form/SopTabOption'
import { SopTabViewModel } from './form/SopTabViewModel'
import { pages } from './pages'
import { checkFeedbackReplyRemind, clearFeedbackReplyRemind } from './replyRemind'
import { type FeedbackDraftFile, setSopConfig } from './SopHostConfig'
import { sopStore } from './SopStore'

const { bug, feedback } = SubmitType
let userId: string
/** On the phone, by their paths. */
let files: Map<string, File>

beforeEach(() => {
  userId = '7'
  files = new Map()
  answerCalls({})
  setSopConfig({
    currentUserId: () => userId,
    uploadMaxSizeMb: 200,
    homeRoute: '/home',
  })
  host.provide('files', {
    write: ({ path, content }: { path: string; content: File }) => void files.set(path, content),
    read: (path: string) => files.get(path) ?? Promise.reject(new Error('gone')),
    remove: (path: string) => void files.delete(path),
  })
})

const aVideo = (): FeedbackDraftFile => ({
  file: new File(['film'], 'a.mp4'),
  thumbnail: new Blob([Uint8Array.of(0, 255)]),
  fileType: SopFileType.video,
})

function openPage(): BugFeedbackViewModel {
  const page = new BugFeedbackViewModel()
  page.initViewModel()
  return page
}
const formOf = (page: BugFeedbackViewModel, kind: SubmitType = bug) => {
  page.show(kind)
  return page.formOf(kind) as SopTabViewModel
}
/** The answer to the question about the draft; none when it must not come. */
async function leave(page: BugFeedbackViewModel, answer?: boolean): Promise<void> {
  const closed = vi.spyOn(appRouter(), 'go').mockResolvedValue(true)
  const left = page.leave()
  expect(isOverlayShowing('FeedbackDraftDialog')).toBe(answer !== undefined)
  if (answer !== undefined) dismissOverlay('FeedbackDraftDialog', answer)
  await left
  expect(closed).toHaveBeenCalledOnce()
  closed.mockRestore()
  page.disposeViewModel()
}

test('a draft comes back with its files, and goes when the form is left empty', async () => {
  const page = openPage()
  const form = formOf(page)
  form.desc.value = ' '
  form.time.value = new Date(2026, 11, 30, 12, 30)
  form.files.addItem(aVideo())
  await leave(page, true)
  expect(files.size).toBe(1)

  const again = openPage()
  const restored = formOf(again)
  expect([restored.desc.value, restored.category.valueOrNull]).toEqual([' ', null])
  expect(formatDate(restored.time.value, minutePattern)).toBe('2026-12-30 12:30')
  // The files are still on their way: nothing is lost by leaving at once.
  expect(restored.isFilled).toBe(true)
  await leave(again, true)
  const draft = await loadFeedbackDraft(bug)?.files
  expect(draft).toMatchObject([{ fileType: SopFileType.video }])
  expect([...new Uint8Array((await draft?.[0]?.thumbnail?.arrayBuffer()) ?? [])]).toEqual([0, 255])

  const last = openPage()
  const emptied = formOf(last)
  await vi.waitFor(() => expect(emptied.files.length).toBe(1))
  emptied.desc.value = ''
  emptied.time.value = null
  emptied.files.clearList()
  await leave(last)
  expect([loadFeedbackDraft(bug), files.size]).toEqual([null, 0])
})

test('a form that was never shown keeps its draft, be it blanks; "no" removes those that were', async () => {
  const page = openPage()
  for (const kind of [bug, feedback]) formOf(page, kind).desc.value = ' '
  await leave(page, true)
  await leave(openPage(), false)
  expect([loadFeedbackDraft(bug), loadFeedbackDraft(feedback)?.desc]).toEqual([null, ' '])
})

test('without room for a draft the page stays open, and the earlier draft too', async () => {
  const page = openPage()
  formOf(page).desc.value = 'first'
  await leave(page, true)
  const next = openPage()
  const form = formOf(next)
  form.desc.value = 'second'
  form.files.addItem(aVideo())
  host.provide('files', { write: () => Promise.reject(new Error('full')), remove() {} })
  const closed = vi.spyOn(appRouter(), 'go')
  const left = next.leave()
  dismissOverlay('FeedbackDraftDialog', true)
  await left
  expect(closed).not.toHaveBeenCalled()
  expect(loadFeedbackDraft(bug)?.desc).toBe('first')
})

test.each(['no JSON', '{"desc":"x"}', '{"sopFiles":[{"file_image":"a","file_type":"song"}]}'])(
  'the draft %s counts as none',
  (text) => {
    setStoreValue(text, 'bug_sop', sopStore())
    expect(loadFeedbackDraft(bug)).toBeNull()
  },
)

test('somebody else who signs in finds neither draft nor dot; who comes back does', async () => {
  answerCalls({ 'GET /bug/fenmo/7/reply/remind': 2 })
  const page = openPage()
  formOf(page).files.addItem(aVideo())
  await leave(page, true)
  await checkFeedbackReplyRemind()
  userId = ''
  expect(sopStore().hasNewReply.value).toBe(true)
  userId = '7'
  expect(loadFeedbackDraft(bug)).not.toBeNull()
  userId = '8'
  expect([loadFeedbackDraft(bug), sopStore().hasNewReply.value]).toEqual([null, false])
  await vi.waitFor(() => expect(files.size).toBe(0))
})

test.each([
  // stored, the server's count, stored then, red dot
  [0, 2, 2, true],
  [3, 0, 3, true],
  [0, 0, 0, false],
  [0, undefined, 0, false],
])('with %i kept and %s told, %i unread answers are kept', async (kept, told, count, isShown) => {
  const box = new StoreBox('mx_sop_store')
  setStoreValue(kept, 'remindBug', sopStore())
  answerCalls({ 'GET /bug/fenmo/7/reply/remind': told })
  expect(await checkFeedbackReplyRemind()).toBe(told !== undefined)
  expect([getStoreValue(0, 'remindBug', box), sopStore().hasNewReply.value]).toEqual([count, isShown])
  clearFeedbackReplyRemind()
  expect([getStoreValue(9, 'remindBug', box), sopStore().hasNewReply.value]).toEqual([0, false])
})

test('a count from before the answers were looked at brings no dot back', async () => {
  answerCalls({ 'GET /bug/fenmo/7/reply/remind': 2 })
  const late = checkFeedbackReplyRemind()
  clearFeedbackReplyRemind()
  await late
  expect(sopStore().hasNewReply.value).toBe(false)
  await checkFeedbackReplyRemind()
  expect(sopStore().hasNewReply.value).toBe(true)
})

test('a report goes without the files that fail, whatever the phone says of its connection, and again under the same name until the server has it', async () => {
  connectivityService().isOnline.value = false
  const upload = answerUploads()
  upload.mockReturnValueOnce({ clientError: { code: -1, message: '上传中断' } })
  let isThere = false
  const calls = answerCalls({
    'POST /bug/submit': () => ({ code: isThere ? 200 : 500, data: null, msg: '' }),
  })
  const done = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined as never)
  const form = new SopTabViewModel(feedbackOption)
  form.initViewModel()
  await form.submitFeedbackForm()
  expect(form.submitAttempted.value).toBe(true)
  form.desc.value = ' '
  for (const name of ['a.png', 'b.png'])
    form.files.addItem({ file: new File([name], name), thumbnail: null, fileType: SopFileType.image })
  await form.submitFeedbackForm()
  expect([form.desc.value, form.files.length, done.mock.calls]).toEqual([' ', 2, []])
  isThere = true
  await form.submitFeedbackForm()

  const [first, second, ...others] = calls.filter(({ path }) => path === '/bug/submit')
  expect(others).toEqual([])
  const image = (name: string) => ({ url: `http://files.test/${name}`, type: 'image' })
  expect(first?.body).toEqual({
    biz: 'fenmo',
    user_id: '7',
    desc: ' ',
    feedback_type: 'feedback',
    resources: [image('b.png')],
    version: '',
    mobile: '--',
  })
  expect(second?.body).toMatchObject({ resources: [image('a.png'), image('b.png')] })
  expect(second?.headers['X-Request-ID']).toBe(first?.headers['X-Request-ID'])
  expect(upload).toHaveBeenCalledTimes(3)
  const hardToGuess = expect.stringMatching(/^mx_sop\/fenmo\/7\/\d+_[0-9a-f]{32}\.png$/)
  expect(upload).toHaveBeenCalledWith(expect.objectContaining({ key: hardToGuess }))
  expect([form.desc.value, form.files.length]).toEqual(['', 0])
  expect(done).toHaveBeenCalledWith('/sop_home/sop_comlete', feedback)
})

test('a report whose answer got lost stays as it is when another text follows it, also in its draft', async () => {
  const calls = answerCalls({ 'POST /bug/submit': { code: -1, data: null, msg: '' } })
  const send = async (text?: string) => {
    const page = openPage()
    const form = formOf(page, feedback)
    if (text) form.desc.value = text
    await form.submitFeedbackForm()
    await leave(page, true)
  }
  await send('账单不见了')
  await send()
  await send('图标太小')
  const [first, again, other] = calls
    .filter(({ path }) => path === '/bug/submit')
    .map(({ headers }) => headers['X-Request-ID'])
  expect(again).toBe(first)
  expect(other).not.toBe(first)
})

test('after one report was sent, the way back asks about the other one', async () => {
  answerCalls({ 'POST /bug/submit': {} })
  const load = (path: RoutePath) =>
    pages[path] ?? { viewModel: () => new (class extends BaseViewModel {})(), view: () => null }
  setAppRouter(new AppRouter({ loadPage: load, redirect: () => null, onLoadFailed() {} }))
  const open = () => appRouter().top?.state.path
  await appRouter().go('/sop_home')
  const sendIdea = async (bugText: string) => {
    void appRouter().push('/sop_home/sop_bug_main')
    await vi.waitFor(() => expect(open()).toBe('/sop_home/sop_bug_main'))
    const page = appRouter().top?.viewModel as BugFeedbackViewModel
    formOf(page).desc.value = bugText
    formOf(page, feedback).desc.value = '更大的字'
    await formOf(page, feedback).submitFeedbackForm()
    await vi.waitFor(() => expect(open()).toBe('/sop_home/sop_comlete'))
    appRouter().systemBack()
  }
  await sendIdea('')
  expect([open(), isOverlayShowing('FeedbackDraftDialog')]).toEqual(['/sop_home', false])
  await sendIdea('打不开')
  dismissOverlay('FeedbackDraftDialog', true)
  await vi.waitFor(() => expect(open()).toBe('/sop_home'))
  expect(loadFeedbackDraft(bug)?.desc).toBe('打不开')
})

test('each file that fails says so', async () => {
  answerUploads().mockReturnValue({ clientError: { code: -1, message: '上传中断' } })
  answerCalls({ 'POST /bug/submit': {} })
  vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined as never)
  const told = vi.spyOn(toast, 'showToast').mockClear()
  const form = new SopTabViewModel(feedbackOption)
  form.initViewModel()
  form.desc.value = '看不到图片'
  form.files.addAllItems([aVideo(), aVideo()])
  await form.submitFeedbackForm()
  expect(told.mock.calls).toEqual([['上传中断'], ['上传中断']])
})

test('the moment of a fault lies in the past: wheels in the future come back', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 31, 10, 7) })
  const wheels = new OccurrenceTimeVM()
  wheels.initViewModel()
  expect(wheels.picked && formatDate(wheels.picked, minutePattern)).toBe('2026-03-31 10:05')
  wheels.turn({ hour: 11 })
  expect(wheels.picked).toBeNull()
  vi.advanceTimersByTime(300)
  expect(wheels.time.value).toMatchObject({ hour: 10, minute: 5 })
  wheels.turn({ month: 2 })
  expect(wheels.picked && formatDate(wheels.picked, minutePattern)).toBe('2026-02-28 10:05')
  vi.setSystemTime(new Date(2027, 0, 1, 9))
  wheels.turn({ month: 12 })
  expect(wheels.picked && formatDate(wheels.picked, minutePattern)).toBe('2026-12-28 10:05')
  wheels.disposeViewModel()
  vi.useRealTimers()
})
