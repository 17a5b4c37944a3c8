import { beforeEach, expect, test, vi } from 'vitest'
import { BillTabType, FlowType } from '../../../shared/records/bill'
import { TransferType } from '../../../shared/records/billChoices'
import type { BillCategoryModel } from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { AppRouter, appRouter, setAppRouter } from '../../core/router'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'
import { loginAuthStore } from '../account/LoginAuthStore'
import { logout } from '../account/logout'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { BillChangeEvent } from '../bill/events'
import { billCategoryRepository } from './BillCategoryRepository'
import type { BillCategorySettingViewModel } from './BillCategorySettingViewModel'
import type { BillCategoryTransferDataViewModel } from './BillCategoryTransferDataViewModel'
import type { BillCategoryTransferintoViewModel } from './BillCategoryTransferintoViewModel'
import { cachedCategoryConfig, refreshHomeAppConfig } from './categoryConfig'
import { openCategoryDataTransfer, openCategorySettings } from './openCategorySettings'
import { pages } from './pages'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 10) })
  const loadPage = (path: keyof typeof pages) => pages[path] ?? Promise.reject()
  setAppRouter(new AppRouter({ loadPage, redirect: () => null, onLoadFailed() {} }))
  void appRouter().push('/bill/bill_category_transferinto_page')
})

const aMomentLater = () => vi.advanceTimersByTimeAsync(0)
const topPage = <ViewModel>() => appRouter().top?.viewModel as ViewModel

const category = (id: number, name: string, values = {}) => ({
  id,
  name,
  icon: `http://icons/${id}`,
  ...values,
})

/** The server with three expenses in use, one out of use, and one income. */
function aServer(answers: Record<string, unknown> = {}) {
  const [food, fun, pets] = [category(1, '餐饮'), category(2, '娱乐'), category(3, '宠物')]
  const types_v3 = {
    expense: { active: [food, fun, pets], in_active: [category(4, '其他', { count: 2, regular_count: 1 })] },
    income: { active: [category(5, '其他')], in_active: [] },
  }
  const config = { types: { expense: [food], income: [category(5, '其他')] }, types_v3 }
  const calls = answerCalls({
    'GET /api/configs/v2': config,
    'GET /api/config/icon': { type_icons: [{ type: '餐饮', urls: ['http://icons/1'] }] },
    'PUT /api/config/type': {},
    'PUT /api/config/type/4': {},
    'POST /api/config/type': {},
    'POST /api/config/type/delete': {},
    ...answers,
  })
  const changes = () => calls.filter(({ method }) => method !== 'GET')
  return { config, changes }
}

async function theSettings(tab: BillTabType = BillTabType.expense) {
  void openCategorySettings(tab, '记一笔')
  await aMomentLater()
  const page = topPage<BillCategorySettingViewModel>()
  const lists = () => {
    const { active, in_active } = page.shownConfig.value.expense
    return [active, in_active].map((list) => list.map(({ id }) => id).join(''))
  }
  const find = (id: number) => {
    const { active, in_active } = page.shownConfig.value.expense
    return [...active, ...in_active].find((other) => other.id === id) as BillCategoryModel
  }
  return { page, lists, find }
}

test('categories change places and lists, and the whole order is saved; the last one in use stays', async () => {
  let answer = {}
  const { changes } = aServer({ 'PUT /api/config/type': () => answer })
  const { page, lists, find } = await theSettings()
  void page.reorderActiveCategories(2, 0)
  expect(lists()).toEqual(['312', '4'])
  await aMomentLater()
  expect(changes()[0]?.body).toEqual({
    expense: { active: [3, 1, 2], in_active: [4] },
    income: { active: [5], in_active: [] },
  })
  // What the server says afterwards is what shows.
  expect(lists()).toEqual(['123', '4'])
  void page.toggleCategoryActive(find(2), true)
  expect(lists()).toEqual(['13', '24'])
  await aMomentLater()
  void page.toggleCategoryActive(find(4), false)
  expect(lists()).toEqual(['1234', ''])
  await aMomentLater()

  answer = { code: 400, msg: '' }
  void page.reorderActiveCategories(2, 0)
  expect(lists()).toEqual(['312', '4'])
  await aMomentLater()
  expect(lists()).toEqual(['123', '4'])

  page.flowType.value = FlowType.income
  await page.toggleCategoryActive(page.shownConfig.value.income.active[0] as BillCategoryModel, true)
  expect(changes()).toHaveLength(4)
})

test('a name is taken within its kind for a new category, within both for another name', async () => {
  const { changes } = aServer()
  const { find } = await theSettings()
  const repository = billCategoryRepository()
  const face = (name: string) => ({ name, icon: 'http://icons/9' })
  expect(await repository.createCustomCategory(face('餐饮'), FlowType.expense, 'a')).toBe(false)
  expect(await repository.createCustomCategory(face('餐饮'), FlowType.income, 'b')).toBe(true)
  expect(await repository.renameCategory(find(4), face('餐饮'))).toBe(false)
  // Its own name is that of an income too, and it only gets another picture.
  expect(await repository.renameCategory(find(4), face('其他'))).toBe(true)
  expect(changes().map(({ path, body }) => [path, body])).toEqual([
    ['/api/config/type', { ...face('餐饮'), flow_type: 'income' }],
    ['/api/config/type/4', face('其他')],
  ])
})

test("a change that is saved stays when the categories can't be loaded afterwards", async () => {
  const load = vi.fn()
  const { config } = aServer({ 'GET /api/configs/v2': load })
  load.mockReturnValueOnce(config).mockReturnValue({ code: 500 })
  await theSettings()
  const hasChanged = vi.fn()
  appEventBus().subscribeEvent(BillChangeEvent, hasChanged, 'test')
  const isDone = await billCategoryRepository().deleteCategoryWithTransfer(TransferType.deleteAll, 4)
  expect([isDone, hasChanged.mock.calls.length]).toEqual([true, 1])
  expect(cachedCategoryConfig().expense.active).toHaveLength(3)
})

