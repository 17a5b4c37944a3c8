import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate, parseDate } from '../../../shared/dates'
import type { VaultDetailModel, VaultListModel, VaultRecordListModel } from '../../../shared/records/vault'
import { type Person, startTestServer, type TestServer } from '../../testing'
import { saveByPlans } from './savings'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())
const aPlan = { name: '奶茶钱', amount: 100, calendar_type: 'DAILY', plan_type: 1, plan_times: 7 }
const aVault = { name: '旅行', cover: 'http://localhost/fenmo/cover/2.png', vault_type: 1, fund_plan: aPlan }

interface Asked {
  id: number
  jump_link: string
}

const decide = (link: string, isConfirmed = true) => {
  const number = new URL(link).searchParams.get('number')
  return server.call('POST', '/stand-in/alipay/decide', { body: { number, isConfirmed } })
}

async function openVault(owner: Person, changes = {}): Promise<number> {
  const { data } = await owner.send<Asked>('POST', '/api/vault', { ...aVault, ...changes })
  expect((await decide(data.jump_link)).code).toBe(200)
  return data.id
}

const detailOf = async (person: Person, id: number) =>
  (await person.send<VaultDetailModel>('GET', `/api/vault/${id}`)).data
const statusOf = async (person: Person, path: string) =>
  (await person.send('GET', `/api/status/${path}`)).data
const listOf = async (person: Person) => (await person.send<VaultListModel>('GET', '/api/vaults')).data
const runPlans = (day: string) => server.due(saveByPlans, day)

test('a vault is opened once it is confirmed in Alipay, also late, and only once', async () => {
  const { anna, ben } = await server.aPair()
  const { data: cancelled } = await anna.send<Asked>('POST', '/api/vault', aVault)
  await decide(cancelled.jump_link, false)
  await decide(cancelled.jump_link)
  const status = { status: 2, error_msg: '已在支付宝中取消' }
  expect(await statusOf(anna, `vault/create/${cancelled.id}`)).toEqual(status)

  const { data: asked } = await anna.send<Asked>('POST', '/api/vault', aVault)
  expect(await statusOf(anna, `vault/create/${asked.id}`)).toEqual({ status: 1, error_msg: '' })
  expect((await listOf(ben)).list).toEqual([])
  for (const _ of [1, 2]) await decide(asked.jump_link)
  expect(await statusOf(anna, `vault/create/${asked.id}`)).toMatchObject({ status: 3 })
  const cover = `${server.address}/fenmo/cover/2.png`
  const vault = { id: asked.id, name: '旅行', cover, balance: 100, user_id: anna.id }
  for (const person of [anna, ben]) expect((await listOf(person)).list).toEqual([vault])
  expect(await listOf(anna)).toMatchObject({ latest_id: asked.id, latest_finished_plan: null })
  expect((await detailOf(ben, asked.id)).plan_list).toMatchObject([{ current: 100, plan_status: 1 }])
  expect((await decide(`${asked.jump_link}0`)).code).toBe(400)
})

test('money goes in and out once it is confirmed, and never more than there is', async () => {
  const { anna, ben } = await server.aPair()
  const vault_id = await openVault(anna)
  const move = async (kind: string, amount: number) =>
    (await anna.send<Asked>('POST', `/api/vault/${kind}`, { vault_id, amount })).data.jump_link
  const [stored, taken, takenToo] = [
    await move('store', 1134),
    await move('withdraw', 100),
    await move('withdraw', 100),
  ]
  expect((await detailOf(anna, vault_id)).balance).toBe(100)
  await decide(taken)
  // Both were allowed when they were asked for.
  expect(await decide(takenToo)).toMatchObject({ code: 400, msg: '小金库里没有这么多钱哦~' })
  await Promise.all([decide(stored), decide(stored)])
  await decide(takenToo)
  expect((await detailOf(ben, vault_id)).balance).toBe(1034)

  const records = `/api/vault/${vault_id}/records`
  const { data } = await anna.send<VaultRecordListModel>('GET', records)
  expect(data.list?.map(({ amount }) => amount)).toEqual([-100, 1134, -100, 100])
  expect((await ben.send('GET', records)).data).toEqual({ list: [] })
})

test('a saving that is repeated after a lost answer is made once', async () => {
  const anna = await server.aPerson()
  const vault_id = await openVault(anna)
  const save = () =>
    anna.send<Asked>('POST', '/api/vault/store', { vault_id, amount: 500 }, { 'X-Request-ID': 'saving-1' })
  const [first, again] = await Promise.all([save(), save()])
  expect(again).toEqual(first)
  await decide(first.data.jump_link)
  await decide((await save()).data.jump_link)
  expect((await detailOf(anna, vault_id)).balance).toBe(600)
})

