import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { PlanWay, WishEnterWay, WishItemPageModel } from '../../../../shared/records/plan'
import { appRouter } from '../../../core/router'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import * as calculator from '../../../ui/keypad/CalculatorPanel'
import * as picker from '../../../ui/pickers/FutureDatePicker'
import * as toast from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { SavingsPlanForm } from '../SavingsPlanForm'
import { initiatorNickname, partnerNickname, perPersonAmountText } from './planTexts'
import { itemsForAmount, nextSavingItem } from './savingItems'
import { WishPlanViewModel } from './WishPlanViewModel'

const wish = { id: 3, title: '看海', target: 10_000, end_time: '2027-01-30' }
const ready = { ...wish, start_time: '2027-01-01' }
const thing = (name: string) => ({ name, url: `http://pocket.test/${name}.svg` })
const things = [
  { from: 0, to: 1000, list: ['糖', '蛋', '奶'].map(thing) },
  { from: 1000, to: 2000, list: [thing('茶')] },
  { from: 0, to: 0, free: true, list: [thing('心')] },
  { from: 2000, to: 9000, list: [thing('花')] },
]

const toasts = vi.spyOn(toast, 'showToast').mockReturnValue()
const ask = vi.spyOn(dialogs, 'showCustomMessageDialog')
const opened: unknown[] = []
let calls: HttpRequest[]
let answers: Record<string, unknown>
let page: WishPlanViewModel

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-12-30T12:00') })
  userStore().saveUserInfoJson({ id: 11, nickname: '安娜' })
  userStore().saveFriendInfoJson({ id: 22, nickname: '小本', is_virtual: false })
  toasts.mockClear()
  ask.mockReset().mockResolvedValue(true)
  opened.length = 0
  const open = async (location: string) => void opened.push(location)
  vi.spyOn(appRouter(), 'push').mockImplementation(open as never)
  vi.spyOn(appRouter(), 'go').mockImplementation(open as never)
  vi.spyOn(appRouter(), 'popPageOf').mockImplementation(() => void opened.push('closed'))
  answers = { 'GET /api/wish/item': things, 'GET /api/plan/covers': [] }
  calls = answerCalls(answers)
})
afterEach(() => {
  page?.disposeViewModel()
  vi.useRealTimers()
})

async function open(given: object): Promise<void> {
  page = new WishPlanViewModel(SavingsPlanForm.fromJson({ ...given }), WishEnterWay.createDirect)
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
}

/** Taps the button and lets the step go. */
async function goOn(): Promise<void> {
  await page.finishStep()
  if (page.isLeaving.value) page.advanceWishPageStep()
}

const changes = () => calls.filter(({ method }) => method !== 'GET')
const hears = async (state: number) => {
  await imService().onCmdMessage(JSON.stringify({ type: 3, planId: 7, userId: 22, state }))
  await vi.advanceTimersByTimeAsync(0)
}

test('what is missing is asked for line by line, and no plan ends today or before it begins', async () => {
  await open({ title: '', target: 0 })
  for (const [field, value] of [
    ['start_time', '2027-02-01'],
    ['end_time', '2027-01-30'],
    ['target', 1],
    ['title', '看海'],
  ] as const) {
    await goOn()
    expect(page.missing.value.at(-1)).toBe(field)
    page.form.value = { ...page.form.value, [field]: value }
  }
  await goOn()
  page.form.value = { ...page.form.value, start_time: '2026-12-30', end_time: '2026-12-30' }
  await goOn()
  expect(toasts.mock.calls.flat()).toEqual(['开始时间不能大于结束时间', '请修改心愿结束时间为未来时间'])
  expect(page.step.value.name).toBe('basic')
})

