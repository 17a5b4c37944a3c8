import { beforeEach, expect, test, vi } from 'vitest'
import { BillFlowRequest } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { host } from '../../../host/bridge'
import { answerCalls } from '../../../net/testing'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import * as toasts from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { reasonAgainst } from '../CheckedBills'
import { foundHint } from '../foundHint'
import { ImportFileEvent } from '../importFile'
import { ImportResultViewModel } from './ImportResultViewModel'
import { ImportSelectViewModel } from './ImportSelectViewModel'
import { importedBillToRequest } from './importedBills'
import { importSources } from './importSources'

const [wechat] = importSources
const toast = vi.spyOn(toasts, 'showToast')

const flow = (id: string, amount: number, datetime: string, more = {}) => ({
  id,
  amount,
  datetime,
  flow_type: 'expense',
  amount_type: '餐饮',
  amount_type_id: 1,
  ...more,
})
const found = {
  expense: 300,
  expense_count: 2,
  income: 5000,
  income_count: 1,
  list: [
    {
      date: '2026-12-05',
      expense: 100,
      income: 5000,
      flows: [
        flow('1', 100, '2026-12-05 12:30:00', { remark: '一二三四五六七八九十十一', amount_user: null }),
        flow('2', 5000, '2026-12-05 08:00:00', { flow_type: 'income' }),
      ],
    },
    { date: '2026-12-03', expense: 200, income: 0, flows: [flow('3', -200, '2026-12-03 07:00:00')] },
  ],
}

beforeEach(() => {
  toast.mockClear()
  userStore().saveUserInfoJson({ id: 11 })
  host.provide('files', { read: () => new File(['a'], '账单.csv') })
  vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  vi.spyOn(appRouter(), 'go').mockResolvedValue(true)
})

/** The list of a file that was just read. */
async function aList(answers: Record<string, unknown> = {}) {
  const calls = answerCalls({ 'POST /api/flows/import': found, ...answers })
  const selection = new ImportSelectViewModel('/tmp/1/账单.csv')
  selection.initViewModel()
  if (wechat) selection.selectSource(wechat)
  await selection.startFileImport()
  const list = new ImportResultViewModel()
  list.initViewModel()
  return { calls, list }
}

test('a source and a file are asked for before anything is sent', async () => {
  const calls = answerCalls({})
  const selection = new ImportSelectViewModel('')
  await selection.startFileImport()
  if (wechat) selection.selectSource(wechat)
  await selection.startFileImport()
  expect(toast.mock.calls).toEqual([['请选择一下导入来源'], ['还没有选择文件哦~']])
  expect([selection.canImport, calls]).toEqual([false, []])
})

test('a file is sent with its source, and its bills are those of whoever it names', async () => {
  const { calls, list } = await aList()
  const form = calls[0]?.body as FormData
  expect([form.get('app'), (form.get('file') as File).name]).toEqual(['wechat', '账单.csv'])
  expect(appRouter().push).toHaveBeenCalledWith('/import/import_result')
  const bills = list.days.value.flatMap((day) => day.list ?? [])
  expect(bills).toMatchObject([
    {
      id: 0,
      tempId: '1',
      amount: 100,
      remark: '一二三四五六七八九十十一',
      amount_user: null,
      isSelected: true,
    },
    { tempId: '2' },
    { tempId: '3', amount: 200, amount_user: 11 },
  ])
})

test('what the book has already isn’t picked, and the list says how many there are', async () => {
  const flows = [
    flow('1', 100, '2026-12-05 12:30:00', { in_book: true }),
    flow('2', 5, '2026-12-05 12:30:00'),
  ]
  const { list } = await aList({ 'POST /api/flows/import': { ...found, list: [{ flows }] } })
  expect(list.days.value[0]?.list?.map(({ isSelected }) => isSelected)).toEqual([false, true])
  expect(foundHint(list.days.value, ['1笔是合计'])).toBe('其中1笔账本里已有，默认不导入。没有导入：1笔是合计')
})

test('a shared file comes to each import page that is open', async () => {
  const pages = ['', '/tmp/1/old.csv'].map((path) => new ImportSelectViewModel(path))
  for (const page of pages) page.initViewModel()
  appEventBus().fireEvent(new ImportFileEvent('/tmp/2/new.csv'))
  await Promise.resolve()
  expect(pages.map(({ fileName }) => fileName)).toEqual(['new.csv', 'new.csv'])
})

