import { beforeEach, expect, test, vi } from 'vitest'
import { BillBelongType, BillTabType } from '../../../../shared/records/bill'
import { BillCategoryModel } from '../../../../shared/records/category'
import { BillTimerMethodType, ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import * as picker from '../../../ui/pickers/DateWheelPicker'
import { userStore } from '../../account/UserStore'
import { ScheduledBillEditViewModel } from './ScheduledBillEditViewModel'
import { ScheduledBillListViewModel } from './ScheduledBillListViewModel'
import { periodLabels, periodTextOf, periodValueForSave, schedulePeriodLabel } from './schedule'

const { daily, weekly, monthly } = BillTimerMethodType

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 5, 9, 7) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})

const aMomentLater = () => vi.advanceTimersByTimeAsync(0)

test.each([
  [daily, '工作日', 'daily_workday', '工作日'],
  [daily, '周末', 'daily_weekend', '周末'],
  [weekly, '周三', '3', '周三'],
  [weekly, '周日', '0', '周日'],
  [monthly, '15', '15', '每月15日'],
  [monthly, '月末', 'monthly_end', '每月月末'],
])('%s on %s is sent as "%s" and listed as %s', (method, label, period, listed) => {
  expect(periodLabels(method)).toContain(label)
  expect(periodValueForSave(method, label)).toBe(period)
  expect(schedulePeriodLabel(method.value, period)).toBe(listed)
})

test('a period that nobody knows is refused, and a list shows nothing for it', () => {
  expect(() => schedulePeriodLabel('weekly', '7')).toThrow('Invalid number: 7')
  expect(() => schedulePeriodLabel('weekly', 'x')).toThrow('Invalid number format: x')
  expect(periodTextOf(ScheduledBillModel.fromJson({ method: 'daily', period: 'hourly' }))).toBe('')
})

const rent = {
  id: 5,
  amount_user: 22,
  amount: 320000,
  amount_type: '住房',
  amount_type_id: 14,
  amount_type_icon: 'http://icons/housing.svg',
  end_time: '',
  flow_type: 'expense',
  forever: true,
  method: 'monthly',
  period: '1',
  remark: '房租',
  start_time: '2026-01-01',
  asset_name: '招行卡',
  asset_id: 3,
}

function anEditor(id: number | null = null) {
  const editor = new ScheduledBillEditViewModel(id)
  editor.initViewModel()
  return editor
}

test('changing only the amount of a rule leaves the rest of it as it was', async () => {
  const calls = answerCalls({ 'GET /api/regular/5': rent, 'PUT /api/regular/5': {} })
  const editor = anEditor(5)
  await aMomentLater()
  expect([editor.amountText.value, editor.belongType.value]).toEqual(['3200.00', BillBelongType.ta])
  editor.amountText.value = '0.29'
  void editor.saveScheduledBill()
  await aMomentLater()
  expect(isOverlayShowing('CustomMessageDialog')).toBe(true)
  expect(calls).toHaveLength(1)
  dismissOverlay('CustomMessageDialog', true)
  await aMomentLater()
  expect(calls[1]?.body).toEqual({ ...rent, id: null, amount: 29 })
})

test('a rule that is edited takes no input before it has come', async () => {
  const answer = vi
    .fn()
    .mockReturnValueOnce({ code: 500 })
    .mockReturnValue({ ...rent, method: 'daily' })
  answerCalls({ 'GET /api/regular/5': answer })
  const editor = anEditor(5)
  const states = [editor.loadState.value]
  await aMomentLater()
  states.push(editor.loadState.value)
  await editor.loadScheduledBill()
  expect([...states, editor.loadState.value]).toEqual(['loading', 'error', 'done'])
  // This app knows no daily rule with the period "1".
  expect(periodTextOf(editor.rule.value)).toBe('周末')
})

test.each([
  [{ end_time: null, forever: null }, true, ''],
  [{ end_time: '2026-08-31', forever: true }, true, '2026-08-31'],
  [{ end_time: '2026-08-31 00:00:00', forever: false }, false, '2026-08-31'],
])('a rule with %o ends as it says', async (end, forever, end_time) => {
  answerCalls({ 'GET /api/regular/5': { ...rent, ...end } })
  const editor = anEditor(5)
  await aMomentLater()
  expect(editor.rule.value).toMatchObject({ forever, end_time })
})

