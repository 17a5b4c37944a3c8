import type { ReactElement } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BudgetType } from '../../../shared/records/billChoices'
import { CategoryBudgetModel, MonthBudgetModel } from '../../../shared/records/budget'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { CalculatorBtnType } from '../../ui/keypad/CalculatorBtnType'
import * as overlay from '../../ui/overlay'
import { userStore } from '../account/UserStore'
import { BillChangeEvent } from '../bill/events'
import { imService } from '../chat/IMService'
import { BudgetViewModel } from './BudgetViewModel'
import { dailyBudget, remainingBudget, remainingForCategory, usageRatio } from './budgetFigures'
import { EditCategoryTargetEvent } from './events'

const food = { amount_type_id: 1, target: 300, amount_type_name: '餐饮' }
const travel = { amount_type_id: 2, target: 100, amount_type_name: '交通' }

let page: BudgetViewModel
let budgets: (request: HttpRequest) => unknown
let save: unknown
beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  budgets = ({ query }) => ({
    self: { total_target: 1000, total_expense: query.month, type_target_list: [food] },
  })
  save = {}
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

async function aPage(type: BudgetType = BudgetType.me) {
  const calls = answerCalls({
    'GET /api/targets/v3': (request: HttpRequest) => budgets(request),
    'PATCH /api/targets/v2': () => save,
  })
  page = new BudgetViewModel({ year: 2026, month: 12 }, type)
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  const sent = () => calls.filter(({ method }) => method === 'PATCH').map(({ body }) => body)
  const loads = () => calls.filter(({ path }) => path === '/api/targets/v3').length
  return { sent, loads }
}

test("a picked month that doesn't come leaves month, figures and what is saved as they were", async () => {
  const { sent } = await aPage()
  const shown = () => [page.budgetMonth.value.month, page.budgetOf(BudgetType.me).total_expense]
  void page.onBudgetMonthPicked({ year: 2026, month: 11 })
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([11, 11])
  budgets = () => undefined
  void page.onBudgetMonthPicked({ year: 2026, month: 10 })
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([11, 11])
  await page.saveMonthTotal(19.99)
  expect(sent()).toEqual([
    {
      use_prev: false,
      daily_target: 0,
      total_expense: 11,
      has_prev: false,
      total_target: 1999,
      year: 2026,
      month: 11,
      user_id: 11,
    },
  ])
})

test('whoever adds a category before the budgets have come does so once they are there', async () => {
  const late = { self: { total_target: 1000 } }
  const waiting: ((late: object) => void)[] = []
  budgets = () => new Promise((come) => waiting.push(come))
  await aPage()
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const adding = page.addCategoryBudget()
  await vi.advanceTimersByTimeAsync(0)
  expect(push).not.toHaveBeenCalled()
  for (const come of waiting) come(late)
  await adding
  expect(push).toHaveBeenCalledExactlyOnceWith('/bill/bill_category_budget', expect.anything())
})

test('a save names the category that was touched, the pages below hear of it, and the page follows the partner', async () => {
  const { sent, loads } = await aPage()
  const hasChanged = vi.fn()
  appEventBus().subscribeEvent(BillChangeEvent, hasChanged, 'test')
  await page.saveMonthBudgets(CategoryBudgetModel.fromJson(travel))
  expect(sent()).toMatchObject([{ type_target_list: [travel, food], changed: [2], user_id: 11 }])
  expect(sent()[0]).not.toHaveProperty('total_target')
  await vi.advanceTimersByTimeAsync(0)
  expect(hasChanged).toHaveBeenCalledOnce()
  const before = loads()
  await imService().onCmdMessage('{"type": 3}')
  await vi.advanceTimersByTimeAsync(0)
  expect(loads()).toBe(before + 1)
})