test('only the owner changes a vault, and only the partner looks at it', async () => {
  const { anna, ben } = await server.aPair()
  const stranger = await server.aPerson()
  const id = await openVault(anna)
  const before = await detailOf(anna, id)
  const planId = before.plan_list[0]?.id
  const calls: [string, string, object?][] = [
    ['PUT', `/api/vault/${id}`, { name: '我的', cover: '' }],
    ['DELETE', `/api/vault/${id}`],
    ['POST', '/api/vault/store', { vault_id: id, amount: 1 }],
    ['POST', '/api/vault/withdraw', { vault_id: id, amount: 1 }],
    ['POST', '/api/vault/plan', { ...aPlan, vault_id: id }],
    ['DELETE', `/api/vault/plan/${planId}`],
    ['GET', `/api/vault/detail/${id}`],
    ['GET', `/api/status/vault/create/${id}`],
  ]
  for (const person of [ben, stranger])
    for (const [method, path, body] of calls) {
      const { code, msg } = await person.send(method, path, body)
      expect([method, path, code, msg !== '']).toEqual([method, path, 400, true])
    }
  expect((await stranger.send('GET', `/api/vault/${id}`)).code).toBe(400)
  expect((await stranger.send('GET', `/api/vault/${id}/records`)).code).toBe(400)
  expect(await detailOf(anna, id)).toEqual(before)
})

test.each([
  ['POST', '/api/vault', { ...aVault, name: ' ' }, '请填写名称'],
  ['POST', '/api/vault', { ...aVault, cover: 'https://elsewhere.test/files/b.png' }, '封面地址不正确'],
  ['POST', '/api/vault', { ...aVault, fund_plan: { ...aPlan, amount: -1 } }, '金额要大于0'],
  ['POST', '/api/vault/store', { amount: 0 }, '金额要大于0'],
  ['POST', '/api/vault/store', { amount: 2_000_001 }, '单次金额最多2万元'],
  ['POST', '/api/vault/withdraw', { amount: 101 }, '小金库里没有这么多钱哦~'],
  ['POST', '/api/vault/plan', { ...aPlan, plan_times: 0 }, '请求内容不正确'],
  ['POST', '/api/vault/plan', { ...aPlan, calendar_type: 'HOURLY' }, '请求内容不正确'],
])('%s %s refuses %o', async (method, path, body, msg) => {
  const anna = await server.aPerson()
  const vault_id = await openVault(anna)
  expect(await anna.send(method, path, { vault_id, ...body })).toMatchObject({ code: 400, msg })
  expect((await detailOf(anna, vault_id)).balance).toBe(100)
})

test('a plan saves once a day until it has made all its savings, and its end shows until it is answered', async () => {
  const { anna, ben } = await server.aPair()
  const id = await openVault(anna)
  for (const _ of [1, 2]) await runPlans(addDays(today, 10))
  const { plan_list, balance } = await detailOf(anna, id)
  expect([balance, plan_list]).toMatchObject([700, [{ current: 700, plan_times: 7, plan_status: 2 }]])
  expect(await listOf(anna)).toMatchObject({
    latest_finished_plan: { vault_id: id, plan: { name: '奶茶钱' } },
  })
  expect((await listOf(ben)).latest_finished_plan).toBeNull()
  await anna.send('DELETE', '/api/vault/plan/latest')
  expect((await listOf(anna)).latest_finished_plan).toBeNull()
})

test('a saving that fails is told until one works, and is made up for at the end', async () => {
  const anna = await server.aPerson()
  const id = await openVault(anna, { fund_plan: { ...aPlan, plan_times: 3 } })
  const { db } = server.services
  await db.insertInto('empty_wallet').values({ user_id: anna.id }).execute()
  const { data } = await anna.send<Asked>('POST', '/api/vault/store', { vault_id: id, amount: 5 })
  expect((await decide(data.jump_link)).msg).toBe('支付宝余额不足')
  await runPlans(addDays(today, 1))
  const day = formatDate(parseDate(addDays(today, 1)) ?? new Date(), 'M月d日')
  const problem = async () => (await detailOf(anna, id)).error_msg
  expect(await problem()).toBe(`支付宝余额不足，「奶茶钱」${day}没有自动攒入`)
  await runPlans(addDays(today, 3))
  expect(await problem()).toBe(`支付宝余额不足，「奶茶钱」从${day}起有3次没有自动攒入`)
  await db.deleteFrom('empty_wallet').execute()
  await runPlans(addDays(today, 4))
  expect(await detailOf(anna, id)).toMatchObject({ balance: 200, error_msg: null })
  await runPlans(addDays(today, 9))
  expect(await detailOf(anna, id)).toMatchObject({ balance: 300, plan_list: [{ plan_status: 2 }] })
})