test('amounts and dates follow each other, whichever is changed', async () => {
  await open({ ...ready, method: 'weekly', end_time: '2027-03-11' })
  const type = (yuan: number) =>
    vi.spyOn(calculator, 'showCalculatorDialog').mockImplementation(async ({ onConfirm }) => {
      onConfirm(CalculatorBtnType.save, yuan)
    })
  type(12.5)
  page.editPerPersonAmount()
  expect(page.form.value).toMatchObject({ unit: 2500, target: 25_000 })
  type(19.99)
  page.editPlanTotal()
  expect(page.form.value).toMatchObject({ target: 1999, unit: 199 })
  const pick = vi.spyOn(picker, 'pickPlanDate').mockResolvedValue('2027-01-08')
  await page.pickPlanEndDate()
  expect(page.form.value).toMatchObject({ end_time: '2027-01-08', unit: 1999 })
  pick.mockResolvedValue('2027-01-09')
  await page.pickPlanStartDate()
  expect([page.form.value.start_time, toasts.mock.lastCall?.[0]]).toEqual([
    '2027-01-01',
    '开始日期不能大于结束日期',
  ])
})

test('another way of saving has other things, and needs a new choice', async () => {
  await open(ready)
  await goOn()
  page.selectSavingItem(page.currentPageItems[0] as never)
  expect(page.chosenItem?.name).toBe('糖')
  page.changePlanWay(PlanWay.month)
  page.changePlanWay(PlanWay.free)
  await goOn()
  await vi.advanceTimersByTimeAsync(200)
  expect([page.form.value.method, page.chosenItem, toasts.mock.lastCall?.[0]]).toEqual([
    'daily_free',
    null,
    '这次要存入什么呢?',
  ])
  expect(page.currentPageItems.map(({ name }) => name)).toEqual(['心'])
})

describe('a plan for a wish', () => {
  test('is sent once, with the same id when its answer got lost, and opens as its book', async () => {
    const replies = [{ code: -1, data: null, msg: '' }, { id: 7 }]
    answers['POST /api/plan'] = () => replies.shift()
    await open({ ...wish, system: true, method: 'daily', unit: 333, wish_item: thing('糖') })
    await Promise.all([page.finishStep(), page.finishStep()])
    expect([changes().length, page.step.value.name]).toEqual([1, 'proposal'])
    await goOn()
    const [first, second] = changes()
    expect(second?.headers['X-Request-ID']).toBe(first?.headers['X-Request-ID'])
    expect(second?.body).toEqual({
      ...{ name: '看海', cover: page.form.value.cover, target: 10_000, unit: 333, item: '糖', wish_id: 3 },
      ...{ method: 'daily', start_time: '2026-12-30', end_time: '2027-01-30', ret: 10_000 - 31 * 333 },
    })
    expect([page.step.value.name, page.showsInviteActions]).toEqual(['completed', true])
  })

  test('has begun already when the partner was quicker than the answer', async () => {
    const plan = { id: 7, wish_id: 3, name: '看海', user_id: 11, confirm_status: 2 }
    Object.assign(answers, { 'POST /api/plan': { id: 7 }, 'GET /api/plan/7': { plan } })
    await open({ ...wish, system: true })
    await goOn()
    await vi.advanceTimersByTimeAsync(0)
    expect([page.planStarted.value, page.showsInviteActions]).toEqual([true, false])
  })

  test('turns to the plan that the partner has made for it meanwhile', async () => {
    const plan = { id: 7, wish_id: 3, name: '看海', user_id: 22, confirm_status: 1, target: 900 }
    const refusal = { code: 400, data: null, msg: '这个心愿已经有存钱计划啦~' }
    const list = [{ ...wish, plan_id: 7, user_id: 22 }]
    Object.assign(answers, {
      'POST /api/plan': refusal,
      'GET /api/wishes': { list },
      'GET /api/plan/7': { plan },
    })
    await open({ ...wish, system: true })
    await goOn()
    await vi.advanceTimersByTimeAsync(0)
    expect([page.step.value.name, page.form.value.target, page.canEdit]).toEqual(['completed', 900, true])
  })

  test('closes its book when the partner has deleted the wish', async () => {
    answers['POST /api/plan'] = { code: 404, data: null, msg: '' }
    await open({ ...wish, system: true })
    await goOn()
    expect(opened).toEqual(['closed'])
  })

  test('begins at once beside the mascot', async () => {
    userStore().saveFriendInfoJson({ id: 22, is_virtual: true })
    Object.assign(answers, { 'POST /api/plan': { id: 7 }, 'GET /api/plan/7': { plan: { id: 7 } } })
    await open({ ...wish, system: true })
    await goOn()
    await vi.advanceTimersByTimeAsync(0)
    expect(opened).toEqual(['closed', '/home/save_detail'])
  })
})