test('a refused change stays nowhere, and its page hears of it', async () => {
  const { sent } = await aPage()
  const answers: boolean[] = []
  const change = async (action: 'edit' | 'del', category: object = food) => {
    const budget = CategoryBudgetModel.fromJson({ ...category, target: 500 })
    appEventBus().fireEvent(new EditCategoryTargetEvent(budget, action, (isSaved) => answers.push(isSaved)))
    await vi.advanceTimersByTimeAsync(0)
  }
  save = { code: 400, msg: '' }
  await change('edit')
  expect(page.budgetOf(BudgetType.me).type_target_list).toMatchObject([food])
  save = {}
  await change('edit')
  await change('del')
  // The partner has deleted it meanwhile.
  await change('edit', travel)
  expect(answers).toEqual([false, true, true, true])
  expect(sent().slice(1)).toMatchObject([
    { type_target_list: [{ target: 500 }], changed: [1] },
    { type_target_list: [], changed: [1] },
    { type_target_list: [{ ...travel, target: 500 }, food], changed: [2] },
  ])
})

test('a category budget that could not be saved is offered again as it was typed', async () => {
  await aPage()
  budgets = () => ({ self: { total_target: 1000, type_target_list: [food] } })
  await page.loadCategoryBudgets()
  save = { code: -1, msg: '' }
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValueOnce(travel).mockResolvedValueOnce(undefined)
  await page.addCategoryBudget()
  expect(push.mock.calls.map(([, extra]) => extra)).toMatchObject([
    { ids: [1] },
    { ids: [1], entered: travel },
  ])
})

test('a category budget is not offered again when the match has ended meanwhile', async () => {
  await aPage(BudgetType.other)
  budgets = () => ({ ta: { total_target: 1000 } })
  await page.loadCategoryBudgets()
  const push = vi.spyOn(appRouter(), 'push').mockImplementation(async (location) => {
    userStore().clearPartnerData()
    return location === '/bill/bill_category_budget' ? travel : undefined
  })
  await page.addCategoryBudget()
  expect(push.mock.calls.map(([location]) => location)).toEqual([
    '/bill/bill_category_budget',
    '/home/match_with_friend',
  ])
})

test("nothing is written to a partner's budget while there is no partner", async () => {
  userStore().clearPartnerData()
  const { sent } = await aPage(BudgetType.other)
  let closeMatching = (_?: unknown) => {}
  const push = vi.spyOn(appRouter(), 'push').mockReturnValue(new Promise((done) => (closeMatching = done)))
  const answer = vi.fn()
  void page.saveMonthTotal(5).then(answer)
  await vi.advanceTimersByTimeAsync(1000)
  // A refusal brings the keypad back, which mustn't lie over the page where one is found.
  expect(answer).not.toHaveBeenCalled()
  closeMatching()
  await vi.advanceTimersByTimeAsync(0)
  expect(answer).toHaveBeenCalledWith(false)
  expect(sent()).toEqual([])
  expect(push.mock.calls[0]?.[0]).toBe('/home/match_with_friend')
})

test('who comes back from the match page without a partner is not asked for the amount again', async () => {
  userStore().clearPartnerData()
  await aPage(BudgetType.other)
  vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const isOpen: boolean[] = []
  vi.spyOn(overlay, 'showOverlay').mockImplementation(async (panel) => {
    isOpen.push(page.budgetDialogOpen.value)
    // A keypad that came again would come for ever.
    const { onConfirm } = (panel as ReactElement<{ onConfirm(...answer: unknown[]): void }>).props
    if (isOpen.length === 1) onConfirm(CalculatorBtnType.save, 5)
  })
  await page.editMonthBudget()
  expect([isOpen, page.budgetDialogOpen.value]).toEqual([[true], false])
})

test.each([
  [{ total_target: 300_000, total_expense: 285_000 }, [15_000, 10_344, 0.95]],
  [{ total_target: 300_000, total_expense: 400_000 }, [0, 10_344, 1]],
  [{ total_target: 0, total_expense: 5 }, [0, 0, 0]],
])('in February 2024 %o leaves %j', (values, figures) => {
  const budget = MonthBudgetModel.fromJson({ ...values, type_target_list: [food, travel] })
  const { total_expense, total_target } = budget
  expect([
    remainingBudget(budget),
    dailyBudget(budget, { year: 2024, month: 2 }),
    usageRatio(total_expense, total_target),
  ]).toEqual(figures)
  expect(remainingForCategory(budget, 2)).toBe(total_target - 300)
})
