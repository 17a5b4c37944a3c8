import { beforeEach, describe, expect, test, vi } from 'vitest'
import { SaveType, SavingsPlanModel } from '../../../../shared/records/plan'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, definePage, setAppRouter, topRoutePage } from '../../../core/router'
import { answerCalls } from '../../../net/testing'
import { openSavingPlanNamePage } from '../openSavingPlanNamePage'
import { PlanCreateViewModel } from './PlanCreateViewModel'
import type { PlanStepViewModel } from './PlanStepViewModel'
import { pages } from './pages'
import { saveWayFormOf } from './saveWayForms'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-01-31T12:00') })
})

const stockCovers = ['1', '2'].map((name) => ({ url: `http://pocket.test/fenmo/cover/${name}.png` }))

describe('what a way to save asks for', () => {
  test.each([
    [SaveType.daily, 27.397, '2025-01-30', '2025-01-29', { target: 1_000_000, unit: 2739, ret: 3004 }],
    [SaveType.monthly, 833.333, '2025-01-31', '2025-01-30', { target: 1_000_000, unit: 83_333, ret: 83_337 }],
    [SaveType.daily_free, 27.397, '2025-01-30', '2025-01-29', { target: 1_000_000, unit: 2739, ret: 3004 }],
    [SaveType.increment_weekly, 27_560, '2025-01-29', '2025-01-28', { target: 2_756_000, unit: 1000 }],
  ])('%s as it is offered', (type, summary, end, lastDay, amounts) => {
    const form = saveWayFormOf(type)
    expect(form.summary).toBeCloseTo(summary, 2)
    expect(form).toMatchObject({ complete: true, endDate: end, lastDay })
    const method = type.name
    expect(form.buildWayRequestBody()).toEqual({
      ...amounts,
      method,
      start_time: '2024-01-31',
      end_time: end,
    })
  })

  test('a month that lacks the day ends the form in the next one, and the plan in its own', () => {
    const form = saveWayFormOf(SaveType.monthly)
    form.onPeriodCountInputChanged('1')
    expect(form).toMatchObject({ endDate: '2024-03-02', lastDay: '2024-02-28' })
  })

  test('cents are never lost to binary fractions', () => {
    const form = saveWayFormOf(SaveType.daily)
    form.amount.value = '0.29'
    form.onPeriodCountInputChanged('1')
    expect(form.buildWayRequestBody()).toMatchObject({ target: 29, unit: 29, ret: 29 })
  })

  test('a count begins with no 0, and none ends a plan after more than 50 years', () => {
    const form = saveWayFormOf(SaveType.weekly)
    form.onPeriodCountInputChanged('052')
    expect(form.count.value).toBe('52')
    form.onPeriodCountInputChanged('999999999')
    expect(form).toMatchObject({ complete: false, endDate: null })
    expect(form.count.value).toBe('99999999')
    form.onPeriodCountInputChanged('')
    expect(form).toMatchObject({ complete: false, endDate: null })
  })

  test.each([
    ['increment_weekly', { unit: 1000, target: 2_756_000, end_time: '2024-12-29' }, '10.00', '52'],
    ['monthly', { unit: 5000, target: 60_000, end_time: '2024-12-31' }, '600.00', '12'],
  ])('a plan that is changed fills in what it was made with: %s', (method, values, amount, count) => {
    const plan = SavingsPlanModel.fromJson({ ...values, method, start_time: '2024-01-01' })
    const form = saveWayFormOf(plan.method)
    form.fillWayFormFromPlan(plan)
    expect([form.amount, form.count, form.start].map(({ value }) => value)).toEqual([
      amount,
      count,
      '2024-01-01',
    ])
    expect(form.isChanged).toBe(false)
    const other = saveWayFormOf(SaveType.daily)
    other.fillWayFormFromPlan(plan)
    expect(other.amount.value).toBe('10000')
  })
})

