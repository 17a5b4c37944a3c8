import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { openInWindows } from '../../../host/testing'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { overlayService } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { BillChangeEvent } from '../../bill/events'
import { RefreshJournalsEvent } from '../events'
import { hasJournalDraft, journalDraft } from '../journalStore'
import { JournalCheckInVM } from './JournalCheckInVM'
import { JournalEntrySource, JournalOwner } from './journalCheckInArguments'

const day = '2026-12-05'
const none = { id: 0, date: day, flows: [{ id: 1, datetime: day }], flow_ids: [] }
const written = {
  ...none,
  id: 7,
  title: '瘪了',
  image: 'http://a/flat.svg',
  content: '买了冬衣',
  status_id: 2,
}
const picked = { id: 1, title: '鼓鼓的', image: 'http://a/full.svg', from: JournalEntrySource.dialog }

let page: JournalCheckInVM
let answer: Record<string, unknown>
let calls: HttpRequest[]
let close: MockInstance
const sent = () =>
  calls.filter(({ method }) => method !== 'GET').map(({ method, path, body }) => ({ method, path, body }))
const settle = () => vi.advanceTimersByTimeAsync(50)

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 5, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  userStore().saveMatchInfo({ id: 5 })
  close = vi.spyOn(appRouter(), 'popPageOf')
  answer = { self: none, ta: none }
  calls = answerCalls({
    [`GET /api/journal/${day}`]: () => answer,
    'GET /api/journal/2026-12-04': { self: { ...none, date: '2026-12-04' }, ta: none },
    'GET /api/journal/status': { list: [{ id: 2, title: '大出血', image_female: 'http://a/hurt.svg' }] },
    'POST /api/journal': { id: 8 },
    'PUT /api/journal/7': { id: 7 },
  })
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

async function open(given = {}) {
  page = new JournalCheckInVM({
    date: day,
    title: '',
    image: '',
    id: 0,
    type: JournalOwner.self,
    from: JournalEntrySource.history,
    ...given,
  })
  page.initViewModel()
  await settle()
}

test('a picked status becomes the entry of its day, once, and the app hears of it', async () => {
  const heard = vi.fn()
  appEventBus().subscribeEvent(RefreshJournalsEvent, heard, 'test')
  await open(picked)
  page.updateJournalNote('发工资了')
  page.toggleJournalBill(page.note.value.flows?.[0] as never)
  await Promise.all([page.saveJournal(), page.saveJournal()])
  const body = {
    content: '发工资了',
    flow_ids: [1],
    status_id: 1,
    image: picked.image,
    title: '鼓鼓的',
    date: day,
  }
  expect(sent()).toEqual([{ method: 'POST', path: '/api/journal', body }])
  await settle()
  expect([close.mock.calls.length, heard.mock.calls.length]).toEqual([1, 1])
})

test('an entry that is as it was is only closed; a changed one is sent under its id', async () => {
  answer = { self: written, ta: none }
  await open()
  await page.saveJournal()
  expect([sent(), close.mock.calls.length]).toEqual([[], 1])
  page.updateJournalNote('买了冬衣和手套')
  await page.saveJournal()
  expect(sent()).toMatchObject([
    { method: 'PUT', path: '/api/journal/7', body: { content: '买了冬衣和手套' } },
  ])
})

test('a picked status takes the place of one that this phone did not know of, and leaves the note', async () => {
  answer = { self: written, ta: none }
  await open(picked)
  expect(page.note.value).toMatchObject({ title: '鼓鼓的', content: '买了冬衣' })
  await page.saveJournal()
  expect(sent()).toMatchObject([
    {
      path: '/api/journal/7',
      body: { title: '鼓鼓的', image: picked.image, status_id: 1, content: '买了冬衣' },
    },
  ])
})

test('what another window saves meanwhile stands here too, and no empty page takes its place', async () => {
  await open(picked)
  answer = { self: written, ta: none }
  appEventBus().fireEvent(new BillChangeEvent({ mayBeAnything: true }))
  await settle()
  await page.saveJournal()
  expect(sent()).toMatchObject([{ path: '/api/journal/7', body: { title: '鼓鼓的', content: '买了冬衣' } }])
})

test('a draft goes on with its own day, and is saved also as it is or with another status', async () => {
  const draft = { id: 0, date: '2026-12-04', content: '还没写完', title: '瘪了', image: 'http://a/flat.svg' }
  for (const isPickedAnew of [false, true]) {
    journalDraft().keep(draft)
    await open()
    expect([page.title, page.note.value.content]).toEqual(['12月4日', '还没写完'])
    if (isPickedAnew) {
      const change = page.changeJournalStatus()
      await settle()
      overlayService().dismissOverlay('JournalStatusSheet', {
        id: 2,
        title: '大出血',
        image_female: 'http://a/hurt.svg',
      })
      await change
    }
    await page.saveJournal()
    const title = isPickedAnew ? '大出血' : '瘪了'
    expect(sent().at(-1)).toMatchObject({
      method: 'POST',
      body: { date: '2026-12-04', title, content: '还没写完' },
    })
    expect(journalDraft().value).toBeNull()
  }
})

