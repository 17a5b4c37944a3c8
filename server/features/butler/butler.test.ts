import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ButlerInfo, type ButlerTask } from '../../../shared/records/butler'
import { parseTMMessage } from '../../../shared/records/message'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { bindMascot } from '../match/store'
import { tellLowMeters } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.setSystemTime(new Date(2026, 4, 10, 12))
})
afterEach(() => vi.useRealTimers())

const later = ({ hours = 0, seconds = 0 }) => vi.setSystemTime(Date.now() + (hours * 3600 + seconds) * 1000)

const butlerOf = async (person: Person) => ButlerInfo.fromJson((await person.send('GET', '/api/keeper')).data)
const codeOf = async (person: Person, method: string, path: string, body?: unknown) =>
  (await person.send(method, path, body)).code
const adopt = (person: Person) => person.send('POST', '/api/keeper', {})
const knock = (person: Person) => codeOf(person, 'PUT', '/api/keeper/break', {})
const watch = (person: Person, { task_id }: ButlerTask) =>
  codeOf(person, 'PUT', `/api/keeper/task/${task_id}`, {})
const claim = (person: Person, { task_id }: ButlerTask) =>
  codeOf(person, 'GET', `/api/keeper/task/reward/${task_id}`)
const enterBill = (person: Person) => person.send('POST', '/api/flows', aBill())

/** Since it was asked for the last time. */
async function heardBy({ id }: Person) {
  const rows = await server.services.db
    .deleteFrom('live_message')
    .where('user_id', '=', id)
    .returning('text')
    .execute()
  return rows.map(({ text }) => parseTMMessage(text)).filter(({ type }) => /utler/.test(type.name))
}
const kindsHeardBy = async (person: Person) => (await heardBy(person)).map(({ type }) => type.name)

async function anEgg() {
  const { anna, ben } = await server.aPair()
  await adopt(anna)
  const [video, bills] = (await butlerOf(anna)).hatch_task_list
  if (!video || !bills) throw new Error('an egg has two tasks')
  return { anna, ben, video, bills }
}
async function aBear() {
  const { anna, ben } = await anEgg()
  later({ hours: 48 })
  await knock(anna)
  await Promise.all([heardBy(anna), heardBy(ben)])
  return { anna, ben }
}

test('two people who adopt at the same moment have one egg, with one countdown', async () => {
  const { anna, ben } = await server.aPair()
  expect(await butlerOf(anna)).toMatchObject({ phase: 0, action: { list: [{ shape: 'egg' }] } })
  const [first, second] = await Promise.all([adopt(anna), adopt(ben)])
  expect(first).toEqual(second)
  later({ hours: 1 })
  expect(await adopt(ben)).toEqual(first)
  for (const person of [anna, ben]) {
    expect(await kindsHeardBy(person)).toEqual(['butlerChange', 'pickButler'])
    expect(await butlerOf(person)).toMatchObject({ phase: 1, hatch_time: 47 * 3600 })
  }
  expect((await adopt(await server.aPerson())).code).toBe(400)
})

test('videos and bills of both bring the hatching nearer, and each reward is paid once', async () => {
  const others = await anEgg()
  expect(await watch(others.anna, others.video)).toBe(200)
  const { anna, ben, video, bills } = await anEgg()
  expect([await claim(anna, video), await watch(anna, bills)]).toEqual([400, 400])
  expect([await watch(anna, video), await watch(ben, video)]).toEqual([200, 200])
  const claims = await Promise.all([claim(anna, video), claim(ben, video)])
  expect(claims.toSorted()).toEqual([200, 400])
  expect((await butlerOf(ben)).hatch_time).toBe(46 * 3600)
  expect(await watch(anna, video)).toBe(400)

  await heardBy(ben)
  await anna.send('POST', '/api/flows', { ...aBill(), auto: true })
  expect(await kindsHeardBy(ben)).toEqual([])
  for (const person of [anna, ben, ben, anna]) await enterBill(person)
  expect(await kindsHeardBy(ben)).toEqual(['butlerChange', 'butlerChange', 'butlerChange'])
  expect((await butlerOf(anna)).hatch_task_list[1]).toMatchObject({ done: 3, limit: 3, status: 1 })
  expect(await claim(ben, bills)).toBe(200)
  expect((await butlerOf(anna)).hatch_time).toBe(42 * 3600)

  later({ hours: 12 })
  expect((await butlerOf(anna)).hatch_task_list).toMatchObject([
    { done: 0, status: 0 },
    { done: 0, status: 0 },
  ])
})

