import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { BillFlowModel } from '../../../shared/records/bill'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())

async function billOf(person: Person, daysAgo: number, changes = {}): Promise<number> {
  const date = addDays(today, -daysAgo)
  const bill = aBill({ date, flow_time: `${date} 09:07`, ...changes })
  return (await person.send<BillFlowModel>('POST', '/api/flows', bill)).data.id
}

test("the card asks for a word about the partner's newest bill that has none", async () => {
  const { anna, ben } = await server.aPair()
  const card = async (person: Person) => (await person.send('GET', '/api/flow/card')).data
  const [commented, answered, told, open] = [
    await billOf(ben, 0),
    await billOf(ben, 1),
    await billOf(ben, 2),
    await billOf(ben, 6, { amount: 800, remark: '早饭' }),
  ]
  await billOf(ben, 7)
  await billOf(ben, -1)
  await billOf(ben, 0, { auto: true })
  const booked = await billOf(ben, 0)
  await server.services.db.updateTable('bill').set({ regular: 1 }).where('id', '=', booked).execute()
  expect(await card(ben)).toEqual({ flow_id: 0 })

  expect(await card(anna)).toMatchObject({ flow_id: commented })
  await anna.send('POST', '/api/flows/comment', { id: commented, text: '好' })
  expect(await card(anna)).toMatchObject({ flow_id: answered })
  await anna.send('POST', '/api/flows/reaction', { id: answered, emoji: '👍' })
  expect(await card(anna)).toMatchObject({ flow_id: told })
  // The app would load the bill, and the notice would count as read.
  await ben.send('POST', '/api/flows/comment', { id: told, text: '真贵' })
  expect(await card(anna)).toEqual({
    flow_id: open,
    title: 'Ta记了一笔新账单',
    amount_type: '餐饮',
    amount: 800,
    remark: '早饭',
  })
  await anna.send('GET', `/api/flows/${told}`)
  expect(await card(anna)).toMatchObject({ flow_id: told })

  await anna.send('DELETE', '/api/match')
  expect(await card(anna)).toEqual({ flow_id: 0 })
})

test('the friendly word counts the days on which somebody has kept the book', async () => {
  const { anna, ben } = await server.aPair()
  const word = async () => (await anna.send('GET', '/api/flows/feedback')).data
  await billOf(ben, 3)
  expect(await word()).toEqual({})
  for (const daysAgo of [0, 0, 1]) await billOf(anna, daysAgo)
  const twoDays = { content: '你已经记了2天账，继续加油～' }
  expect(await word()).toEqual(twoDays)
  await anna.send('DELETE', '/api/match')
  expect(await word()).toEqual(twoDays)
})