describe('a plan is made', () => {
  const open = (answers = {}) => {
    const calls = answerCalls({ 'GET /api/plan/covers': stockCovers, ...answers })
    const creation = new PlanCreateViewModel()
    creation.initViewModel()
    return { creation, changes: () => calls.filter(({ method }) => method !== 'GET') }
  }

  test('it is sent once, with its last day, also when the answer is lost and its button tapped again', async () => {
    const answers = [undefined, { id: 7, tips: '' }]
    const { creation, changes } = open({ 'POST /api/plan': () => answers.shift() })
    await vi.advanceTimersByTimeAsync(0)
    creation.selectPopularPlanName('一起买车')
    creation.confirmSaveWay()
    await Promise.all([creation.submitPlanForm(), creation.submitPlanForm()])
    await creation.submitPlanForm()
    const [first, second, ...more] = changes()
    expect(more).toEqual([])
    expect(first?.body).toMatchObject({
      ...{ name: '一起买车', method: 'daily', end_time: '2025-01-29', cover: stockCovers[0]?.url },
    })
    expect(second?.headers['X-Request-ID']).toBe(first?.headers['X-Request-ID'])
  })

  test('without a name nothing is sent, wherever it was emptied', async () => {
    const { creation, changes } = open()
    creation.setPlanName('看海')
    creation.confirmSaveWay()
    expect(creation.canCreate).toBe(true)
    creation.setPlanName('  ')
    expect(creation.canCreate).toBe(false)
    await creation.submitPlanForm()
    expect(changes()).toEqual([])
  })

  test('a plan that is made anew keeps its own cover until another one is picked', async () => {
    const cover = 'http://pocket.test/files/sea.png'
    const plan = { id: 42, name: '看海', cover, method: 'daily_free', target: 500, confirm_status: 1 }
    const dates = { start_time: '2024-02-01', end_time: '2024-02-10' }
    const { creation, changes } = open({
      'GET /api/plan/42': { plan: { ...plan, ...dates } },
      'PUT /api/plan/42': { id: 42 },
    })
    await creation.editPlan(42)
    await vi.advanceTimersByTimeAsync(0)
    // The way back asks only where something was changed.
    expect(creation.form.isChanged).toBe(false)
    creation.confirmSaveWay()
    await creation.submitPlanForm()
    creation.coverIndex.value = 1
    expect(creation.form.isChanged).toBe(true)
    await creation.submitPlanForm()
    expect(changes().map(({ method, path, body }) => [`${method} ${path}`, body])).toMatchObject([
      ['PUT /api/plan/42', { name: '看海', cover, target: 500, end_time: '2024-02-10' }],
      ['PUT /api/plan/42', { cover: stockCovers[1]?.url }],
    ])
    expect(new Set(changes().map(({ headers }) => headers['X-Request-ID'])).size).toBe(1)
  })

  test('the plan of the partner that is changed above it leaves it as it was', async () => {
    const other = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
    const router = new AppRouter({
      loadPage: (path) => pages[path] ?? other,
      redirect: () => null,
      onLoadFailed: () => {},
    })
    setAppRouter(router)
    const plan = { id: 5, name: '看海', method: 'weekly', target: 500, confirm_status: 1 }
    const calls = answerCalls({
      'GET /api/plan/5': { plan: { ...plan, start_time: '2024-02-01', end_time: '2024-02-28' } },
      'PUT /api/plan/5': { id: 5 },
      'POST /api/plan': { id: 6 },
    })
    const creation = () => (topRoutePage() as PlanStepViewModel).creation
    const settle = () => vi.advanceTimersByTimeAsync(0)
    const finish = async () => {
      creation().confirmPlanName()
      await settle()
      creation().confirmSaveWay()
      await settle()
      await creation().submitPlanForm()
      await settle()
    }
    await router.go('/home')
    void openSavingPlanNamePage()
    await settle()
    creation().setPlanName('一起买车')
    void openSavingPlanNamePage(5)
    await settle()
    await finish()
    router.pop()
    await finish()
    const sent = calls.filter(({ method }) => method !== 'GET')
    expect(sent.map(({ method, path, body }) => [`${method} ${path}`, body])).toMatchObject([
      ['PUT /api/plan/5', { name: '看海', method: 'weekly' }],
      ['POST /api/plan', { name: '一起买车', method: 'daily' }],
    ])
  })
})
