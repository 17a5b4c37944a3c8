import { beforeEach, expect, test, vi } from 'vitest'
import { SavingsPlanModel } from '../../../shared/records/plan'
import { setBuildSettings } from '../../core/manifest'
import { amountPerPeriod, planPeriodCount, planWayOf, SavingsPlanForm } from './SavingsPlanForm'

beforeEach(() => setBuildSettings({ origin: 'http://pocket.test', debug: true }))

test('an empty wish has the first stock cover; a copy of it is calm', () => {
  const wish = SavingsPlanForm.fromJson({ completed: 'yes' })
  expect(wish).toMatchObject({
    ...{ id: 0, title: '', remark: null, plan_id: null, completed: false, priority: 99, unit: 1 },
    ...{ color: '000000', cover: 'http://pocket.test/fenmo/cover/1.png', start_time: null, end_time: '' },
  })
  expect(wish.floatDuration).toBeGreaterThanOrEqual(1500)
  const shown = { ...wish, remark: '带上雨伞', isAppearing: true, planCompleted: true }
  expect(SavingsPlanForm.copy(shown)).toMatchObject({
    ...{ remark: '带上雨伞', isAppearing: false, planCompleted: true, floatDuration: 200 },
  })
  expect(() => SavingsPlanForm.fromJson({ priority: '1' })).toThrow('"priority"')
})

test.each([
  ['2024-01-10', { method: 'daily', unit: 1000, target: 10_000 }, '2024-01-19'],
  ['2024-01-10', { method: 'weekly', unit: 1000, target: 2500 }, '2024-01-30'],
  ['2024-01-31', { method: 'monthly', unit: 500, target: 1000 }, '2024-03-31'],
  ['2024-01-31', { method: 'monthly', unit: 500, target: 500 }, '2024-03-02'],
  ['2024-01-10', { method: 'daily', target: 500 }, ''],
  ['2024-01-10', { method: 'daily_free', unit: 500, target: 500 }, ''],
  ['2024-01-10', { method: 'daily', unit: 500, target: 500, system: false }, ''],
  ['2024-01-10', { method: 'daily', unit: 500, target: 500, end_time: '2025-01-01' }, '2025-01-01'],
])('on %s the wish %j of the app ends on "%s"', (today, wish, end) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00`) })
  expect(SavingsPlanForm.fromJson({ system: true, ...wish }).end_time).toBe(end)
})

test.each([
  ['daily', '2024.01.01', '2024.01.01', 1],
  ['', '2024-01-01', '2024-12-31', 366],
  ['weekly', '2024-01-01', '2024-01-11', 2],
  ['monthly', '2024-01-31', '2024-02-29', 1],
  ['monthly', '2024-01-15', '2024-03-15', 3],
  ['increment_daily', '2024-01-01', '2024-12-30', 1],
])('the way "%s" from %s to %s has %i periods', (method, start_time, end_time, count) => {
  const form = SavingsPlanForm.fromJson({ method, start_time, end_time, target: 100_000 })
  expect(planPeriodCount(form)).toBe(count)
  expect(amountPerPeriod(form)).toBe(Math.trunc(100_000 / count))
})

test('a plan as a form begins tomorrow when it does not say when, and tells what it is for, also once it is done', () => {
  vi.useFakeTimers({ now: new Date('2024-02-28T23:30') })
  const plan = SavingsPlanModel.fromJson({
    id: 5,
    wish_id: 3,
    name: '看海',
    end_time: '2024-12-31',
    target: 401_000,
    current: 402_550,
    completed: true,
  })
  const form = SavingsPlanForm.fromPlan(plan)
  expect(form).toMatchObject({
    target: 401_000,
    ...{
      id: 3,
      plan_id: 5,
      title: '看海',
      desc: '开启看海的美妙之旅~',
      completed: false,
      planCompleted: true,
    },
    ...{ start_time: '2024-02-29', end_time: '2024-12-31', method: 'unknown' },
  })
  expect(planWayOf(form).label).toBe('每天存')
})
