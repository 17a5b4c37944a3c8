import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
beforeEach(async () => {
  const pair = await server.aPair()
  anna = pair.anna
  ben = pair.ben
})

const day = '2026-12-05'
const picture = (name: string) => `${server.address}/icons/journal/${name}-woman.svg`

function anEntry(changes: Record<string, unknown> = {}) {
  const flat = { title: '瘪了', image: picture('flat'), status_id: 2, content: '买了冬衣', flow_ids: [] }
  return { ...flat, date: day, ...changes }
}

interface Side {
  id: number
  title: string
  image: string
  flow_ids: number[]
  flows: { id: number }[]
}
type Day = { desc: string; self: Side; ta: Side }
const dayOf = async (person: Person) => (await person.send<Day>('GET', `/api/journal/${day}`)).data

async function billsOn(...dates: string[]): Promise<number[]> {
  const ids: number[] = []
  for (const date of dates) {
    const { data } = await anna.send<{ id: number }>('POST', '/api/flows', aBill({ date }))
    ids.push(data.id)
  }
  return ids
}

test('the six choices have a keyword that fits and pictures that are there', async () => {
  const { data } = await anna.send<{ list: Record<string, string>[] }>('GET', '/api/journal/status')
  expect(data.list.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5, 6])
  for (const { title = '', image_male = '', image_female = '' } of data.list) {
    expect([...title].length).toBeLessThanOrEqual(6)
    for (const address of [image_male, image_female]) expect((await fetch(address)).status).toBe(200)
  }
})

test('the partner sees note and linked bills; those of another day or deleted ones are left out', async () => {
  const [first = 0, second = 0, other = 0] = await billsOn(day, day, '2026-12-04')
  const flow_ids = [first, second, other, 99_999]
  expect((await anna.send('POST', '/api/journal', anEntry({ flow_ids }))).code).toBe(200)
  await anna.send('DELETE', `/api/flows/${second}`)

  const { self, ta, desc } = await dayOf(ben)
  expect(desc).toBe('Ta：瘪了')
  expect(self).toMatchObject({ id: 0, date: day, title: '', flow_ids: [], flows: [{ id: first }] })
  expect(ta).toMatchObject({ content: '买了冬衣', image: picture('flat'), flow_ids: [first] })
  expect(ta.flows.map(({ id }) => id)).toEqual([first])
})

test('one entry a day: a second one changes it, and keeps the keyword that it began with', async () => {
  await anna.send('POST', '/api/journal', anEntry())
  const { id } = (await dayOf(anna)).self
  await anna.send('POST', '/api/journal', anEntry({ title: '好多了', image: picture('fine') }))
  expect((await dayOf(anna)).self).toMatchObject({ id, title: '好多了', default_title: '瘪了' })
  await ben.send('POST', '/api/journal', anEntry({ title: '鼓鼓的', image: picture('full') }))
  await anna.send('PUT', `/api/journal/${id}`, anEntry({ date: '2020-01-01', content: '' }))
  const { self, desc } = await dayOf(anna)
  expect([self, desc]).toMatchObject([{ id, content: '', date: day }, '我：瘪了，Ta：鼓鼓的'])
})

test('a month has each of its days in order, whatever day the months of the book begin on', async () => {
  await anna.send('PUT', '/api/settings/start-day', { start_day: 15 })
  for (const date of ['2026-02-01', '2026-02-28', '2026-03-01'])
    await anna.send('POST', '/api/journal', anEntry({ date }))
  const { data } = await ben.send<Record<string, Day | null>>('GET', '/api/journals?year=2026&month=2')
  const days = Object.values(data)
  expect(days).toHaveLength(28)
  expect(days.map((status, index) => (status ? index + 1 : 0)).filter(Boolean)).toEqual([1, 28])
  expect(days[27]).toMatchObject({ desc: 'Ta：瘪了', self: { id: 0 }, ta: { title: '瘪了' } })
})

test('the partner hears of it, the phone that has saved it does not', async () => {
  await anna.send('POST', '/api/journal', anEntry())
  const { data } = { data: await server.services.db.selectFrom('live_message').selectAll().execute() }
  const told = data.filter(({ text }) => JSON.parse(text).type === 13).map(({ user_id }) => user_id)
  expect(told.filter((id) => id === anna.id || id === ben.id)).toEqual([ben.id])
})

test('what is wrong is refused with a word, and changes nothing', async () => {
  const tomorrow = addDays(formatDate(new Date()), 1)
  const alone = await server.aPerson()
  const wrong: [Person, Record<string, unknown>, string][] = [
    [alone, {}, '匹配搭子'],
    [anna, { date: '2026-02-30' }, '日期不正确'],
    [anna, { date: tomorrow }, '未来日期'],
    [anna, { title: ' ' }, '不能为空'],
    [anna, { title: '一二三四五六七' }, '不超过6个字'],
    [anna, { content: '长'.repeat(1001) }, '不超过1000字'],
    [anna, { image: 'https://example.com/a.png' }, '请选择钱包状态'],
    [anna, { image: '' }, '请选择钱包状态'],
  ]
  for (const [person, changes, word] of wrong) {
    const { code, msg } = await person.send('POST', '/api/journal', anEntry(changes))
    expect([code, msg]).toEqual([400, expect.stringContaining(word)])
  }
  expect((await alone.send<Day>('GET', `/api/journal/${day}`)).data).toMatchObject({
    desc: '',
    self: { id: 0 },
  })
  expect((await anna.send('GET', '/api/journal/2026-02-30')).msg).toBe('日期不正确')
  expect(await dayOf(anna)).toMatchObject({ desc: '', self: { id: 0 }, ta: { id: 0 } })
})

test('nobody else reads or changes an entry; it goes with the account, and stays behind with the pairing', async () => {
  await anna.send('POST', '/api/journal', anEntry())
  const { id } = (await dayOf(anna)).self
  const { anna: third } = await server.aPair()
  expect(await dayOf(third)).toMatchObject({ desc: '', ta: { id: 0 } })
  for (const person of [ben, third])
    expect((await person.send('PUT', `/api/journal/${id}`, anEntry({ title: '别人的' }))).code).toBe(404)
  expect((await dayOf(anna)).self.title).toBe('瘪了')

  const { db } = server.services
  await db
    .updateTable('pair_member')
    .set({ ended_at: '2026-12-06 10:00:00' })
    .where('user_id', '=', anna.id)
    .execute()
  expect(await dayOf(anna)).toMatchObject({ desc: '', self: { id: 0 } })
  await anna.send('DELETE', '/api/user')
  expect(await db.selectFrom('journal_entry').select('id').where('user_id', '=', anna.id).execute()).toEqual(
    [],
  )
})