test('a late answer brings back neither older categories nor those of somebody who has signed out', async () => {
  const account = { ID: 1, Token: 't1', Avatar: '', Nickname: '', IsNew: false }
  loginAuthStore().storeAuthInfo(MXAuthInfo.fromJson(account))
  const answers: ((config: unknown) => void)[] = []
  const load = () => new Promise((done) => answers.push(done))
  const { config } = aServer({ 'GET /api/configs/v2': load })
  const answer = async (place: number, name: string) => {
    answers[place]?.({ ...config, types_v3: { expense: { active: [category(1, name)] } } })
    await aMomentLater()
    return cachedCategoryConfig().expense.active.map(({ name }) => name)
  }
  for (const _ of ['older', 'newer', 'left']) void refreshHomeAppConfig()
  await aMomentLater()
  expect(await answer(1, '新')).toEqual(['新'])
  expect(await answer(0, '旧')).toEqual(['新'])
  logout('主动退出')
  expect(await answer(2, '私')).toEqual([])
})

test.each([
  ['put away', undefined, []],
  [
    'answered with "仍要删除"',
    false,
    [{ from_type_id: 4, transfer_type: 1, to_type_id: null, transfer_ids: null }],
  ],
  ['answered with "转移数据"', true, []],
])('a deletion whose question is %s', async (_name, answer, deletions) => {
  const { changes } = aServer({ 'GET /api/flows/v2': { list: [] } })
  const { page, find } = await theSettings()
  void page.confirmCategoryDeletion(find(4))
  await aMomentLater()
  expect(isOverlayShowing('CustomMessageDialog')).toBe(true)
  dismissOverlay('CustomMessageDialog', answer)
  await aMomentLater()
  expect(changes().map(({ body }) => body)).toEqual(deletions)
  expect(topPage() === page).toBe(answer !== true)
})

/** 1203 bills, twenty a day, as the server pages them. */
function manyBills({ query }: HttpRequest) {
  const ids = Array.from({ length: 1203 }, (_, index) => 1203 - index)
  const start = Number(query.lastID) ? ids.indexOf(Number(query.lastID)) + 1 : 0
  const days = new Map<string, object[]>()
  for (const id of ids.slice(start, start + Number(query.limit))) {
    const date = `day ${Math.ceil(id / 20)}`
    days.set(date, [...(days.get(date) ?? []), { id, flow_type: 'expense', amount: 1 }])
  }
  return { list: [...days].map(([date, list]) => ({ date, expense: list.length, list })) }
}

async function theTransfer() {
  void openCategoryDataTransfer(4)
  await aMomentLater()
  return topPage<BillCategoryTransferDataViewModel>()
}

test('all bills of a category are listed; all but one move, and a refused move can be tried again', async () => {
  const answer = vi.fn().mockReturnValueOnce({ code: 500 }).mockReturnValue({})
  const { changes } = aServer({ 'GET /api/flows/v2': manyBills, 'POST /api/config/type/delete': answer })
  const transfer = await theTransfer()
  const days = transfer.days.value
  expect(new Set(days.map(({ date }) => date)).size).toBe(days.length)
  expect(days.every(({ expense, list }) => expense === list?.length)).toBe(true)

  transfer.toggleSelectAll()
  const [first] = days[0]?.list ?? []
  if (first) transfer.setFlowSelected(first, false)
  expect(transfer.selectAll.value).toBe(false)
  void transfer.submitTransferSelection()
  await aMomentLater()
  const target = topPage<BillCategoryTransferintoViewModel>()
  expect(target.candidates.map(({ id }) => id)).toEqual([1, 2, 3])
  await target.confirm()
  expect(changes()).toHaveLength(0)
  target.chosen.value = target.candidates[1] ?? null
  await target.confirm()
  expect(topPage()).toBe(target)
  await target.confirm()
  await aMomentLater()
  expect(changes()[1]?.body).toEqual({
    from_type_id: 4,
    transfer_type: 2,
    to_type_id: 2,
    transfer_ids: Array.from({ length: 1202 }, (_, index) => 1202 - index),
  })
  expect(appRouter().getSnapshot()).toHaveLength(1)
  // Had only the first answer been lost, the second would tell that it is done.
  const names = changes().map(({ headers }) => headers['X-Request-ID'])
  expect(names).toEqual([names[0], names[0]])
})

test('the bills of a category that the partner deletes are offered no longer', async () => {
  const { config } = aServer({ 'GET /api/flows/v2': { list: [] } })
  const transfer = await theTransfer()
  await refreshHomeAppConfig()
  await aMomentLater()
  expect(topPage()).toBe(transfer)
  config.types_v3.expense.in_active = []
  await refreshHomeAppConfig()
  await aMomentLater()
  expect(appRouter().getSnapshot()).toHaveLength(1)
})

test('a bill that the partner adds meanwhile moves along', async () => {
  const day = (...ids: number[]) => ({
    list: [{ date: '2026-12-09', list: ids.map((id) => ({ id, flow_type: 'expense' })) }],
  })
  const answer = vi
    .fn()
    .mockReturnValueOnce(day(1, 2))
    .mockReturnValue(day(3, 1, 2))
  aServer({ 'GET /api/flows/v2': answer })
  const transfer = await theTransfer()
  const [, second] = transfer.days.value[0]?.list ?? []
  if (second) transfer.setFlowSelected(second, true)
  appEventBus().fireEvent(new BillChangeEvent())
  await aMomentLater()
  expect([...transfer.selectedFlowIds.value]).toEqual([3, 2])
})
