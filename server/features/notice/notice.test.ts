import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BillFlowModel } from '../../../shared/records/bill'
import type { NotificationSummary } from '../../../shared/records/notice'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { notify } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const summaryOf = async (person: Person) =>
  (await person.send<NotificationSummary>('GET', '/api/notifications')).data
const markRead = (person: Person, id = 0, kind = '') =>
  person.send('PUT', `/api/notification/${kind}${id}`, {})

test('a notice is read by its own person and under its own path; others are refused without words', async () => {
  const { anna, ben } = await server.aPair()
  await ben.send('PUT', '/api/settings/start-day', { start_day: 15 })
  await ben.send('PUT', '/api/settings/start-day', { start_day: 15 })
  await server.api.change((change, tell) =>
    notify(change, tell, { user_id: anna.id, kind: 'campaign', title: '打卡', image: '/icons/x.svg' }),
  )
  const before = await summaryOf(anna)
  expect(before).toMatchObject({
    user_message: { unread: 0 },
    system_message: { unread: 1, notifications: [{ status: 0, route: '/home?tab=4', flow_id: 0 }] },
    campaign_message: { unread: 1, notifications: [{ image: `${server.address}/icons/x.svg` }] },
  })
  const [system, campaign] = [before.system_message, before.campaign_message].map(
    ({ notifications }) => notifications[0]?.id,
  )
  for (const call of [markRead(ben, system), markRead(anna, campaign), markRead(anna, system, 'campaign/')])
    expect(await call).toEqual({ code: 404, data: null, msg: '' })
  expect(await summaryOf(anna)).toEqual(before)

  await markRead(anna, system)
  await markRead(anna, campaign, 'campaign/')
  expect(await summaryOf(anna)).toMatchObject({
    system_message: { unread: 0, notifications: [{ status: 1 }] },
    campaign_message: { unread: 0 },
  })
})

test('a notice goes with its bill, and who had not read it hears of that', async () => {
  const { anna, ben } = await server.aPair()
  const bill = (await anna.send<BillFlowModel>('POST', '/api/flows', aBill())).data.id
  await ben.send('POST', '/api/flows/comment', { id: bill, text: '好' })
  const told = async () => {
    const { db } = server.services
    const rows = await db.selectFrom('live_message').select('text').where('user_id', '=', anna.id).execute()
    return rows.filter(({ text }) => JSON.parse(text).type === 16).length
  }
  const before = await told()
  await ben.send('DELETE', `/api/flows/${bill}`)
  expect(await told()).toBe(before + 1)
  expect((await summaryOf(anna)).user_message).toEqual({ unread: 0, notifications: [] })
})

test('what is too old to show is not counted either', async () => {
  const anna = await server.aPerson()
  const notices = Array.from({ length: 203 }, (_, id) => ({ title: `${id}`, at: '2026-12-05 09:00:00' }))
  const rows = notices.map((notice) => ({ ...notice, user_id: anna.id, kind: 'system' as const }))
  await server.services.db.insertInto('notice').values(rows).execute()
  const { unread, notifications } = (await summaryOf(anna)).system_message
  expect([unread, notifications.length, notifications[0]?.title]).toEqual([200, 200, '202'])
})
