import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { type Person, startTestServer, type TestServer } from '../../testing'
import { bookRewards } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
afterEach(() => vi.useRealTimers())

type Reward = Parameters<typeof bookRewards>[1][number]

const book = ({ id }: Person, ...rewards: Omit<Reward, 'user_id'>[]) =>
  server.services.db.transaction().execute((change) =>
    bookRewards(
      change,
      rewards.map((reward) => ({ ...reward, user_id: id })),
    ),
  )

const cashOf = async (person: Person) =>
  (await person.send<{ cash: number }>('GET', '/api/reward/homepage')).data.cash
const recordsOf = async (person: Person) => {
  type Records = Record<'cash_records' | 'coin_records', { title: string; amount: number; date: string }[]>
  return (await person.send<Records>('GET', '/api/reward/earning/history')).data
}

/** Goes to the payment app with a request of the server and comes back with a code. */
async function authorise(person: Person, subject = '13800001234'): Promise<string> {
  const { data } = await person.send<{ jump_link: string }>('GET', '/api/reward/auth/alipay')
  const body = { company: 'alipay', subject, request: data.jump_link }
  return (await server.call('POST', '/stand-in/vouch', { body })).data as string
}
const bind = async (person: Person, auth_code: string | Promise<string>) =>
  (await person.send('POST', '/api/reward/auth/alipay', { auth_code: await auth_code })).code
const accountOf = async (person: Person) =>
  (await person.send<{ alipay_phone_number: string }>('GET', '/api/reward/auth')).data.alipay_phone_number

const withdraw = (person: Person, amount: unknown, headers = {}) =>
  person.send('POST', '/api/reward/withdraw', { amount }, headers)

test('what was earned and spent in 30 days shows, the newest first; older records still count', async () => {
  const { anna, ben } = await server.aPair()
  const daysAgo = (days: number) => `${addDays(formatDate(new Date()), -days)} 12:00:00`
  await book(
    anna,
    { kind: 'cash', amount: 1205, title: '瓜分奖池', at: daysAgo(31) },
    { kind: 'coins', amount: 250, title: '看视频', at: daysAgo(29) },
    { kind: 'coins', amount: -150, title: '兑换', at: daysAgo(3) },
    { kind: 'points', amount: 5, title: '签到', at: daysAgo(2) },
    { kind: 'points', amount: 0, title: '没有奖励' },
  )
  expect(await recordsOf(anna)).toMatchObject({
    cash_records: [],
    coin_records: [{ amount: -150 }, { amount: 250, title: '看视频', date: daysAgo(29) }],
  })
  const { data: points } = await anna.send('GET', '/api/point/records')
  expect(points).toEqual([{ datetime: daysAgo(2), point: 5, reason: '签到' }])
  const balances = { cash: 1205, coins: 100 }
  expect((await anna.send('GET', '/api/reward/homepage')).data).toMatchObject(balances)
  expect((await ben.send('GET', '/api/reward/homepage')).data).toMatchObject({ cash: 0, coins: 0 })
  await expect(book(anna, { kind: 'coins', amount: -101, title: '兑换' })).rejects.toThrow('金币不足')
  expect((await anna.send('GET', '/api/reward/homepage')).data).toMatchObject(balances)
})

test('a withdrawal takes what a tile offers, once for each name, and never more than there is', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await book(anna, { kind: 'cash', amount: 1250, title: '瓜分奖池' })
  expect((await withdraw(anna, 500)).msg).toBe('请先绑定支付宝账号')
  expect(await bind(anna, authorise(anna))).toBe(200)
  for (const amount of [1.5, 0, 300, 2000, '500', undefined]) {
    expect((await withdraw(anna, amount)).code).toBe(400)
    expect(await cashOf(anna)).toBe(1250)
  }

  const named = { 'X-Request-ID': 'lost-answer' }
  const [first, again] = await Promise.all([withdraw(anna, 500, named), withdraw(anna, 500, named)])
  expect([first.code, again.code]).toEqual([200, 200])
  expect((await withdraw(anna, 100, named)).code).toBe(400)
  expect(await cashOf(anna)).toBe(750)
  expect((await withdraw(anna, -1)).code).toBe(200)
  expect((await withdraw(anna, -1)).msg).toBe('可提现余额不足')
  expect((await recordsOf(anna)).cash_records.map(({ amount }) => amount)).toEqual([-750, -500, 1250])

  type Options = { cases: { nickname: string; content: string }[] }
  const optionsOf = async (person: Person) =>
    (await person.send<Options>('GET', '/api/reward/withdraw/choices')).data
  const nickname = expect.stringMatching(/^啾\*{4}\d$/)
  expect((await optionsOf(ben)).cases).toMatchObject([
    { nickname, content: '成功提现7.50元' },
    { nickname, content: '成功提现5.00元' },
  ])
  expect((await optionsOf(anna)).cases).toEqual([])
})

