import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type VaultPlanModel, VaultPlayPeriod, VaultPlayWay } from '../../../shared/records/vault'
import { commonStore } from '../../core/stores'
import { host } from '../../host/bridge'
import { urlLauncherChannelName } from '../../host/urlLauncher'
import { answerCalls } from '../../net/testing'
import * as keyboard from '../../ui/sheets/NumberKeyboardDialog'
import * as toast from '../../ui/toast'
import { OpenVaultViewModel } from './OpenVaultViewModel'
import * as calculator from './VaultCalculatorDialog'
import { VaultDetailViewModel } from './VaultDetailViewModel'
import { VaultPlanFormViewModel } from './VaultPlanFormViewModel'
import { VaultStatusPoller } from './VaultStatusPoller'
import { vaultPlanEstimate, vaultPlanSummaryLabel } from './vaultPlans'

beforeEach(() => {
  vi.useFakeTimers()
  toasts.mockClear()
})
afterEach(() => vi.useRealTimers())

const toasts = vi.spyOn(toast, 'showToast')
const told = () => toasts.mock.calls.map(([text]) => text)
const second = () => vi.advanceTimersByTimeAsync(1000)

/** The person leaves the app for another one, or comes back. */
const leave = (isLeaving: boolean) => host.call('fplugin.base/channel', 'lifecycle_detector', isLeaving)

describe('the outcome of what was asked in Alipay', () => {
  const path = '/api/status/vault/create/7'
  const outcomes: string[] = []
  let poller: VaultStatusPoller

  function startPolling(answer: () => unknown) {
    outcomes.length = 0
    const calls = answerCalls({ [`GET ${path}`]: answer })
    poller = new VaultStatusPoller('/api/status/vault/create/%1', 7, {
      onSuccess: () => outcomes.push('succeeded'),
      onFailure: (message) => outcomes.push(message),
    })
    poller.startVaultStatusPolling()
    return calls
  }
  afterEach(() => poller.stopVaultStatusPolling())

  test.each([
    ['done', { status: 3 }, 'succeeded'],
    ['refused', { status: 2, error_msg: '余额不足' }, '余额不足'],
    ['refused without a word', { status: 2 }, 'status error'],
    ['unknown', { code: 400, data: null, msg: '没有找到' }, '没有找到'],
  ])('%s', async (_name, answer, outcome) => {
    const calls = startPolling(() => answer)
    await leave(false)
    await second()
    expect(calls).toHaveLength(0)
    await leave(true)
    await leave(false)
    for (let count = 0; count < 12; count += 1) await second()
    expect([calls.length, outcomes]).toEqual([1, [outcome]])
  })

  test('is asked for nine times, from each return anew', async () => {
    const calls = startPolling(() => ({ status: 1 }))
    await leave(true)
    await leave(false)
    for (let count = 0; count < 5; count += 1) await second()
    await leave(true)
    await second()
    await leave(false)
    for (let count = 0; count < 9; count += 1) await second()
    expect([calls.length, outcomes]).toEqual([14, []])
    await second()
    expect([calls.length, outcomes]).toEqual([14, ['轮询超时，结束']])
  })

  test.each([
    ['until there is one', { status: 3 }, 'succeeded'],
    ['as long as after a return', undefined, '网络错误，请稍后再试'],
  ])('is asked for again without an answer, %s', async (_name, answer, outcome) => {
    const answers = [{ code: -1 }, { code: 500 }, answer]
    startPolling(() => answers.shift() ?? { code: -1 })
    await leave(true)
    await leave(false)
    for (let count = 0; count < 12; count += 1) await second()
    expect(outcomes).toEqual([outcome])
  })

  test('counts once, and not any more when nobody waits', async () => {
    const answers: ((status: object) => void)[] = []
    startPolling(() => new Promise((answer) => answers.push(answer)))
    await leave(true)
    await leave(false)
    for (let count = 0; count < 3; count += 1) await second()
    answers[1]?.({ status: 3 })
    answers[0]?.({ status: 2 })
    await second()
    expect(outcomes).toEqual(['succeeded'])

    startPolling(() => new Promise((answer) => answers.push(answer)))
    await leave(true)
    await leave(false)
    await second()
    poller.stopVaultStatusPolling()
    answers.at(-1)?.({ status: 3 })
    await second()
    expect(outcomes).toEqual([])
  })
})

test('a vault is saved only once it has loaded, and keeps a cover that is none of the usual ones', async () => {
  const own = 'http://pocket.test/files/sea.jpg'
  const answers: unknown[] = [undefined, { name: '旅行', cover: own }]
  const calls = answerCalls({
    'GET /api/plan/covers': [{ url: 'http://pocket.test/fenmo/cover/1.png' }],
    'GET /api/vault/7': () => answers.shift(),
    'PUT /api/vault/7': {},
  })
  const page = new OpenVaultViewModel(7, '')
  page.initViewModel()
  await second()
  const save = () => page.onOpenVaultButton()
  await save()
  expect(calls.filter(({ method }) => method === 'PUT')).toEqual([])
  await save()
  expect(calls.at(-1)).toMatchObject({ method: 'PUT', body: { name: '旅行', cover: own } })
})