test('nobody can knock too early, and two who knock at once hatch one bear', async () => {
  const { anna, ben, video } = await anEgg()
  later({ hours: 47, seconds: 3599.5 })
  expect([await knock(anna), (await butlerOf(anna)).hatch_time]).toEqual([400, 1])
  later({ seconds: 0.5 })
  expect(await butlerOf(ben)).toMatchObject({ phase: 2, hatch_time: 0, hatch_task_list: [] })
  expect(await watch(anna, video)).toBe(400)
  await heardBy(ben)
  expect(await Promise.all([knock(anna), knock(ben), knock(anna)])).toEqual([200, 200, 200])
  const [bubble, ...others] = await heardBy(ben)
  expect(bubble?.raw).toMatchObject({ from_break: true, list: [{ shape: 'egg', priority: 1 }] })
  expect(others.map(({ type }) => type.name)).toEqual(['butlerChange'])
  expect(await butlerOf(anna)).toMatchObject({ phase: 3, shape: 'bear', mood: 60, satiety: 60 })
})

test('both meters sink by one an hour; care raises one, and both people see it', async () => {
  const { anna, ben } = await aBear()
  const tellDots = () =>
    server.due(
      tellLowMeters(() => server.services.settingsFile.read().butler),
      '',
    )
  const dots = async () => (await ben.send('GET', '/api/keeper/dot')).data
  later({ hours: 30 })
  await tellDots()
  expect(await butlerOf(anna)).toMatchObject({
    mood: 30,
    mood_status: 1,
    action: { list: [{ priority: 0 }] },
  })
  expect([await dots(), await kindsHeardBy(ben)]).toEqual([{ mood: false, satiety: false }, []])
  later({ hours: 1 })
  await tellDots()
  await tellDots()
  expect([await dots(), await kindsHeardBy(ben)]).toEqual([
    { mood: true, satiety: true },
    ['butlerRedDotState'],
  ])
  const hungry = await butlerOf(anna)
  expect(hungry.action.list).toMatchObject([{ shape: 'bear', animation: [{ identifier: 'd-hungry-chixu' }] }])

  const [meal] = hungry.satiety_task_list
  if (!meal) throw new Error('a bear can be fed')
  expect([await watch(anna, meal), await claim(anna, meal)]).toEqual([200, 200])
  expect(await butlerOf(ben)).toMatchObject({ mood: 29, satiety: 39, satiety_status: 1 })
  const heard = await heardBy(ben)
  expect(heard.map(({ type }) => type.name)).toEqual([
    'butlerChange',
    'butlerChange',
    'butlerBubble',
    'butlerRedDotState',
  ])
  expect(heard[2]?.raw).toMatchObject({ satiety: 100, list: [{ shape: 'bear', priority: 1 }] })
  later({ hours: 1000 })
  expect(await butlerOf(ben)).toMatchObject({ mood: 0, satiety: 0 })
})

test('a video is never as short as the time between two of one person', async () => {
  const { anna, ben } = await aBear()
  const { mood_task_list, satiety_task_list } = await butlerOf(anna)
  const [play, meal] = [...mood_task_list, ...satiety_task_list].filter(
    (one) => one.task_req_type === 'watch',
  )
  if (!play || !meal) throw new Error('each meter has a video')
  expect([await watch(anna, play), await watch(anna, meal), await watch(ben, meal)]).toEqual([200, 400, 200])
})

test('each is called by the own name, and only what a call names changes', async () => {
  const { anna: stranger } = await aBear()
  await codeOf(stranger, 'PUT', '/api/keeper', { nicknames: [{ nickname: '小陌', user_id: stranger.id }] })
  const { anna, ben } = await aBear()
  const nicknames = [
    { nickname: '安安', user_id: anna.id },
    { nickname: '阿本', user_id: ben.id },
    { nickname: '', user_id: 0 },
    { nickname: '别人', user_id: (await server.aPerson()).id },
  ]
  const family = '👨‍👩‍👧‍👦'.repeat(400)
  const own = { character_id: -200, character_desc: family }
  expect(await codeOf(anna, 'PUT', '/api/keeper', { keeper_name: '团子', nicknames, ...own })).toBe(200)
  expect(await kindsHeardBy(ben)).toEqual(['butlerChange'])
  const named = await butlerOf(ben)
  expect(named).toMatchObject({ keeper_name: '团子', self_nickname: '阿本', ta_nickname: '安安', ...own })
  expect(named.nicknames).toHaveLength(2)

  const unsure = { character_id: 0, character_desc: '', relationship_id: 0 }
  await codeOf(anna, 'PUT', '/api/keeper', unsure)
  expect(await butlerOf(ben)).toMatchObject(own)
  const others = {
    character_id: 2,
    character_desc: '改不了',
    character_list: [{ ...own, character_desc: '懒' }],
  }
  await codeOf(anna, 'PUT', '/api/keeper', { ...others, relationship_id: 3 })
  const changed = await butlerOf(anna)
  expect(changed).toMatchObject({ character_id: 2, relationship_id: 3, self_nickname: '安安' })
  expect(changed.character_desc).not.toBe('改不了')
  expect(changed.character_list.at(-1)).toMatchObject({ character_id: -200, character_desc: '懒' })
})

