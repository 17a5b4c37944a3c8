import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { PlanDepositModel, SavingsPlanDetail } from '../../../../shared/records/plan'
import { appRouter } from '../../../core/router'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import { overlayService } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import * as plans from '../savingsPlans'
import * as sheets from './DepositDialog'
import { depositDescription } from './DepositRecordDialog'
import { periodSheetTag } from './PeriodSheet'
import { buildPeriodRows, presentPeriodOf } from './planPeriodRows'
import { SavingsPlanDetailVM } from './SavingsPlanDetailVM'

const daily = { id: 5, method: 'daily', target: 10_001, start_time: '2024-01-01', end_time: '2024-01-10' }

test('each period has what it asks for and what was saved in it, in whatever order that comes', () => {
  const self = [
    { id: 3, date: '2024-01-10', amount: 501 },
    // Of no period: it hides no other.
    { id: 1, date: '2023-12-31', amount: 500 },
    { id: 2, date: '2024-01-02', amount: 500, from: 22 },
  ]
  const rows = buildPeriodRows(SavingsPlanDetail.fromJson({ plan: daily, self }))
  expect(rows.map(({ self, partner }) => [self.id, self.amount, partner.done])).toEqual([
    [null, 500, false],
    [2, 500, false],
    ...Array(7).fill([null, 500, false]),
    [3, 501, false],
  ])
  expect(rows[1]?.self).toMatchObject({ date: '2024-01-02', from: 22, done: true })
  const days = ['2023-12-31', '2024-01-01', '2024-01-05', '2025-01-01']
  expect(days.map((day) => presentPeriodOf(rows, day))).toEqual([-1, 0, 4, 9])
})

const gone = { code: plans.planIsGone, data: null, msg: '这个存钱计划不存在，或者已经取消了' }