test('a vault is half filled in once it has another name than the server knows', async () => {
  answerCalls({ 'GET /api/plan/covers': [], 'GET /api/vault/7': { name: '旅行', cover: '' } })
  const page = new OpenVaultViewModel(7, '')
  page.initViewModel()
  await second()
  expect(page.isHalfFilled).toBe(false)
  page.vaultName.value = '海边'
  expect(page.isHalfFilled).toBe(true)
})

test('a phone without Alipay says so, and no vault is waited for', async () => {
  host.provide(urlLauncherChannelName, { canLaunch: () => false })
  answerCalls({
    'POST /api/vault/plan': { id: 9, jump_link: 'alipay://pocket?number=9' },
  })
  await new VaultPlanFormViewModel(7, null).createVaultPlan()
  expect(told()).toEqual(['创建失败，请重试'])
})

describe('what Alipay has confirmed after nobody waited any more', () => {
  async function aPlanGivenUp() {
    host.provide(urlLauncherChannelName, { canLaunch: () => true, launch: () => true })
    const status = vi.fn((): unknown => ({ status: 1 }))
    const calls = answerCalls({
      'POST /api/vault/plan': { id: 9, jump_link: 'alipay://pocket?number=9' },
      'GET /api/status/plan/create/9': status,
    })
    const form = new VaultPlanFormViewModel(7, null)
    await form.createVaultPlan()
    await leave(true)
    await leave(false)
    for (let count = 0; count < 10; count += 1) await second()
    expect(told()).toEqual(['轮询超时，结束'])
    const asked = () => calls.filter(({ method }) => method === 'POST').length
    return { form, status, asked }
  }

  test.each(['before', 'after'])(
    'shows at the next return, also where it is known just %s that',
    async (when) => {
      const { form, status } = await aPlanGivenUp()
      await leave(true)
      if (when === 'before') status.mockReturnValue({ status: 3 })
      await leave(false)
      if (when === 'after') await second()
      status.mockReturnValue({ status: 3 })
      await second()
      expect(told().at(-1)).toBe('创建成功')
      form.disposeViewModel()
    },
  )

  test('is not asked for once more; what is still open is', async () => {
    const { form, status, asked } = await aPlanGivenUp()
    status.mockReturnValue({ code: -1 })
    await form.createVaultPlan()
    expect(asked()).toBe(1)
    status.mockReturnValue({ status: 1 })
    await form.createVaultPlan()
    expect(asked()).toBe(2)
    status.mockReturnValue({ status: 3 })
    await form.createVaultPlan()
    expect([asked(), told().at(-1)]).toEqual([2, '创建成功'])
    form.disposeViewModel()
  })
})

test('a saving is of more than nothing and of 20,000 yuan at most, however it is typed', async () => {
  const form = new VaultPlanFormViewModel(7, null)
  const keypad = vi.spyOn(keyboard, 'showNumberKeyboardDialog')
  keypad.mockImplementationOnce(async ({ onChange }) => {
    for (const text of ['19999', '19999+', '19999+2', '20001']) onChange(text)
  })
  await form.editVaultPlanAmount()
  expect([form.amountText.value, new Set(told())]).toEqual(['19999', new Set(['单日攒入金额最多2万元'])])
  form.amountText.value = '0'
  await form.createVaultPlan()
  expect(told().at(-1)).toBe('攒入金额不能小于 0 哦~')
})

const { daily, week, month } = VaultPlayWay
const { threeDays, always, quarter, year } = VaultPlayPeriod

test.each([
  [daily, 7, '攒一周'],
  [daily, 3, '攒3次'],
  [daily, 365, '攒一年'],
  [daily, 100, '一直攒'],
  [week, 7, '攒7次'],
  [month, 3, '攒三个月'],
])('%s with %i savings reads %s, in yuan also in a book of another currency', (way, plan_times, text) => {
  commonStore().saveCurrencyInfo({ national_flag: '', currency_code: '', currency_symbol: '$' })
  const plan = { amount: 2000, calendar_type: way.value, plan_times } as VaultPlanModel
  expect(vaultPlanSummaryLabel(plan)).toBe(`${way.label}¥20.00｜${text}`)
})

test.each([
  ['1.00', threeDays, daily, '7.00'],
  ['12.34', year, week, '641.68'],
  ['5', always, month, '60.00'],
  ['5', quarter, daily, '450.00'],
  ['-', year, daily, '0.00'],
])('%s yuan, %s, %s bring %s', (yuan, period, way, sum) => {
  expect(vaultPlanEstimate(yuan, period, way)).toBe(sum)
})

test('an amount that the server never heard of is offered again', async () => {
  const answers = [
    { code: -1, data: null, msg: '' },
    { code: 400, data: null, msg: '' },
  ]
  answerCalls({ 'POST /api/vault/store': () => answers.shift() })
  const ask = vi.spyOn(calculator, 'showVaultCalculatorDialog').mockResolvedValue(12.5)
  await new VaultDetailViewModel({
    id: 7,
    name: '',
    cover: '',
    balance: 0,
    user_id: 1,
  }).openVaultDepositDialog()
  expect(ask.mock.calls.map(([, entered]) => entered)).toEqual(['', '12.50'])
})