test.each<[string, object]>([
  ['a blank name', { keeper_name: ' ' }],
  ['a long name', { keeper_name: '团'.repeat(41) }],
  ['names without users', { nicknames: 'self' }],
  ['an unknown personality', { character_id: 99 }],
  ['a text as personality', { character_id: '2' }],
  ['a long description', { character_id: -200, character_desc: '懒'.repeat(401) }],
  ['an unknown relationship', { relationship_id: 99 }],
  ['a picture on another server', { avatar: 'https://elsewhere.test/files/a.png' }],
])('%s is refused and changes nothing', async (_, wrong) => {
  const { anna } = await aBear()
  const before = await butlerOf(anna)
  const names = [{ nickname: '新的', user_id: anna.id }]
  expect(await codeOf(anna, 'PUT', '/api/keeper', { keeper_name: '新的', nicknames: names, ...wrong })).toBe(
    400,
  )
  const blank = [...names, { nickname: ' ', user_id: anna.id }]
  expect(await codeOf(anna, 'PUT', '/api/keeper', { keeper_name: '新的', nicknames: blank })).toBe(400)
  expect(await butlerOf(anna)).toEqual(before)
})

test('nobody else reaches a butler, and it ends with its pairing', async () => {
  const { anna, ben, video } = await anEgg()
  const { anna: cleo } = await server.aPair()
  expect((await butlerOf(cleo)).phase).toBe(0)
  for (const call of [
    watch(cleo, video),
    claim(cleo, video),
    knock(cleo),
    codeOf(cleo, 'PUT', '/api/keeper', { keeper_name: '我的' }),
  ])
    expect(await call).toBe(400)
  expect((await butlerOf(anna)).keeper_name).toBe('')

  await anna.send('DELETE', '/api/match')
  expect([(await butlerOf(anna)).phase, (await butlerOf(ben)).phase]).toEqual([0, 0])
})

test('the butler of two people is back when they are', async () => {
  const { anna, ben } = await anEgg()
  const names = { keeper_name: '团团', self_nickname: '宁宁' }
  expect(await codeOf(anna, 'PUT', '/api/keeper', names)).toBe(200)
  const before = await butlerOf(anna)
  const matchWith = async (person: Person) => {
    const { code } = (await person.send<{ code: string }>('GET', '/api/match/code')).data
    expect(await codeOf(anna, 'POST', '/api/match', { code })).toBe(200)
  }
  await anna.send('DELETE', '/api/match')
  await matchWith(await server.aPerson())
  expect((await butlerOf(anna)).phase).toBe(0)
  await anna.send('DELETE', '/api/match')
  await matchWith(ben)
  const { keeper_name, self_nickname, phase } = before
  expect(await butlerOf(anna)).toMatchObject({ keeper_name, self_nickname, phase })
  expect([keeper_name, (await butlerOf(ben)).phase]).toEqual(['团团', phase])
})

test("the mascot's butler waits while there is a partner, and goes with the account", async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await server.services.db.transaction().execute((change) => bindMascot(change, anna.id, 30))
  await adopt(anna)
  expect((await butlerOf(anna)).ta_nickname).toBe('小啾朵')
  const { keeper_id } = await butlerOf(anna)
  const code = (await ben.send<{ code: string }>('GET', '/api/match/code')).data.code
  expect((await anna.send('POST', '/api/match', { code })).code).toBe(200)
  expect((await butlerOf(anna)).phase).toBe(0)
  await anna.send('DELETE', '/api/match')
  expect(await butlerOf(anna)).toMatchObject({ phase: 1, keeper_id })
  expect(await codeOf(anna, 'DELETE', '/api/user')).toBe(200)
  const left = server.services.db.selectFrom('butler').selectAll().where('pair_id', '=', Number(keeper_id))
  expect(await left.execute()).toEqual([])
})
