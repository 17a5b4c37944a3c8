import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { host } from '../../../host/bridge'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { WithdrawSuccessEvent } from '../events'
import { AlipayAuthService } from './AlipayAuthService'
import { WithdrawViewModel } from './WithdrawViewModel'

const sheet = 'alipay_withdraw_confirm_dialog'
const question = 'CustomMessageDialog'

let balance = 0
let account = ''
let reply: (() => unknown) | null = null

const answers = {
  'GET /api/reward/homepage': () => ({ cash: balance, coins: 250 }),
  'GET /api/reward/auth': () => ({ alipay_phone_number: account }),
  'GET /api/reward/auth/alipay': { jump_link: 'signed' },
  'POST /api/reward/withdraw': () => reply?.() ?? {},
  'POST /api/reward/auth/alipay': () => {
    account = '138****1234'
    return {}
  },
}

beforeEach(() => {
  vi.useFakeTimers()
  account = '138****1234'
  reply = null
})
afterEach(() => vi.useRealTimers())

async function openPage({ cash, chosen }: { cash: number; chosen: number }) {
  balance = cash
  const calls = answerCalls(answers)
  const page = new WithdrawViewModel()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(10)
  page.selectAmount(chosen)
  const sent = () => calls.filter(({ method, path }) => method === 'POST' && path.endsWith('/withdraw'))
  /** "立即提现", and then "确认提现". */
  const withdraw = async () => {
    const done = page.submitWithdrawal()
    await vi.advanceTimersByTimeAsync(400)
    dismissOverlay(sheet, true)
    await vi.advanceTimersByTimeAsync(400)
    return done
  }
  return { page, sent, withdraw }
}

test.each([
  { cash: 0, chosen: -1, asks: false },
  { cash: 499, chosen: 500, asks: false },
  { cash: 500, chosen: 500, asks: true },
  { cash: 1, chosen: -1, asks: true },
  { cash: 500, chosen: 0, asks: false },
])('of $cash cents $chosen can be withdrawn: $asks', async ({ cash, chosen, asks }) => {
  const { page, sent } = await openPage({ cash, chosen })
  void page.submitWithdrawal()
  await vi.advanceTimersByTimeAsync(10)
  expect(isOverlayShowing(sheet)).toBe(asks)
  dismissOverlay(sheet)
  await vi.advanceTimersByTimeAsync(10)
  expect(sent()).toEqual([])
})

test('however often it is tapped, one withdrawal is on its way', async () => {
  const { page, sent, withdraw } = await openPage({ cash: 900, chosen: 500 })
  const told = vi.fn()
  appEventBus().subscribeEvent(WithdrawSuccessEvent, told, 'test')
  let arrive = () => {}
  reply = () => new Promise((answered) => (arrive = () => answered({})))
  const first = withdraw()
  await vi.advanceTimersByTimeAsync(900)
  await withdraw()
  expect([sent().length, isOverlayShowing(sheet), told.mock.calls.length]).toEqual([1, false, 0])
  balance = 400
  arrive()
  await vi.advanceTimersByTimeAsync(10)
  await first
  expect([page.cash.value, told.mock.calls.length]).toEqual([400, 1])
  dismissOverlay(question)
  reply = null
  await withdraw()
  expect(sent()).toHaveLength(1)
})

test('a withdrawal without an answer keeps its name for the next try, also after another visit, until nothing is left', async () => {
  const { page, sent, withdraw } = await openPage({ cash: 900, chosen: 100 })
  const names = () => sent().map(({ headers }) => headers['X-Request-ID'])
  reply = () => ({ code: -1, data: null, msg: '请求异常' })
  await withdraw()
  page.selectAmount(500)
  await withdraw()
  page.selectAmount(100)
  await withdraw()
  const [one, five, again] = names()
  expect([one === again, one === five]).toEqual([true, false])

  // Another visit: it was booked.
  const next = await openPage({ cash: 800, chosen: 100 })
  reply = null
  await next.withdraw()
  dismissOverlay(question)
  await next.withdraw()
  const [third, newOne] = next.sent().map(({ headers }) => headers['X-Request-ID'])
  expect([third === one, newOne === one]).toEqual([true, false])

  const last = await openPage({ cash: 0, chosen: 500 })
  balance = 500
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await vi.advanceTimersByTimeAsync(10)
  await last.withdraw()
  expect(last.sent()[0]?.headers['X-Request-ID']).not.toBe(five)
})

test('a balance that nobody knows is not shown as 0', async () => {
  answerCalls({})
  const page = new WithdrawViewModel()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(10)
  expect(page.hasFailed.value).toBe(true)
  balance = 500
  answerCalls(answers)
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await vi.advanceTimersByTimeAsync(10)
  expect([page.hasFailed.value, page.cash.value]).toEqual([false, 500])
  // What the server said before the last withdrawal.
  const kept = { code: 200, data: { cash: 900 }, msg: '', isKept: true }
  answerCalls({ ...answers, 'GET /api/reward/homepage': kept })
  await page.loadRewardBalance()
  expect(page.cash.value).toBe(500)
  page.disposeViewModel()
})

test('without an account the payment app is asked first; whoever cancels there withdraws nothing', async () => {
  account = ''
  const answer: { value: unknown } = { value: { success: false, msg: 'cancelled' } }
  host.provide('mx_alipay_auth', { auth: () => answer.value })
  const { page, withdraw, sent } = await openPage({ cash: 900, chosen: 500 })
  const submit = async () => {
    const done = withdraw()
    await vi.advanceTimersByTimeAsync(10)
    dismissOverlay(question, true)
    await vi.advanceTimersByTimeAsync(10)
    const isAsked = isOverlayShowing(sheet)
    dismissOverlay(sheet)
    await done
    return isAsked
  }
  expect(await submit()).toBe(false)
  answer.value = { success: true, resultData: { result: 'a=1&auth_code=xyz' } }
  expect(await submit()).toBe(true)
  expect([page.alipayAccount.value, sent().length]).toEqual(['138****1234', 0])
})

test.each([
  [{ success: false, resultData: { result: 'state=1&auth_code=abc&auth_code=def' } }, 'abc'],
  [{ success: true, resultData: { result: 'auth_code=' } }, null],
  [{ success: true, resultData: { result: 'my_auth_code=abc' } }, null],
  [{ success: true }, null],
  [{ resultData: { result: 7 } }, null],
  [null, null],
])('the answer %j of the payment app brings the code %s', async (answer, code) => {
  const calls = answerCalls(answers)
  host.provide('mx_alipay_auth', { auth: () => answer })
  expect(await new AlipayAuthService().startAlipayAuth()).toBe(code !== null)
  const posted = calls.filter(({ method }) => method === 'POST').map(({ body }) => body)
  expect(posted).toEqual(code === null ? [] : [{ auth_code: code }])
})