test('a day that did not come takes no text until another try has brought it, and nothing replaces the text', async () => {
  answer = { code: 500, data: null, msg: '' }
  await open(picked)
  expect(page.loadState.value).toBe('error')
  answer = { self: none, ta: none }
  await page.retry()
  expect([page.loadState.value, page.note.value.title]).toEqual(['done', '鼓鼓的'])
  page.updateJournalNote('写了很久')
  answer = { self: written, ta: none }
  await page.retry()
  expect(page.note.value.content).toBe('写了很久')
})

test('a save that fails keeps page, text and draft', async () => {
  journalDraft().keep({ date: day, content: '还没写完', title: '瘪了', image: 'http://a/flat.svg' })
  await open()
  calls = answerCalls({ 'POST /api/journal': { code: 500, data: null, msg: '服务器开小差了' } })
  await page.saveJournal()
  expect(sent()).toHaveLength(1)
  expect([close.mock.calls.length, page.note.value.content]).toEqual([0, '还没写完'])
  expect(journalDraft().value?.content).toBe('还没写完')
})

test('an entry that has gone with another pairing is made anew', async () => {
  answer = { self: { ...written, id: 6 }, ta: none }
  await open()
  page.updateJournalNote('新的一条')
  await page.saveJournal()
  await page.saveJournal()
  expect(sent()).toMatchObject([
    { method: 'PUT' },
    { method: 'POST', body: { date: day, content: '新的一条' } },
  ])
})

test.each([
  ['without a note', { content: '' }, null],
  ['as it was', {}, null],
  ['of a new entry', { id: 0, content: '新写的' }, '是否保存草稿'],
  ['of an existing entry', { id: 7, content: '新写的' }, '是否确认退出'],
])('whoever leaves an entry %s is asked what it takes', async (_, changes, question) => {
  answer = { self: { ...written, ...('id' in changes && { id: changes.id }) }, ta: none }
  const leave = async (choice?: boolean) => {
    await vi.advanceTimersByTimeAsync(500)
    void page.leaveJournalCheckIn()
    await settle()
    overlayService().dismissOverlay('CustomMessageDialog', choice)
    await settle()
  }
  for (const choice of [true, false]) {
    await open()
    if ('content' in changes) page.updateJournalNote(changes.content)
    close.mockClear()
    await leave()
    // Put away without an answer.
    expect(close).toHaveBeenCalledTimes(question ? 0 : 1)
    if (question) await leave(choice)
    const stays = question === '是否确认退出' && !choice
    expect(close).toHaveBeenCalledTimes(stays ? 0 : 1)
    const isKept = stays || (question === '是否保存草稿' && choice)
    expect(journalDraft().value?.content).toBe(isKept ? '新写的' : undefined)
    journalDraft().forget()
  }
})

test('what was written when the phone ended the app is there at the next start', async () => {
  await open(picked)
  page.updateJournalNote('写到一半')
  page.disposeViewModel()
  await open()
  expect([page.note.value.content, page.note.value.title]).toEqual(['写到一半', '鼓鼓的'])
  // Whoever puts it away finds the draft as it was.
  page.updateJournalNote('写到一半，又改了')
  void page.leaveJournalCheckIn()
  await settle()
  overlayService().dismissOverlay('CustomMessageDialog', false)
  await settle()
  expect(journalDraft().value?.content).toBe('写到一半')
})

test('what is being written in one window is no draft in another, which keeps its own', async () => {
  openInWindows()
  await open(picked)
  const first = page
  first.updateJournalNote('上半天')
  await open(picked)
  expect(page.note.value.content).toBe('')
  first.updateJournalNote('上半天，下半天，都写完了')
  await first.saveJournal()
  first.disposeViewModel()
  await page.leaveJournalCheckIn()
  expect(hasJournalDraft()).toBe(false)

  page.updateJournalNote('另一个窗口写的')
  page.disposeViewModel()
  await open()
  expect(page.note.value.content).toBe('另一个窗口写的')
})

test("the partner's entry is there to be read, and follows the partner", async () => {
  answer = { self: none, ta: written }
  await open({ type: JournalOwner.ta })
  expect([page.isOwn, page.note.value.content]).toEqual([false, '买了冬衣'])
  answer = { self: none, ta: { ...written, content: '又退了' } }
  await page.retry()
  expect(page.note.value.content).toBe('又退了')
})