test('a bill that moves to another day takes its amount along', async () => {
  const { list } = await aList()
  const [first] = list.days.value[0]?.list ?? []
  if (!first) throw new Error('no bill')
  const edited = { ...importedBillToRequest(first), id: '1', amount: 450, date: '2026-12-03 12:30:00' }
  list.updateImportedBill(edited)
  expect(list.days.value).toMatchObject([
    { date: '2026-12-05', income: 5000, expense: 0, list: [{ tempId: '2' }] },
    {
      date: '2026-12-03',
      income: 0,
      expense: 650,
      list: [{ tempId: '1', datetime: '2026-12-03 12:30:00' }, { tempId: '3' }],
    },
  ])
  expect(list.summary.value).toMatchObject({ expense: 650, expense_count: 2, income: 5000, income_count: 1 })
})

test('only what is selected is imported, and all tries are one import', async () => {
  const lost = { code: -1, data: null, msg: '请求异常, 稍后重试' }
  const answer = vi.fn().mockReturnValueOnce(lost).mockReturnValue({})
  const { calls, list } = await aList({ 'POST /api/flows/import/batch': answer })
  list.toggleSelectAll()
  await list.importSelectedBills()
  expect(toast).toHaveBeenLastCalledWith('请选择要导入的账单')
  const [income] = list.days.value[0]?.list?.slice(1) ?? []
  if (income) list.selectBill(income, true)
  expect([list.isAnySelected, list.areAllSelected]).toEqual([true, false])

  await Promise.all([list.importSelectedBills(), list.importSelectedBills()])
  expect(toast).toHaveBeenLastCalledWith('失败了,再试一次吧')
  if (income) list.updateImportedBill({ ...BillFlowRequest.fromFlow(income), id: '2', amount: 6000 })
  await list.importSelectedBills()
  expect(toast).toHaveBeenLastCalledWith('导入成功')
  const [first, second, ...more] = calls.filter(({ path }) => path.endsWith('/batch'))
  expect(more).toEqual([])
  expect(second?.headers['X-Request-ID']).toBe(first?.headers['X-Request-ID'])
  expect(second?.body).toMatchObject({
    list: [{ amount: 6000, date: '2026-12-05', flow_time: '2026-12-05 08:00', id: null }],
  })
  expect(appRouter().go).toHaveBeenCalledExactlyOnceWith('/home')
})

/** The phone keeps files; whoever is asked goes on. */
function keepFiles() {
  const files = new Map<string, Blob>()
  host.provide('files', {
    read: (path: string) => files.get(path) ?? new File(['a'], '账单.csv'),
    write: ({ path, content }: { path: string; content: Blob }) => void files.set(path, content),
    remove: (path: string) => void files.delete(path),
  })
  const ask = vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValue(true)
  return { files, ask }
}

/** The list that somebody has left, on an import page that has opened anew. */
async function goOn(list: ImportResultViewModel, handedOver = ''): Promise<ImportResultViewModel> {
  list.disposeViewModel()
  new ImportSelectViewModel(handedOver).initViewModel()
  await vi.waitFor(() => expect(appRouter().push).toHaveBeenCalledTimes(2))
  const again = new ImportResultViewModel()
  again.initViewModel()
  await vi.waitFor(() => expect(billsOf(again)).not.toEqual([]))
  return again
}
const billsOf = (list: ImportResultViewModel) => list.days.value.flatMap((day) => day.list ?? [])

test('a list that somebody was checking when the app ended goes on, and is the same import', async () => {
  const { files, ask } = keepFiles()
  const { calls, list } = await aList({
    'POST /api/flows/import/batch': vi
      .fn()
      .mockReturnValueOnce({ code: -1, data: null, msg: '' })
      .mockReturnValue({}),
  })
  const [first, second] = list.days.value[0]?.list ?? []
  if (!first || !second) throw new Error('no bills')
  list.updateImportedBill({ ...importedBillToRequest(first), id: first.tempId, amount: 900 })
  list.selectBill(second, false)
  await list.importSelectedBills()

  const again = await goOn(list)
  expect(again.summary.value.expense).toBe(1100)
  await again.importSelectedBills()
  const [one, other] = calls.filter(({ path }) => path === '/api/flows/import/batch')
  expect([other?.headers, other?.body]).toEqual([one?.headers, one?.body])

  const last = new ImportSelectViewModel('')
  last.initViewModel()
  await vi.waitFor(() => expect(files.size).toBe(0))
  expect(ask).toHaveBeenCalledOnce()
})

test('a list that another window has saved closes, and changes nothing', async () => {
  keepFiles()
  const { calls, list } = await aList({ 'POST /api/flows/import/batch': {} })
  const again = await goOn(list)
  await again.importSelectedBills()
  const back = vi.spyOn(appRouter(), 'popPageOf').mockReturnValue()
  const [first] = billsOf(list)
  if (first) list.selectBill(first, false)
  await list.importSelectedBills()
  expect(toast).toHaveBeenLastCalledWith('这些账单已经处理过了')
  expect(back).toHaveBeenCalledExactlyOnceWith(list)
  expect(calls.filter(({ path }) => path === '/api/flows/import/batch')).toHaveLength(1)
})

