import { beforeEach, describe, expect, test, vi } from 'vitest'
import { SavingsPlanModel } from '../../../shared/records/plan'
import { appRouter } from '../../core/router'
import { answerCalls } from '../../net/testing'
import * as dialogs from '../../ui/dialogs/CustomMessageDialog'
import { planDateRangeText, planDurationDaysText, planSummaryRows } from './planSummary'
import { cancelSavingsPlan, confirmSavingsPlan, openSavingsPlan } from './savingsPlans'

const waiting = { plan: { id: 5, confirm_status: 1 } }
const running = { plan: { id: 5, confirm_status: 2 } }
const gone = { code: 1006, data: null, msg: '这个存钱计划不存在，或者已经取消了' }

const opened: string[] = []
const ask = vi.spyOn(dialogs, 'showCustomMessageDialog')

beforeEach(() => {
  opened.length = 0
  ask.mockReset().mockResolvedValue(true)
  const open = async (location: string) => void opened.push(location)
  vi.spyOn(appRouter(), 'push').mockImplementation(open as never)
  vi.spyOn(appRouter(), 'go').mockImplementation(open as never)
})

test.each([
  [waiting, '/home/save_create/save_animation_dialog'],
  [running, '/home/save_detail'],
  [{ plan: { id: 5 } }, '/home/save_detail'],
  [gone, '/home'],
])('%j opens %s', async (reply, location) => {
  answerCalls({ 'GET /api/plan/5': reply })
  await openSavingsPlan(5)
  await expect.poll(() => opened).toEqual([location])
  if (reply === gone) expect(ask).toHaveBeenCalledWith(expect.objectContaining({ title: gone.msg }))
})

describe('a plan is taken back', () => {
  const begun = { code: 400, data: null, msg: '这个计划已经确认，开始存钱啦~' }
  const cancel = async (plans: object[], answer = {}) => {
    const calls = answerCalls({ 'GET /api/plan/5': () => plans.shift(), 'DELETE /api/plan/5': answer })
    const isCancelled = await cancelSavingsPlan(5)
    return [isCancelled, calls.find(({ method }) => method === 'DELETE')?.query]
  }

  test('after a question', async () => {
    expect(await cancel([waiting])).toEqual([true, { waiting: true }])
    ask.mockResolvedValue(undefined)
    expect(await cancel([waiting])).toEqual([false, undefined])
  })

  test.each([
    ['before it', [running], undefined],
    ['while it is open', [waiting, running], { waiting: true }],
  ])('but not one that the partner has confirmed %s', async (_, plans, asked) => {
    expect(await cancel(plans, begun)).toEqual([false, asked])
    expect(opened).toEqual(['/home/save_detail'])
  })

  test('nor one of which only an old copy is known', async () => {
    expect(await cancel([{ code: 200, data: waiting, isKept: true }])).toEqual([false, undefined])
    expect(ask).not.toHaveBeenCalled()
  })
})

test('a plan that is gone can not be confirmed, and the way leads home only for who wants that', async () => {
  answerCalls({ 'PUT /api/plan/confirm/5': gone })
  ask.mockResolvedValue(false)
  expect(await confirmSavingsPlan(5, { revision: 0, loadAnew: () => {} })).toBe(false)
  await expect.poll(() => ask.mock.calls.length).toBe(1)
  expect(opened).toEqual([])
})

test.each([
  ['daily', '2027-12-29', 1_000_000, ['存钱目标', '¥10000.00'], ['存钱方式', '两人每日定存¥13.70']],
  ['weekly', '2027-01-12', 60_000, ['存钱目标', '¥600.00'], ['存钱方式', '两人每周定存¥150.00']],
  ['monthly', '2027-12-29', 1_000_000, ['存钱目标', '¥10000.00'], ['存钱方式', '两人每月定存¥416.67']],
  [
    'increment_daily',
    '2027-12-29',
    13_359_000,
    ['计划两人共同存入', '¥133590.00'],
    ['存钱方式', '情侣存钱计划-365天存钱'],
  ],
  [
    'daily_free',
    '2027-12-29',
    90_000,
    ['计划共同目标金额', '¥900.00'],
    ['存钱方式：', '情侣存钱计划-自由存钱'],
  ],
])('what a plan of the way "%s" says of itself', (method, end_time, target, ...rows) => {
  const plan = SavingsPlanModel.fromJson({ method, start_time: '2026-12-30', end_time, target })
  expect(planSummaryRows(plan)).toEqual(rows)
  expect(planDateRangeText(plan)).toBe(`2026.12.30-${end_time.replaceAll('-', '.')}`)
})

test.each([
  ['2024-01-01', '2024-12-31', '365'],
  ['', '2024-12-31', ''],
  ['2024-01-01', '?', '0'],
])('a plan from "%s" to "%s" lasts "%s" days', (start_time, end_time, days) => {
  expect(planDurationDaysText(SavingsPlanModel.fromJson({ start_time, end_time }))).toBe(days)
})
