import { afterAll, beforeAll, expect, test } from 'vitest'
import { formatDate } from '../../../shared/dates'
import { WishItemPageModel } from '../../../shared/records/plan'
import { type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())
const cover = 'http://localhost/fenmo/cover/2.png'
const aWish = (changes = {}) => ({
  title: '学潜水',
  remark: '',
  cover,
  target: 1999,
  end_time: '',
  ...changes,
})
const make = (person: Person, changes = {}, headers = {}) =>
  person.send<{ id: number }>('POST', '/api/wish', aWish(changes), headers)
const wishesOf = async (person: Person) =>
  (await person.send<{ list: Record<string, unknown>[] }>('GET', '/api/wishes')).data.list
const ownOf = async (person: Person) => (await wishesOf(person)).filter(({ system }) => !system)
const aPlan = (changes = {}) => ({
  ...{ name: '去潜水', cover, method: 'daily', target: 2000, unit: 2000, wish_id: 0, item: '奶茶' },
  ...{ start_time: today, end_time: today, ...changes },
})
const plan = (person: Person, wish_id: number) =>
  person.send<{ id: number }>('POST', '/api/plan', aPlan({ wish_id }))

/** How often somebody's phone was told about wishes since the last look. */
async function toldTo({ id }: Person): Promise<number> {
  const { db } = server.services
  const rows = await db.selectFrom('live_message').select('text').where('user_id', '=', id).execute()
  await db.deleteFrom('live_message').where('user_id', '=', id).execute()
  return rows.filter(({ text }) => JSON.parse(text).type === 12).length
}

test('a pairing begins with three wishes; a new one stands last for both, and either may delete any', async () => {
  const { anna, ben } = await server.aPair()
  expect(await wishesOf(anna)).toMatchObject([
    { title: '一起去看海', system: true, priority: 1, method: 'daily', wish_item: { name: '奶茶' } },
    { priority: 2 },
    { priority: 3 },
  ])
  const headers = { 'X-Request-ID': 'one wish' }
  const { data } = await make(anna, { end_time: '2027-06-01' }, headers)
  expect(data).toMatchObject({
    title: '学潜水',
    target: 1999,
    cover: `${server.address}/fenmo/cover/2.png`,
    end_time: '2027-06-01',
  })
  expect((await make(anna, { end_time: '2027-06-01' }, headers)).data).toEqual(data)
  const wishes = await wishesOf(ben)
  expect(wishes).toHaveLength(4)
  expect(wishes[3]).toMatchObject({ id: data.id, remark: null, user_id: 0, completed: false })
  expect(wishes[3]).not.toHaveProperty('plan_id')
  expect([await toldTo(anna), await toldTo(ben)]).toEqual([0, 1])

  for (const { id } of wishes.slice(2)) expect((await ben.send('DELETE', `/api/wish/${id}`)).data).toEqual({})
  expect(await wishesOf(anna)).toHaveLength(2)
  expect([await toldTo(anna), await toldTo(ben)]).toEqual([2, 2])
})

test('once there is a plan, the wish follows it: one plan at most, and free again without it', async () => {
  const { anna, ben } = await server.aPair()
  const { id } = (await make(anna)).data
  const answers = await Promise.all([plan(anna, id), plan(ben, id)])
  expect(answers.map(({ msg }) => msg).sort()[1]).toBe('这个心愿已经有存钱计划啦~')
  const [made, initiator, partner] = answers[0]?.code === 200 ? [0, anna, ben] : [1, ben, anna]
  const plan_id = answers[made]?.data.id
  expect(await ownOf(anna)).toMatchObject([
    { ...{ id, plan_id, title: '去潜水', target: 2000, user_id: initiator.id, confirm_status: 1 } },
  ])
  const refused = { code: 400, msg: '这个心愿已经有存钱计划啦~' }
  expect(await ben.send('DELETE', `/api/wish/${id}`)).toMatchObject(refused)
  expect(await ben.send('PUT', `/api/wish/complete/${id}`, aWish())).toMatchObject(refused)

  // A page that knows nothing of wishes changes the plan: wish and thing stay.
  const { wish_id, item, ...changed } = aPlan({ name: '去看海' })
  await partner.send('PUT', `/api/plan/${plan_id}`, changed)
  expect(await ownOf(ben)).toMatchObject([{ plan_id, title: '去看海', wish_item: { name: '奶茶' } }])

  await initiator.send('PUT', `/api/plan/confirm/${plan_id}`, { revision: 1 })
  for (const self of [true, false])
    await anna.send('POST', '/api/plan/record', { plan_id, self, date: today, amount: 1 })
  expect(await ownOf(ben)).toMatchObject([{ completed: true, confirm_status: 2 }])
  await ben.send('DELETE', `/api/plan/${plan_id}`)
  expect(await ownOf(anna)).toMatchObject([{ title: '学潜水', completed: false, user_id: 0 }])
})