test('with a plan its failed savings are forgotten, while those of another one are told', async () => {
  const anna = await server.aPerson()
  const id = await openVault(anna)
  const { data } = await anna.send<Asked>('POST', '/api/vault/plan', {
    ...aPlan,
    name: '旅行',
    vault_id: id,
  })
  await decide(data.jump_link)
  await server.services.db.insertInto('empty_wallet').values({ user_id: anna.id }).execute()
  await runPlans(addDays(today, 1))
  expect((await detailOf(anna, id)).error_msg).toMatch(/「旅行」「奶茶钱」从.*起有2次/)
  await anna.send('DELETE', `/api/vault/plan/${id}`)
  expect((await detailOf(anna, id)).error_msg).toMatch(/，「旅行」\d+月\d+日没有/)
  await anna.send('DELETE', `/api/vault/plan/${data.id}`)
  expect((await detailOf(anna, id)).error_msg).toBeNull()
})

test('a monthly plan keeps to its day, or to the last one of a shorter month', async () => {
  const anna = await server.aPerson()
  const id = await openVault(anna, { fund_plan: { ...aPlan, calendar_type: 'MONTHLY', plan_times: -1 } })
  const { db } = server.services
  await db
    .updateTable('vault_plan')
    .set({ start_day: '2027-01-31', next_day: '2027-02-28' })
    .where('id', '=', id)
    .execute()
  await runPlans('2027-05-01')
  const records = await db.selectFrom('vault_record').select('at').where('plan_id', '=', id).execute()
  expect(records.slice(1).map(({ at }) => at)).toEqual(['2027-02-28', '2027-03-31', '2027-04-30'])
})

test('closing takes the vault from both, and the other open questions with it', async () => {
  const { anna, ben } = await server.aPair()
  const id = await openVault(anna)
  const { data: stored } = await anna.send<Asked>('POST', '/api/vault/store', { vault_id: id, amount: 500 })
  const tries = [1, 2].map(() => anna.send<Asked>('DELETE', `/api/vault/${id}`))
  const [first, second] = await Promise.all(tries)
  await decide(first?.data.jump_link ?? '', false)
  expect(await statusOf(anna, `vault/delete/${id}`)).toMatchObject({ status: 1 })
  await decide(second?.data.jump_link ?? '')
  expect(await statusOf(anna, `vault/delete/${id}`)).toMatchObject({ status: 3 })
  expect((await decide(stored.jump_link)).code).toBe(400)
  expect((await listOf(ben)).list).toEqual([])
  expect(await anna.send('GET', `/api/vault/${id}`)).toEqual({ code: 404, data: null, msg: '' })
})

test('the link to all movements shows them once', async () => {
  const anna = await server.aPerson()
  const id = await openVault(anna)
  const { data } = await anna.send<Asked>('GET', `/api/vault/detail/${id}`)
  const body = { number: new URL(data.jump_link).searchParams.get('number') }
  const look = () => server.call('POST', '/stand-in/alipay/look', { body })
  expect((await look()).data).toMatchObject({ question: expect.stringContaining('+¥1.00') })
  expect(await look()).toMatchObject({ code: 400, data: null })
})

test('a saving is told to both phones, as far as they want to hear of it', async () => {
  const { anna, ben } = await server.aPair()
  const { db } = server.services
  const settings = { enable: true, self_vault_store: true, ta_vault_store: true, vault_auto_store: false }
  for (const person of [anna, ben]) await person.send('PUT', '/api/settings/notify', settings)
  const id = await openVault(anna)
  const { data } = await anna.send<Asked>('POST', '/api/vault/store', { vault_id: id, amount: 1234 })
  await decide(data.jump_link)
  const people = [anna.id, ben.id]
  const pushes = await db
    .selectFrom('push')
    .selectAll()
    .where('user_id', 'in', people)
    .orderBy('id')
    .execute()
  const told = pushes.map(({ user_id, content }) => [user_id, JSON.parse(content)])
  const place = { route: '/vault/detail', extra: { id } }
  expect(told).toMatchObject([
    [ben.id, { text: expect.stringContaining('¥1.00'), ...place }],
    [anna.id, { text: expect.stringContaining('¥12.34'), ...place }],
    [ben.id, { text: expect.stringContaining('¥12.34'), ...place }],
  ])
})