test('what was typed into the book before a list goes on isn’t picked any more', async () => {
  keepFiles()
  const doubts = ['', '', '有退款', '有退款', '', '']
  const marks = ['', '当天有同额账单', '当天有同额账单', '', '', '']
  const flows = doubts.map((doubt, index) =>
    flow(String(index), 100 + index, '2026-12-05 12:30:00', { doubt }),
  )
  const { list } = await aList({
    'POST /api/flows/import': { ...found, list: [{ flows }] },
    'POST /api/flows/import/check': {
      list: marks.map((maybe_in_book) => ({ in_book: false, maybe_in_book })),
    },
  })
  // Each the other way round than it came, but for the first two and the last one.
  for (const bill of billsOf(list).slice(2, 5)) list.selectBill(bill, !bill.isSelected)
  const again = await goOn(list)
  expect(billsOf(again).map(({ isSelected }) => isSelected)).toEqual([true, false, false, true, false, true])
})

test('no other file takes the place of an older list without a word', async () => {
  const { ask } = keepFiles()
  const { calls, list } = await aList()
  list.disposeViewModel()
  ask.mockResolvedValue(undefined)
  const selection = new ImportSelectViewModel('/tmp/2/new.csv')
  if (wechat) selection.selectSource(wechat)
  const read = () => calls.filter(({ path }) => path === '/api/flows/import').length
  await selection.startFileImport()
  expect(read()).toBe(1)
  ask.mockResolvedValue(false)
  await selection.startFileImport()
  expect(read()).toBe(2)
})

test('a file that another app has handed over outlasts the list of an older one', async () => {
  keepFiles()
  const { list } = await aList({ 'POST /api/flows/import/batch': {} })
  const again = await goOn(list, '/tmp/2/new.csv')
  const back = vi.spyOn(appRouter(), 'popPageOf').mockReturnValue()
  await again.importSelectedBills()
  expect(back).toHaveBeenCalledExactlyOnceWith(again)
  expect(appRouter().go).not.toHaveBeenCalled()
})

const sameDay = { maybe_in_book: '当天有同额账单' }

test.each([
  ['a day that nobody could read', { doubt: '日期不明' }, { date: '2026-12-04' }, {}, ''],
  [
    'a name, when the book may have the bill',
    { doubt: '名称不明', ...sameDay },
    { remark: '早餐' },
    sameDay,
    '当天有同额账单',
  ],
  ['a note beside what the book has', { in_book: true }, { remark: '早餐' }, {}, '账本里已有'],
  ['the sum of what the book may have', sameDay, { amount: 2500 }, {}, ''],
  [
    'a day into one that has the same bill',
    { doubt: '日期不明' },
    { date: '2026-12-04' },
    sameDay,
    '当天有同额账单',
  ],
])('whoever corrects %s has it booked, unless the book has it', async (_what, more, edits, mark, reason) => {
  const flows = [flow('1', 1500, '2026-12-05 12:30:00', more)]
  const { calls, list } = await aList({
    'POST /api/flows/import': { ...found, list: [{ flows }] },
    'POST /api/flows/import/check': { list: [mark] },
  })
  const edit = (more: object) => {
    for (const bill of billsOf(list))
      list.updateImportedBill({ ...importedBillToRequest(bill), id: '1', ...more })
  }
  // What was mistyped counts no more than what was found.
  edit({ amount: 150_000 })
  edit({ amount: 1500 })
  edit(edits)
  await vi.waitFor(() => expect(calls.filter(({ path }) => path.endsWith('/check'))).toHaveLength(3))
  await vi.waitFor(() => expect(billsOf(list).map(reasonAgainst)).toEqual([reason]))
  expect(billsOf(list).map(({ isSelected }) => isSelected)).toEqual([reason === ''])
})

test.each([
  ['read', 'POST /api/flows/import', found],
  ['imported', 'POST /api/flows/import/batch', {}],
])('a file that comes while another one is %s is next', async (_what, call, answer) => {
  const answerAfterAnother = () => {
    appEventBus().fireEvent(new ImportFileEvent('/tmp/2/new.csv'))
    return answer
  }
  const { list } = await aList({ 'POST /api/flows/import/batch': {}, [call]: answerAfterAnother })
  const back = vi.spyOn(appRouter(), 'popPageOf').mockReturnValue()
  await list.importSelectedBills()
  expect(back).toHaveBeenCalledExactlyOnceWith(list)
  expect(appRouter().go).not.toHaveBeenCalled()
})
