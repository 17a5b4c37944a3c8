import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BelongType, BillFlowRequest } from '../../../shared/records/bill'
import { FlowListItemModel } from '../../../shared/records/billLists'
import { CategoryBudgetModel, MonthBudgetModel } from '../../../shared/records/budget'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { answerCalls } from '../../net/testing'
import { MatchStateEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import type { BillDetailExtra } from '../bill/detail/openBillDetail'
import { BudgetDetailViewModel } from './BudgetDetailViewModel'
import { BudgetLoadedEvent } from './events'

const bill = (id: number, amount: number) => ({
  id,
  amount,
  datetime: '2026-12-30',
  flow_time: '2026-12-30 08:00',
  amount_user: 11,
  amount_type: '餐饮',
  flow_type: 'expense',
})
const item = CategoryBudgetModel.fromJson({ amount_type_name: '餐饮', expense: 900, target: 5000 })

let page: BudgetDetailViewModel
beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

/** December of a book whose months begin on the 25th. */
async function aPage(answer: unknown, date = '2026-12-25') {
  const calls = answerCalls({ 'GET /api/flows/type': () => answer })
  page = new BudgetDetailViewModel({
    date,
    remain_budget: 6000,
    item_data: item,
    belong_type: BelongType.me,
  })
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  return calls
}
const twoBills = { list: [{ date: '2026-12-30', total: 50, list: [bill(1, 20), bill(2, 30)] }] }

test('what was spent is that of the budget until its bills have come', async () => {
  const [call] = await aPage(undefined)
  expect(call?.query).toMatchObject({ type_name: '餐饮', flow_type: 'expense', amount_user: 11, month: 12 })
  expect([page.report.loadState.value, page.shownBudget.expense]).toEqual(['error', 900])
  page.disposeViewModel()
  await aPage(twoBills)
  expect([page.shownBudget.expense, item.expense]).toEqual([50, 900])
})

test('the budget changes with that of the page below, as when the partner has changed it', async () => {
  const calls = await aPage(twoBills)
  const budget = MonthBudgetModel.fromJson({
    type_target_list: [{ ...item, target: 7000, amount_type_name: '吃饭' }],
  })
  const told = (owner: BelongType, budget: MonthBudgetModel) =>
    appEventBus().fireEvent(new BudgetLoadedEvent(budget, '2026-12-25', owner))
  told(BelongType.me, budget)
  told(BelongType.match, MonthBudgetModel.fromJson({ type_target_list: [item] }))
  await vi.advanceTimersByTimeAsync(0)
  expect(page.shownBudget).toMatchObject({ target: 7000, expense: 50 })
  expect(calls.at(-1)?.query).toMatchObject({ type_name: '吃饭' })
})

test('bills and budget turn to the next month together', async () => {
  vi.setSystemTime(new Date(2026, 11, 31, 23))
  const calls = await aPage(twoBills, '2026-12-01')
  await vi.advanceTimersByTimeAsync(2 * 3_600_000)
  const budget = MonthBudgetModel.fromJson({ type_target_list: [{ ...item, target: 2000 }] })
  appEventBus().fireEvent(new BudgetLoadedEvent(budget, '2027-01-01', BelongType.me))
  await vi.advanceTimersByTimeAsync(0)
  expect([calls.at(-1)?.query, page.shownBudget]).toMatchObject([{ year: 2027, month: 1 }, { target: 2000 }])
})

test.each([
  ['the match whose budget it is', new MatchStateEvent(false)],
  [
    'its budget, which the partner deletes',
    new BudgetLoadedEvent(MonthBudgetModel.fromJson({}), '2026-12-25', BelongType.me),
  ],
])('the page and its keypad close with %s', async (_name, event) => {
  await aPage(twoBills)
  const pop = vi.spyOn(appRouter(), 'popPageOf').mockClear()
  appEventBus().fireEvent(event)
  await vi.advanceTimersByTimeAsync(0)
  expect(pop).toHaveBeenCalledWith(page)
})

test('a bill stands where its last change has put it, however often that is told', async () => {
  await aPage(twoBills)
  const opened = FlowListItemModel.fromJson(bill(1, 20))
  const days = () =>
    page.report.dayGroups.items.map(({ date, total, list }) => [date, total, list?.map(({ id }) => id)])
  const change = (values: object) => {
    const { datetime: date, ...same } = bill(1, 20)
    page.onBudgetDetailBillEdited(BillFlowRequest.fromJson({ date, ...same, id: '1', ...values }), opened)
    return days()
  }
  const without = [['2026-12-30', 30, [2]]]
  expect(change({ amount: 25 })).toEqual([['2026-12-30', 55, [1, 2]]])
  for (const _ of [1, 2])
    expect(change({ date: '2027-01-10' })).toEqual([['2027-01-10', 20, [1]], ...without])
  expect(change({ date: '2027-01-25' })).toEqual(without)
  expect(change({ date: '2026-12-25' })).toEqual([...without, ['2026-12-25', 20, [1]]])
  expect(change({ amount_type: '交通' })).toEqual(without)
  expect(change({})).toEqual([['2026-12-30', 50, [1, 2]]])
  expect(change({ amount_user: null })).toEqual(without)
})

test('the page of a list without bills closes once the bill above it has closed', async () => {
  await aPage({ list: [{ date: '2026-12-30', total: 20, list: [bill(1, 20)] }] })
  let closeBill = () => {}
  const push = vi
    .spyOn(appRouter(), 'push')
    .mockReturnValue(new Promise((done) => (closeBill = () => done(undefined))))
  const pop = vi.spyOn(appRouter(), 'popPageOf')
  void page.openBill(FlowListItemModel.fromJson(bill(1, 20)))
  const opened = push.mock.calls[0]?.[1] as BillDetailExtra
  opened.editSuccessCallback?.(BillFlowRequest.fromFlow({ ...opened.item, amount_type: '交通' }))
  await vi.advanceTimersByTimeAsync(0)
  expect([page.report.dayGroups.length, pop.mock.calls]).toEqual([0, []])
  closeBill()
  await vi.advanceTimersByTimeAsync(0)
  expect(pop).toHaveBeenCalledWith(page)
})