test('a wish that has come true keeps its story, and gets no plan', async () => {
  const { anna, ben } = await server.aPair()
  const { id } = (await make(anna)).data
  await toldTo(ben)
  const remark = '海'.repeat(80)
  const complete = (person: Person, headers = {}) =>
    person.send('PUT', `/api/wish/complete/${id}`, { title: '学会了', cover: '', target: 1, remark }, headers)
  const headers = { 'X-Request-ID': 'one end' }
  for (const _ of [1, 2]) expect((await complete(anna, headers)).code).toBe(200)
  expect(await toldTo(ben)).toBe(1)
  expect((await complete(ben)).msg).toBe('这个心愿已经实现啦~')
  expect((await plan(ben, id)).msg).toBe('这个心愿已经实现啦~')
  expect(await ownOf(ben)).toMatchObject([
    { completed: true, title: '学会了', remark, cover: expect.stringContaining('/fenmo/cover/1.png') },
  ])
})

test.each([
  [{ title: ' ' }, '心愿名称不能为空'],
  [{ title: '九个字的心愿不可以' }, '文字过长'],
  [{ remark: '字'.repeat(26) }, '文字过长'],
  [{ target: 0 }, '存钱金额必须大于 0 哦~'],
  [{ cover: 'https://elsewhere.test/files/sea.jpg' }, '封面地址不正确'],
  [{ end_time: '2027-02-30' }, '日期不正确'],
])('%j is refused', async (changes, msg) => {
  const { anna } = await server.aPair()
  expect(await make(anna, changes)).toMatchObject({ code: 400, msg })
  expect(await ownOf(anna)).toEqual([])
})

test("nobody touches another pair's wishes, and nobody wishes alone", async () => {
  const { anna } = await server.aPair()
  const { id } = (await make(anna)).data
  const { anna: stranger } = await server.aPair()
  const alone = await server.aPerson()
  for (const [person, code] of [
    [stranger, 404],
    [alone, 400],
  ] as const) {
    expect((await person.send('DELETE', `/api/wish/${id}`)).code).toBe(code)
    expect((await person.send('PUT', `/api/wish/complete/${id}`, aWish())).code).toBe(code)
    expect((await plan(person, id)).code).toBe(code)
  }
  expect((await make(alone)).msg).toBe('匹配搭子后才能一起许愿哦~')
  expect(await wishesOf(alone)).toEqual([])
  expect(await ownOf(anna)).toMatchObject([{ id, completed: false }])
})

test('there is something to save for at every price, and each thing has one name', async () => {
  const anna = await server.aPerson()
  const { data } = await anna.send<object[]>('GET', '/api/wish/item')
  const pages = data.map((page) => WishItemPageModel.fromJson({ ...page }))
  const priced = pages.filter(({ free }) => !free)
  expect(priced.map(({ from }) => from)).toEqual([0, ...priced.slice(0, -1).map(({ to }) => to)])
  const names = pages.flatMap(({ list }) => list?.map(({ name }) => name) ?? [])
  expect(new Set(names).size).toBe(names.length)
  const pictures = await Promise.all(pages.flatMap(({ list }) => list?.map(({ url }) => fetch(url)) ?? []))
  expect(pictures.filter(({ ok }) => !ok)).toEqual([])
})

test('an account takes along what it wished for with the mascot', async () => {
  const anna = await server.aPerson()
  await anna.send('POST', '/api/match/virtual')
  const { id } = (await make(anna)).data
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  const wishes = server.services.db.selectFrom('wish').selectAll().where('id', '=', id)
  expect(await wishes.execute()).toEqual([])
})