test('an account is bound by a code for that user, which counts once; twice a month at most', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const code = await authorise(anna)
  expect(await bind(ben, code)).toBe(400)
  expect(await bind(anna, code)).toBe(200)
  expect(await bind(anna, code)).toBe(400)
  expect([await accountOf(anna), await accountOf(ben)]).toEqual(['138****1234', ''])
  expect(await bind(ben, authorise(ben, '13700009999'))).toBe(200)
  // The answer got lost, and the app asked again.
  expect(await bind(anna, authorise(anna))).toBe(200)

  await anna.send('DELETE', '/api/reward/auth/alipay')
  expect(await accountOf(anna)).toBe('')
  expect(await bind(anna, authorise(anna, '13900005678'))).toBe(200)
  await anna.send('DELETE', '/api/reward/auth/alipay')
  expect(await bind(anna, authorise(anna))).toBe(400)
  expect([await accountOf(anna), await accountOf(ben)]).toEqual(['', '137****9999'])

  const { data } = await ben.send<{ jump_link: string }>('GET', '/api/reward/auth/alipay')
  const bring = async (request: string) =>
    (await server.call('POST', '/stand-in/vouch', { body: { company: 'alipay', subject: '1', request } }))
      .code
  expect(await bring(data.jump_link.replace(`user_id=${ben.id}`, `user_id=${anna.id}`))).toBe(400)
  expect(await bring(data.jump_link)).toBe(200)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 601_000 })
  expect(await bring(data.jump_link)).toBe(400)
})

test('an account of the payment app gets the cash of one person in a month, also when that one has closed hers', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 10, 12) })
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  for (const person of [anna, ben]) {
    await book(person, { kind: 'cash', amount: 500, title: '瓜分奖池' })
    await bind(person, authorise(person, '13600001234'))
  }
  expect((await withdraw(anna, -1)).code).toBe(200)
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  expect((await withdraw(ben, -1)).code).toBe(400)
  vi.setSystemTime(new Date(2026, 5, 1, 12))
  expect((await withdraw(ben, -1)).code).toBe(200)
})

test('a closed account leaves no rewards, no points and no binding', async () => {
  const anna = await server.aPerson()
  await book(
    anna,
    { kind: 'cash', amount: 500, title: '瓜分奖池' },
    { kind: 'points', amount: 5, title: '签到' },
  )
  await bind(anna, authorise(anna))
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  for (const table of ['reward', 'payment_binding'] as const) {
    const rows = server.services.db.selectFrom(table).selectAll().where('user_id', '=', anna.id)
    expect(await rows.execute()).toEqual([])
  }
})

test('a reward task pays each of its videos once, so many a day and none too soon', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 10, 12) })
  const watch = async (id: unknown = 1) => (await anna.send('PUT', `/api/reward/task/${id}`)).code
  const receive = async (headers = {}) => {
    const { code, data } = await anna.send('GET', '/api/reward/task/receive/1', undefined, headers)
    return [code, data]
  }
  const pay = (is_finished: boolean) => [200, { amount: 500, earning_type: 'coin', tag: '', is_finished }]
  const later = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)
  type Home = { coins: number; tasks: { current: number; target: number }[] }
  const home = async () => (await anna.send<Home>('GET', '/api/reward/homepage')).data

  expect([await watch(9), await watch('x'), await receive()]).toEqual([400, 400, [400, null]])
  expect([await watch(), await watch()]).toEqual([200, 400])
  expect((await ben.send('GET', '/api/reward/task/receive/1')).code).toBe(400)
  const named = { 'X-Request-ID': 'lost-answer' }
  expect([await receive(named), await receive(named), await receive()]).toEqual([
    pay(false),
    pay(false),
    [400, null],
  ])
  expect(await home()).toMatchObject({ coins: 500, tasks: [{ current: 1, target: 2 }, { current: 0 }] })
  later(3)
  expect([await watch(), await receive()]).toEqual([200, pay(true)])
  later(3)
  expect(await watch()).toBe(400)
  later(24 * 3600)
  expect(await watch()).toBe(200)
  expect((await home()).coins).toBe(1000)
})