test('a rule is only saved when it is complete', async () => {
  const calls = answerCalls({ 'POST /api/regular': {} })
  const editor = anEditor()
  const problems = [editor.problem]
  const steps = [
    () => editor.takeCategory(BillTabType.expense, BillCategoryModel.fromJson({ id: 1, name: '餐饮' })),
    () => (editor.amountText.value = '12.5'),
    () => void editor.chooseEndMode(false),
    () => dismissOverlay('UserBirthdayDialog', '2026-03-04'),
    () => void editor.chooseEndMode(false),
    () => dismissOverlay('UserBirthdayDialog', '2026-03-05'),
  ]
  for (const step of steps) {
    void editor.saveScheduledBill()
    step()
    await aMomentLater()
    problems.push(editor.problem)
  }
  expect(problems).toEqual([
    '请选择类别',
    '请输入金额',
    null,
    '定期结束需要选择结束时间哦～',
    '截止日期不能早于今天哦～',
    '截止日期不能早于今天哦～',
    null,
  ])
  expect(calls).toMatchObject([{ body: { amount: 1250, forever: true, end_time: '' } }])
})

test('a new rule ends no earlier than it books first, and the wheel begins there', async () => {
  answerCalls({})
  const editor = anEditor()
  editor.takeCategory(BillTabType.expense, BillCategoryModel.fromJson({ id: 1, name: '餐饮' }))
  editor.amountText.value = '12.5'
  editor.confirmTimerBillMethod(monthly, '1')
  const wheel = vi.spyOn(picker, 'showDateWheelPicker')
  const problems: unknown[] = []
  for (const end of ['2026-03-31', '2026-04-01']) {
    wheel.mockResolvedValueOnce(end)
    await editor.chooseEndMode(false)
    problems.push(editor.problem)
  }
  expect(wheel.mock.calls[0]?.[0].initial).toEqual(new Date(2026, 3, 1))
  expect(problems).toEqual([expect.stringContaining('2026.04.01才记第一笔'), null])
})

test('only an answer tells that there are no rules', async () => {
  const answer = vi.fn().mockReturnValueOnce({ code: 500 }).mockReturnValueOnce({})
  answerCalls({ 'GET /api/regulars': answer })
  const list = new ScheduledBillListViewModel()
  list.initViewModel()
  const states = [list.loadState.value]
  await aMomentLater()
  states.push(list.loadState.value)
  await list.reloadScheduledBills()
  expect([...states, list.loadState.value]).toEqual(['loading', 'error', 'done'])
})

test('a page that comes after the list has begun anew is dropped, and a failed reload keeps the rules', async () => {
  const answer = vi.fn().mockReturnValueOnce({ in_progress: [{ id: 1 }], has_next: true })
  answerCalls({ 'GET /api/regulars': answer })
  const list = new ScheduledBillListViewModel()
  const shown = () => list.inProgress.items.map(({ id }) => id)
  list.initViewModel()
  await aMomentLater()
  let answerLate = (_page: unknown) => {}
  answer.mockReturnValueOnce(new Promise((done) => (answerLate = done)))
  const next = list.loadScheduledBills()
  await aMomentLater()
  answer.mockReturnValueOnce({ in_progress: [{ id: 3 }, { id: 2 }] })
  await list.reloadScheduledBills()
  answerLate({ in_progress: [{ id: 0 }] })
  await next
  expect([shown(), list.hasMore.value]).toEqual([[3, 2], false])
  answer.mockReturnValueOnce({ code: 500 })
  await list.reloadScheduledBills()
  expect([shown(), list.loadState.value]).toEqual([[3, 2], 'done'])
})

test('after a deletion the list goes on without a gap', async () => {
  const rules = Array.from({ length: 32 }, (_, index) => ({ id: index + 1 }))
  answerCalls({
    'GET /api/regulars': ({ query }: HttpRequest) => {
      const end = Number(query.page) * 30
      return { in_progress: rules.slice(end - 30, end), has_next: rules.length > end }
    },
    'DELETE /api/regular/1': () => rules.shift() && {},
  })
  const list = new ScheduledBillListViewModel()
  list.initViewModel()
  await aMomentLater()
  void list.confirmDeleteScheduledBill(list.inProgress.first)
  await aMomentLater()
  await list.reloadScheduledBills()
  dismissOverlay('CustomMessageDialog', true)
  await aMomentLater()
  await list.loadScheduledBills()
  await list.loadScheduledBills()
  expect(list.inProgress.items.map(({ id }) => id)).toEqual(rules.map(({ id }) => id))
})
