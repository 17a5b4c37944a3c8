import { afterAll, beforeAll, expect, test } from 'vitest'
import { AppWidgetType } from '../../shared/records/widget'
import { aBill, type Person, startTestServer, type TestServer } from '../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const cover = () => `${server.address}/icons/pizza.svg`
const fund_plan = { name: '奶茶钱', amount: 100, calendar_type: 'DAILY', plan_type: 1, plan_times: 7 }
const { image } = AppWidgetType.small1

const additions: Record<string, (person: Person) => Promise<{ code: number; msg: string }>> = {
  asset: (person) => person.send('POST', '/api/asset', { name: '钱包', type_name: '现金', balance: 0 }),
  wish: (person) => person.send('POST', '/api/wish', { title: '看海', cover: cover(), target: 100 }),
  regular_rule: (person) =>
    person.send('POST', '/api/regular', {
      ...aBill({ method: 'daily', period: 'daily_every', start_time: '2099-01-01', forever: true }),
    }),
  async widget(person) {
    const { data } = await person.send<{ types: { expense: { id: number }[] } }>('GET', '/api/configs/v2')
    const items = [{ amount_type_id: data.types.expense[0]?.id }]
    return person.send('POST', '/api/widget/quick/small', { image, items })
  },
  async comment(person) {
    const { data } = await person.send<{ id: number }>('POST', '/api/flows', aBill(), {
      'X-Request-ID': 'one',
    })
    return person.send('POST', '/api/flows/comment', { id: data.id, text: '好' })
  },
  async vault(person) {
    const asked = await person.send<{ jump_link: string }>('POST', '/api/vault', {
      ...{ name: '旅行', cover: cover(), vault_type: 1, fund_plan },
    })
    const number = asked.data && new URL(asked.data.jump_link).searchParams.get('number')
    if (number) await server.call('POST', '/stand-in/alipay/decide', { body: { number, isConfirmed: true } })
    return asked
  },
}

test.each(Object.entries(additions))('nobody adds a %s without end', async (name, add) => {
  const { anna } = await server.aPair()
  expect((await add(anna)).code).toBe(200)
  // All these tables have an id, and take a row twice.
  const [db, table] = [server.services.db, name as 'widget']
  const { id: _, ...row } = await db
    .selectFrom(table)
    .selectAll()
    .orderBy('id', 'desc')
    .executeTakeFirstOrThrow()
  await db.insertInto(table).values(Array(500).fill(row)).execute()
  const most = /^最多 (\d+) .*先删除一些吧~$/.exec((await add(anna)).msg)?.[1]
  expect(Number(most)).toBeGreaterThanOrEqual(50)
  await db.deleteFrom(table).where('id', '>', 0).execute()
  expect((await add(anna)).code).toBe(200)
})
