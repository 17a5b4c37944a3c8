import { setImmediate } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

interface Bill {
  id: number
  amount: number
  remark: string
  amount_type: string
  asset_id?: number
  comments?: { text: string }[]
}

interface Config {
  types_v3: { expense: { active: { id: number; icon: string; name: string }[] } }
}

const billsOf = async (person: Person) => {
  const path = '/api/flows?year=2026&month=12'
  const { data } = await person.send<{ list: { list: Bill[] }[] }>('GET', path)
  return data.list.flatMap(({ list }) => list)
}
const enter = async (person: Person, remark: string, changes = {}) =>
  (await person.send<Bill>('POST', '/api/flows', aBill({ remark, amount_user: person.id, ...changes }))).data
    .id

async function match(person: Person, other: Person): Promise<number> {
  const { data } = await other.send('GET', '/api/match/code')
  expect((await person.send('POST', '/api/match', data)).code).toBe(200)
  return (await person.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match.id
}
const part = (person: Person) => person.send('DELETE', '/api/match')
const bring = async (person: Person, match_id: number, amount_user: number | null = null) =>
  (await person.send<{ count: number }>('POST', '/api/flows/history', { match_id, amount_user })).data.count

test('nobody takes along what a partner had brought from a time before the two knew each other', async () => {
  const [anna, ben, carl, dora] = [
    await server.aPerson(),
    await server.aPerson(),
    await server.aPerson(),
    await server.aPerson(),
  ]
  const first = await match(anna, ben)
  await enter(ben, '小本的密账')
  await part(anna)
  const second = await match(anna, carl)
  await enter(carl, '卡尔的账')
  expect(await bring(anna, first)).toBe(1)
  await part(anna)
  await match(carl, dora)
  const { data } = await carl.send('GET', '/api/flows/history')
  expect(data).toMatchObject({ histories: [{ match_id: second, self_count: 1, total_count: 1 }] })
  expect(await bring(carl, second)).toBe(1)
  expect((await billsOf(dora)).map(({ remark }) => remark)).toEqual(['卡尔的账'])
})

test('a bill comes as it was in the chosen book, with what the same two said, and moves its account once', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/asset', { name: '工资卡', type_name: '工商银行', icon: '', balance: 100_000 })
  const assets = async () =>
    (await anna.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')).data.list
  const asset_id = (await assets())[0]?.id
  const first = await match(anna, ben)
  const rent = await enter(anna, '房租', { asset_id, amount: 1000 })
  await ben.send('POST', '/api/flows/comment', { id: rent, text: '这么贵' })
  await part(anna)

  const second = await match(anna, carl)
  await bring(anna, first)
  const [copy] = await billsOf(anna)
  expect(copy).toMatchObject({ asset_id, amount: 1000 })
  expect(copy).not.toHaveProperty('comments')
  const words = aBill({ amount: 1200, remark: '别告诉小本' })
  await anna.send('PUT', `/api/flows/${copy?.id}`, { ...words, changed: ['amount', 'remark'] })
  expect((await assets())[0]?.balance).toBe(98_800)
  await part(anna)

  await match(ben, anna)
  const categories = (await anna.send<Config>('GET', '/api/configs/v2')).data.types_v3.expense.active
  const face = { name: '吃喝', icon: categories[0]?.icon }
  expect((await anna.send('PUT', `/api/config/type/${categories[0]?.id}`, face)).code).toBe(200)
  expect([await bring(anna, first), await bring(anna, second)]).toEqual([1, 0])
  expect(await billsOf(ben)).toMatchObject([
    { asset_id, amount: 1000, remark: '房租', amount_type: '吃喝', comments: [{ text: '这么贵' }] },
  ])
  expect((await assets())[0]?.balance).toBe(99_000)
})

test.each([
  ['the partner', 99_000],
  ['the owner', 100_000],
])('an account goes on without a copy that %s deletes', async (who, balance) => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/asset', { name: '工资卡', type_name: '工商银行', icon: '', balance: 100_000 })
  const assets = async () =>
    (await anna.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')).data.list
  const first = await match(anna, ben)
  await enter(anna, '房租', { asset_id: (await assets())[0]?.id, amount: 1000 })
  await part(anna)
  await match(anna, carl)
  await bring(anna, first)
  const [copy] = await billsOf(anna)
  await (who === 'the owner' ? anna : carl).send('DELETE', `/api/flows/${copy?.id}`)
  expect((await assets())[0]?.balance).toBe(balance)
})

test.each([false, true])(
  'a bill that was brought home moves its account there after another match, too',
  async (isDeleted) => {
    const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
    await anna.send('POST', '/api/asset', {
      name: '工资卡',
      type_name: '工商银行',
      icon: '',
      balance: 100_000,
    })
    const accounts = async () =>
      (await anna.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')).data.list
    const first = await match(anna, ben)
    await enter(anna, '房租', { asset_id: (await accounts())[0]?.id, amount: 1000 })
    await part(anna)
    await anna.send('POST', '/api/match/virtual')
    await bring(anna, first)
    const [atHome] = await billsOf(anna)
    const { id: home } = (await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match
    await match(carl, anna)
    expect(await bring(anna, home)).toBe(1)
    if (isDeleted) await carl.send('DELETE', `/api/flows/${(await billsOf(carl))[0]?.id}`)
    await part(carl)
    expect((await accounts())[0]?.balance).toBe(99_000)
    await anna.send('DELETE', `/api/flows/${atHome?.id}`)
    expect((await accounts())[0]?.balance).toBe(100_000)
  },
)

test('a balance that was typed after a payment of the same day holds when that is brought along', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const card = { name: '卡', type_name: '工商银行', icon: '', balance: 100_000 }
  await anna.send('POST', '/api/asset', card)
  const account = async () =>
    (await anna.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')).data.list[0]
  const first = await match(anna, ben)
  const date = formatDate(new Date())
  const asset_id = (await account())?.id
  await enter(anna, '晚饭', { asset_id, date, flow_time: `${date} 23:59` })
  await anna.send('PUT', `/api/asset/${asset_id}`, { ...card, balance: 50_000 })
  await part(anna)
  await match(anna, carl)
  expect(await bring(anna, first)).toBe(1)
  expect((await account())?.balance).toBe(50_000)
})

test('whatever becomes of a copy with somebody else, the account of the former partner keeps its payment', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const accountOf = async (person: Person) => {
    const { list } = (await person.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets'))
      .data
    return list[0]
  }
  for (const person of [anna, ben])
    await person.send('POST', '/api/asset', { name: '卡', type_name: '工商银行', icon: '', balance: 100_000 })
  const first = await match(anna, ben)
  await enter(anna, '房租', { asset_id: (await accountOf(anna))?.id, amount: 1000 })
  await part(anna)
  await match(ben, carl)
  await bring(ben, first)
  const [copy] = await billsOf(ben)
  const moved = { ...aBill(), asset_id: (await accountOf(ben))?.id, changed: ['asset_id'] }
  expect((await ben.send('PUT', `/api/flows/${copy?.id}`, moved)).code).toBe(200)
  expect((await carl.send('DELETE', `/api/flows/${copy?.id}`)).code).toBe(200)
  expect((await accountOf(anna))?.balance).toBe(99_000)
})

test('a former partner who comes back for a moment changes neither balances nor what the other one has written', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const card = { name: '卡', type_name: '工商银行', icon: '', balance: 100_000 }
  await anna.send('POST', '/api/asset', card)
  const accounts = async () =>
    (await anna.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')).data.list
  const asset_id = (await accounts())[0]?.id
  const first = await match(anna, ben)
  await enter(anna, '房租', { asset_id, amount: 1000 })
  await part(anna)
  await anna.send('POST', '/api/match/virtual')
  await bring(anna, first)
  const atHome = await billsOf(anna)
  expect(atHome).toMatchObject([{ asset_id, amount: 1000 }])

  await match(ben, anna)
  expect(await bring(ben, first)).toBe(1)
  const [copy] = await billsOf(ben)
  const more = { ...aBill({ amount: 9_999_999 }), changed: ['amount'] }
  expect((await ben.send('PUT', `/api/flows/${copy?.id}`, more)).msg).toContain('匹配一周后')
  const [one, other] = (await ben.send<Config>('GET', '/api/configs/v2')).data.types_v3.expense.active
  const moving = { from_type_id: one?.id, transfer_type: 3, to_type_id: other?.id }
  expect((await ben.send('POST', '/api/config/type/delete', moving)).msg).toContain('匹配一周后')
  await part(ben)
  expect((await accounts())[0]?.balance).toBe(99_000)
  expect(await billsOf(anna)).toEqual(atHome)
})

test('a match in the middle of many bills brings none of them before the new partner', async () => {
  const { anna } = await server.aPair()
  const ben = await server.aPerson()
  const list = Array.from({ length: 9000 }, (_, index) => aBill({ date: addDays('2026-01-01', index % 300) }))
  expect((await anna.send('POST', '/api/flows/import/batch', { list })).code).toBe(200)
  const { id } = (await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match
  await part(anna)
  await anna.send('POST', '/api/match/virtual')
  const { code } = (await anna.send('GET', '/api/match/code')).data
  const bringing = anna.send('POST', '/api/flows/history', { match_id: id, amount_user: null })
  const copied = server.services.db.selectFrom('bill').select('id').where('copy_of', 'is not', null)
  while (!(await copied.where('author_id', '=', anna.id).limit(1).executeTakeFirst())) await setImmediate()
  expect((await ben.send('POST', '/api/match', { code })).code).toBe(200)
  expect((await bringing).msg).toBe('匹配关系有变化，没有全部导入')
  expect((await ben.send('GET', '/api/flows/count')).data.count).toBe(0)
})

test('nobody takes along what a partner had entered alone', async () => {
  const [dora, emil, fritz] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await enter(dora, '看心理医生')
  const first = await match(dora, emil)
  await part(dora)
  await match(emil, fritz)
  expect(await bring(emil, first)).toBe(0)
})

test('where the same two are together again, all comes that stood in their book', async () => {
  const [anna, ben, zoe] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const before = await match(ben, zoe)
  await enter(ben, '旧账')
  await part(ben)
  await enter(ben, '独自记的账')
  const first = await match(anna, ben)
  expect(await bring(ben, before)).toBe(1)
  await part(anna)
  await match(anna, ben)
  const { data } = await anna.send('GET', '/api/flows/history')
  // What Ben had entered alone has come along by itself again.
  expect(data).toMatchObject({ histories: [{ match_id: first, ta_count: 1, total_count: 1 }] })
  expect(await bring(anna, first)).toBe(1)
  expect((await billsOf(anna)).map(({ remark }) => remark).toSorted()).toEqual(
    ['旧账', '独自记的账'].toSorted(),
  )
})

test('what was entered in one match and imported in another comes once', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const at = (minute: string) => ({ flow_time: `2026-12-05 ${minute}`, amount_user: anna.id })
  const importFile = (...list: object[]) => anna.send('POST', '/api/flows/import/batch', { list })
  const first = await match(anna, ben)
  for (const remark of ['包', '面'])
    await enter(anna, remark, { ...at('09:07'), amount: remark === '包' ? 260 : 21 })
  await enter(anna, '咖啡', at('10:00'))
  await enter(ben, '茶', { flow_time: '2026-12-05 10:00' })
  await part(anna)
  await anna.send('POST', '/api/match/virtual')
  const alone = (await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match.id
  // Of the last ones only one was in the first book; the two coffees of one minute were in one file.
  const file = [at('09:07'), at('18:30')].map((time) => aBill({ ...time, amount: 260, remark: '箱包店' }))
  const coffees = ['瑞雪', '瑞雪'].map((remark) => aBill({ ...at('12:00'), amount: 15, remark }))
  expect(
    (await importFile(...file, aBill({ ...at('09:15'), amount: 21, remark: '面馆' }), ...coffees)).code,
  ).toBe(200)

  const remarks = async () => (await billsOf(ben)).map(({ remark }) => remark).toSorted()
  const all = ['包', '面', '咖啡', '茶', '箱包店', '瑞雪', '瑞雪'].toSorted()
  await match(anna, ben)
  expect([await bring(ben, first), await bring(anna, alone), await bring(anna, alone)]).toEqual([4, 3, 0])
  expect(await remarks()).toEqual(all)
})

test('a common category stays beside what one of the two has made of it', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const { data } = await anna.send<Config>('GET', '/api/configs/v2')
  const food = data.types_v3.expense.active.find(({ name }) => name === '餐饮')
  await anna.send('PUT', `/api/config/type/${food?.id}`, { name: '三餐', icon: food?.icon })
  const first = await match(anna, ben)
  const names = ['三餐', '餐饮']
  for (const name of names) await enter(anna, name, { amount_type: name, amount_type_id: 0 })
  await part(anna)
  await match(anna, carl)
  expect(await bring(anna, first)).toBe(2)
  for (const { remark, amount_type } of await billsOf(anna)) expect(amount_type).toBe(remark)
})