describe('the book of a plan that waits', () => {
  const plan = { id: 7, wish_id: 3, name: '看海', target: 500, method: 'daily', confirm_status: 1 }
  const days = { start_time: '2027-01-01', end_time: '2027-01-30' }
  const openBook = (user_id: number, confirm_status = 1) => {
    answers['GET /api/plan/7'] = { plan: { ...plan, ...days, user_id, confirm_status } }
    return open({ ...ready, plan_id: 7, user_id })
  }

  test('is signed by the partner, and changes under the eyes of the one who waits', async () => {
    await openBook(11)
    expect([page.showsInviteActions, page.form.value.target]).toEqual([true, 500])
    // The partner wants something else, and is the one who asks now.
    answers['GET /api/plan/7'] = { plan: { ...plan, ...days, user_id: 22, target: 900 } }
    await hears(2)
    expect([page.showsInviteActions, page.form.value.target]).toEqual([false, 900])
    // Before this phone hears of it, the partner asks for more.
    answers['GET /api/plan/7'] = { plan: { ...plan, ...days, user_id: 22, target: 99_900, revision: 2 } }
    answers['PUT /api/plan/confirm/7'] = ({ body }: HttpRequest) =>
      (body as { revision: number }).revision === 2 ? {} : { code: 400, data: null, msg: '对方刚刚修改了' }
    await goOn()
    await vi.advanceTimersByTimeAsync(0)
    expect([page.planStarted.value, page.form.value.target]).toEqual([false, 99_900])
    // An impatient second tap signs nothing that nobody has read.
    await goOn()
    expect(page.planStarted.value).toBe(false)
    await vi.advanceTimersByTimeAsync(1500)
    await goOn()
    expect([page.planStarted.value, page.canChangePlan]).toEqual([true, false])
  })

  test('shows at once that the partner has agreed, and is put away when there is no plan any more', async () => {
    await openBook(11)
    answers['GET /api/plan/7'] = { plan: { ...plan, ...days, user_id: 11, confirm_status: 2 } }
    await hears(2)
    expect([page.planStarted.value, page.showsInviteActions]).toEqual([true, false])
    await hears(3)
    expect([opened, ask.mock.lastCall?.[0].title]).toEqual([['closed'], '计划已经取消'])
  })

  test('deletes no plan that has begun meanwhile: that one opens', async () => {
    await openBook(11, 2)
    await page.deleteWishPlan()
    expect([opened, changes()]).toEqual([['/home/save_detail'], []])
  })
})

test.each([
  [{ user_id: 22 }, '安娜', '小本'],
  [{ system: true }, '安娜', '小本'],
  [{ plan_id: 7, user_id: 11 }, '安娜', '小本'],
  [{ plan_id: 7, user_id: 22, system: true }, '小本', '安娜'],
])('who has started the plan %j: %s, with %s', (given, initiator, partner) => {
  const form = SavingsPlanForm.fromJson(given)
  expect([initiatorNickname(form), partnerNickname(form)]).toEqual([initiator, partner])
})

test.each([
  ['daily', 333, '糖', '¥1.67'],
  ['weekly', 3000, '茶', '¥15.00'],
  ['monthly', 90_000, '花', '¥450.00'],
  ['daily_free', 3000, '心', '自定义金额'],
  ['increment_daily', 300, '糖', '¥3.00'],
])('by the way "%s" with %i both save for "%s": %s', (method, unit, item, amount) => {
  const form = SavingsPlanForm.fromJson({ method, unit })
  expect(itemsForAmount(form, things.map(WishItemPageModel.fromJson))[0]?.name).toBe(item)
  expect(perPersonAmountText(form)).toBe(amount)
})

test('the arrows go round among the things; one that is not there counts as the first', () => {
  const { list } = WishItemPageModel.fromJson(things[0] ?? {})
  const next = (name: string, step: -1 | 1) =>
    nextSavingItem(list ?? [], { ...thing(name), self_url: '', other_url: '', quantifier: '' }, step)?.name
  expect([next('糖', -1), next('奶', 1), next('茶', 1), next('茶', -1)]).toEqual(['奶', '糖', '蛋', '奶'])
})
