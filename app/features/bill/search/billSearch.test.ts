import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { commonStore } from '../../../core/stores'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, overlayService } from '../../../ui/overlay'
import { MatchStateEvent } from '../../account/events'
import { userStore } from '../../account/UserStore'
import { toggleItem } from '../../category/CategorySelectItem'
import { imService } from '../../chat/IMService'
import { BillChangeEvent } from '../events'
import { type BillSearchFilter, emptyFilter, FilterAssociateType, FilterBillType } from './BillSearchFilter'
import { BillSearchViewModel } from './BillSearchViewModel'
import { longLabelOf, monthChoiceOf, quickChoices, shortLabelOf } from './DateRangeChoice'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 0, 20, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})
afterEach(() => vi.useRealTimers())

test('periods are called by how near they are', () => {
  const long = ['全部', '本月（1月）', '上月（12月）', '今年（2026年）', '去年（2025年）']
  expect(quickChoices().map(longLabelOf)).toEqual(long)
  const others = [{ year: 2025, month: 1 }, { year: 2024 }, { end: '2026-01-02' }]
  expect(others.map(shortLabelOf)).toEqual(['1月', '2024年', '自定义时间范围'])
  expect(others.map(longLabelOf)).toEqual(['1月', '2024年', '自定义日期'])
})

test.each<[string, object, number?]>([
  ['2026-01-01', { year: 2026, month: 1 }],
  ['2025-12-31', { year: 2025, month: 12 }],
  ['2024-02-10', { start: '2024-02-01', end: '2024-02-29' }],
  ['', { year: 2026, month: 1 }],
  ['2025-12-10', { start: '2025-12-10', end: '2026-01-09' }, 10],
])('a search from the month of "%s" begins with its days', (day, choice, startDay = 1) => {
  commonStore().startDay = startDay
  expect(monthChoiceOf(day)).toEqual(choice)
})

test('"全部" ticks every category and goes with the first that is taken out', () => {
  const item = (label: string) => ({ label, icon: '', isAll: label === '全部' })
  const all = ['全部', '餐饮', '交通'].map(item)
  const labels = (items: readonly { label: string }[]) => items.map(({ label }) => label)
  const ticked = toggleItem([item('交通')], item('全部'), all)
  expect(labels(ticked)).toEqual(['全部', '餐饮', '交通'])
  expect(labels(toggleItem(ticked, item('餐饮'), all))).toEqual(['交通'])
  expect(toggleItem(ticked, item('全部'), all)).toEqual([])
  expect(labels(toggleItem([item('餐饮')], item('交通'), all))).toEqual(['餐饮', '交通'])
})

const food = { label: '餐饮', icon: 'food', isAll: false }
const everything = { label: '全部', icon: '', isAll: true }

async function aSearch(answer: (body: Record<string, unknown>) => unknown = () => ({ list: [] })) {
  const bodies: Record<string, unknown>[] = []
  answerCalls({
    'POST /api/flows/search': ({ body }: HttpRequest) => {
      const question = body as Record<string, unknown>
      bodies.push(question)
      return answer(question)
    },
  })
  const search = new BillSearchViewModel('2026-01-01')
  search.initViewModel()
  const ask = async (keyword: string) => {
    search.keyword.value = keyword
    await search.submitBillSearch()
  }
  return { search, ask, asked: () => bodies.splice(0) }
}

test.each<[Partial<BillSearchFilter>, object]>([
  [{}, { flow_type: null, amount_type: null, amount_user: null, min_amount: null, max_amount: null }],
  [
    { billType: FilterBillType.exp, categories: [food], minAmount: 29 },
    { flow_type: 'expense', amount_type: ['餐饮'], min_amount: 29 },
  ],
  [
    { billType: FilterBillType.inc, categories: [everything, food] },
    { flow_type: 'income', amount_type: null },
  ],
  [{ owner: FilterAssociateType.self }, { amount_user: 11 }],
  [{ owner: FilterAssociateType.other }, { amount_user: 22 }],
  [{ owner: FilterAssociateType.common }, { amount_user: -1 }],
])('the filter %o asks the server for %o', async (filter, question) => {
  const { search, ask, asked } = await aSearch()
  search.filter.value = { ...emptyFilter, ...filter }
  await ask(' 早饭')
  const where = { keyword: ' 早饭', year: 2026, month: 1, start_date: null, page: 1, page_size: 3000 }
  expect(asked()).toEqual([expect.objectContaining({ ...where, ...question })])
})

const aPage = (count: number) => ({
  expense_count: count,
  total_expense: count * 100,
  list: [{ date: '2026-01-05', list: Array.from({ length: count }, (_, id) => ({ id })) }],
})

test('further pages belong to the question that was answered, and a failed one is asked for again', async () => {
  let next: unknown = aPage(3000)
  const { search, ask, asked } = await aSearch(() => next)
  await ask('早饭')
  expect(search.hasMore).toBe(true)
  search.keyword.value = '晚饭'
  next = { code: 500 }
  await search.loadNextPage()
  next = aPage(2)
  await search.loadNextPage()
  expect(asked().map(({ keyword, page }) => [keyword, page])).toEqual([
    ['早饭', 1],
    ['早饭', 2],
    ['早饭', 2],
  ])
  const { expense_count, total_expense, list } = search.result.value
  expect([expense_count, total_expense, list.length, search.hasMore]).toEqual([3002, 300200, 2, false])
})

test('the newest question counts, and every one ends its loading view alone', async () => {
  let answerLate = (_result: unknown) => {}
  let next: unknown = new Promise((done) => (answerLate = done))
  const { search, ask } = await aSearch(() => next)
  void overlayService().showOverlay('a dialog', { tag: 'other' })
  const first = ask('早饭')
  next = aPage(1)
  await ask('晚饭')
  answerLate(aPage(5))
  await first
  expect(search.result.value.expense_count).toBe(1)
  next = undefined
  await ask('没有网')
  await vi.advanceTimersByTimeAsync(500)
  expect(search.result.value.expense_count).toBe(1)
  expect(
    overlayService()
      .getSnapshot()
      .map(({ tag }) => tag),
  ).toContain('other')
  dismissOverlay('other')
})

test("a search follows one's own and the partner's changes until it is closed", async () => {
  const { search, ask, asked } = await aSearch()
  const change = async () => {
    appEventBus().fireEvent(new BillChangeEvent())
    await imService().onCmdMessage('{"type": 4, "data": {"flow_id": 1}}')
    await vi.advanceTimersByTimeAsync(0)
    return asked().map(({ keyword }) => keyword)
  }
  search.keyword.value = '早'
  expect(await change()).toEqual([])
  await ask('早饭')
  asked()
  void ask('晚饭')
  expect(await change()).toEqual(['晚饭', '晚饭', '晚饭'])
  search.disposeViewModel()
  expect(await change()).toEqual([])
})

test('what was found goes with its book', async () => {
  const { search, ask, asked } = await aSearch(() => aPage(1))
  await ask('早饭')
  asked()
  userStore().saveMatchInfo({ id: 6 })
  appEventBus().fireEvent(new MatchStateEvent(true))
  await vi.advanceTimersByTimeAsync(0)
  expect([search.result.valueOrNull, asked()]).toEqual([null, []])
})