describe('a plan page', () => {
  let page: SavingsPlanDetailVM
  let detail: object
  let calls: HttpRequest[]
  /** What the server does with a deposit. */
  let save: () => unknown
  /** What it says once it has deleted the plan. */
  let deleted: object
  const ask = vi.spyOn(dialogs, 'showCustomMessageDialog')
  const settle = () => vi.advanceTimersByTimeAsync(0)
  const tellChange = () => imService().onCmdMessage('{"type": 3, "planId": 5, "userId": 22, "state": 2}')
  const sides = () => page.rows.items.map(({ self, partner }) => [self.done, partner.done])
  const closeSheet = async (answer: unknown) => {
    await settle()
    overlayService().dismissOverlay(undefined, answer)
  }
  const sent = (method: string) =>
    calls.filter((call) => call.method === method).map(({ path, body }) => [path, body])

  beforeEach(async () => {
    vi.useFakeTimers({ now: new Date('2024-01-02T12:00') })
    userStore().saveUserInfoJson({ id: 11 })
    ask.mockReset()
    detail = { plan: { ...daily, end_time: '2024-01-02' } }
    save = () => {
      detail = { ...detail, self: [{ id: 7, date: '2024-01-01', amount: 2500 }] }
      return { completed: false, record_id: 7 }
    }
    deleted = {}
    calls = answerCalls({
      'GET /api/plan/5': () => detail,
      'POST /api/plan/record': () => save(),
      'DELETE /api/plan/record/7': () => {
        detail = { ...detail, self: [] }
        return {}
      },
      'DELETE /api/plan/5': async () => {
        await tellChange()
        return deleted
      },
      'PUT /api/plan/free/5': {},
      'POST /api/plan/push': () => save(),
    })
    page = new SavingsPlanDetailVM(5)
    page.initViewModel()
    await settle()
  })
  afterEach(() => {
    page.disposeViewModel()
    vi.useRealTimers()
  })
  const deposit = async (answer: unknown = { amount: 0, from: '手动存入' }) => {
    const tap = page.onPeriodTapped(true, 0)
    await closeSheet(answer)
    await vi.advanceTimersByTimeAsync(500)
    return tap
  }

  test('saves the amount of a period, and takes it back', async () => {
    await deposit()
    expect([sent('POST'), sides()]).toEqual([
      [['/api/plan/record', { plan_id: 5, amount: 2500, self: true, date: '2024-01-01' }]],
      [
        [true, false],
        [false, false],
      ],
    ])
    await deposit('cancel')
    expect([sent('DELETE').length, sides()[0]]).toEqual([1, [false, false]])
  })

  test('shows what was saved before it has loaded anew, and lets go of the screen', async () => {
    const reallySave = save
    save = () => {
      const answer = reallySave()
      detail = new Promise(() => {})
      return answer
    }
    await deposit()
    expect([sides()[0], page.detail.value.plan?.current]).toEqual([[true, false], 2500])
    expect(
      overlayService()
        .getSnapshot()
        .filter(({ isLeaving }) => !isLeaving),
    ).toEqual([])
  })

  test('shows a deposit whose answer got lost', async () => {
    const reallySave = save
    save = () => {
      reallySave()
      return { code: -1, data: null, msg: '' }
    }
    await deposit()
    expect(sides()[0]).toEqual([true, false])
  })

  test('asks again with the amount that was typed when it could not be saved', async () => {
    detail = { plan: { ...daily, method: 'daily_free' } }
    await page.loadPlanDetail()
    save = () => ({ code: -1, data: null, msg: '' })
    const typed = { amount: 1250, from: '手动存入' }
    const show = vi
      .spyOn(sheets, 'showDepositDialog')
      .mockResolvedValueOnce(typed)
      .mockResolvedValueOnce(undefined)
    await page.onPeriodTapped(true, 0)
    expect(show.mock.calls.map(([{ entered }]) => entered)).toEqual([undefined, 1250])
  })

  test('asks nothing about the plan that it is just deleting, although the server tells of that', async () => {
    ask.mockResolvedValue(true)
    const before = sent('GET').length
    await page.deletePlanWithConfirm()
    expect([sent('DELETE').length, sent('GET').length - before]).toEqual([1, 0])
    await tellChange()
    expect(sent('GET').length - before).toBe(1)
  })

  test('closes with its plan, whoever ends that', async () => {
    const close = vi.spyOn(appRouter(), 'popPageOf')
    const celebrate = vi.spyOn(plans, 'openWishPlanState').mockResolvedValue()
    const hears = async () => {
      await tellChange()
      await settle()
    }
    detail = { plan: { ...daily, completed: true } }
    await hears()
    await hears()
    expect([celebrate.mock.calls.length, close.mock.calls.length]).toEqual([1, 0])
    detail = gone
    await hears()
    expect(close).toHaveBeenCalledWith(page)
  })

  test('asks for no more money once the partner has ended the plan', async () => {
    vi.spyOn(plans, 'openWishPlanState').mockResolvedValue()
    const free = { ...daily, method: 'daily_free' }
    const ended = { plan: { ...free, completed: true } }
    detail = { plan: free }
    await page.loadPlanDetail()
    const tap = page.onPeriodTapped(true, 0)
    await settle()
    save = () => {
      detail = ended
      return { code: 400, data: null, msg: '这个存钱计划已经完成啦~' }
    }
    overlayService().dismissOverlay(undefined, { amount: 1250, from: '手动存入' })
    await tap
    expect(overlayService().isOverlayShowing(periodSheetTag)).toBe(false)

    page.disposeViewModel()
    page = new SavingsPlanDetailVM(5)
    detail = { plan: free }
    page.initViewModel()
    await settle()
    void page.onPeriodTapped(true, 0)
    detail = ended
    await tellChange()
    await settle()
    expect(overlayService().isOverlayShowing(periodSheetTag)).toBe(false)
  })

  test('closes when its plan was deleted, but the answer got lost', async () => {
    const close = vi.spyOn(appRouter(), 'popPageOf')
    close.mockClear()
    ask.mockResolvedValue(true)
    deleted = { code: -1, data: null, msg: '' }
    detail = gone
    await page.deletePlanWithConfirm()
    await settle()
    expect(close).toHaveBeenCalledWith(page)
  })

  test.each([
    [false, 1],
    [true, 0],
    [undefined, 0],
  ])('asks whether a free plan at its target goes on: %s ends it %i times', async (answer, ended) => {
    vi.spyOn(plans, 'openWishPlanState').mockResolvedValue()
    const self = [{ id: 6, date: '2024-01-02', amount: 10_000 }]
    detail = { plan: { ...daily, method: 'daily_free', current: 10_000 }, self }
    await page.loadPlanDetail()
    ask.mockResolvedValue(answer)
    await deposit({ amount: 1, from: '小荷包' })
    expect([ask.mock.calls.length, sent('PUT').length]).toEqual([1, ended])
  })

  test('reminds the partner once a minute; a reminder that failed is none', async () => {
    const answers = [{ code: -1, data: null, msg: '' }, {}, {}]
    save = () => answers.shift()
    for (const _ of [1, 2, 3]) await deposit('remind')
    expect(sent('POST').length).toBe(2)
    await vi.advanceTimersByTimeAsync(60_000)
    await deposit('remind')
    expect(sent('POST').length).toBe(3)
  })
})

test.each([
  [11, true, '安娜 2024.01.02存入'],
  [22, true, '小本帮忙记录 2024.01.02存入'],
  [22, false, '小本 2024.01.02存入'],
  [11, false, '安娜帮忙记录 2024.01.02\n存入'],
])('a deposit recorded by %i, own: %s, reads %j', (from, isSelf, text) => {
  userStore().saveUserInfoJson({ id: 11, nickname: '安娜' })
  userStore().saveFriendInfoJson({ id: 22, nickname: '小本' })
  const deposit = PlanDepositModel.fromJson({ from, created_at: '2024-01-02 08:00:00' })
  expect(depositDescription(deposit, isSelf)).toBe(text)
})
