import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { formatDate, minutePattern } from '../../../shared/dates'
import type { BillFlowModel } from '../../../shared/records/bill'
import { type SentPush, signedOutCode } from '../../../shared/records/push'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { push } from './push'
import { remind } from './reminders'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/** A phone that listens, and confirms what it gets unless it breaks down. */
async function aPhone(token: string, { confirms = true } = {}) {
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/push`)
  const got: SentPush[] = []
  const end = { code: 0 }
  socket.on('message', (text) => {
    const push: SentPush = JSON.parse(String(text))
    got.push(push)
    if (confirms) socket.send(String(push.id))
  })
  socket.on('close', (code) => {
    end.code = code
  })
  await new Promise((opened) => socket.once('open', opened))
  socket.send(token)
  return { socket, got, end, texts: () => got.map(({ text }) => text), close: () => socket.close() }
}

const settings = (person: Person, body: object) => person.send('PUT', '/api/settings/notify', body)
const remindAt = (now: string) => server.due(remind, now)
/** What waits for somebody whose phone is off. */
const waitingFor = async (person: Person) => (await pushesFor(person)).map(({ text }) => text)
async function pushesFor({ id }: Person): Promise<SentPush[]> {
  const rows = await server.services.db
    .selectFrom('push')
    .where('user_id', '=', id)
    .select('content')
    .execute()
  await server.services.db.deleteFrom('push').where('user_id', '=', id).execute()
  return rows.map(({ content }) => JSON.parse(content))
}

test('a new bill and a comment reach the partner once, as the switches say', async () => {
  const { anna, ben } = await server.aPair()
  const save = (remark: string, headers = {}) =>
    anna.send<BillFlowModel>('POST', '/api/flows', aBill({ remark }), headers)
  await settings(ben, { enable: false, every_time: true })
  await save('关着')
  await settings(ben, { enable: true })
  const { id } = (await save('早饭', { 'X-Request-ID': 'one' })).data
  await save('早饭', { 'X-Request-ID': 'one' })
  await save('改了', { 'X-Request-ID': 'one' })
  await anna.send('POST', '/api/flows/comment', { id, text: '没开' })
  await settings(ben, { every_time: false, comment: true })
  await save('不说')
  await anna.send('POST', '/api/flows/comment', { id, text: '真香' })

  const broken = await aPhone(ben.token, { confirms: false })
  const expected = ['支出 ¥12.50 · 餐饮 · 早饭', '真香']
  await vi.waitFor(() => expect(broken.texts()).toEqual(expected))
  broken.close()
  const phone = await aPhone(ben.token)
  await vi.waitFor(() => expect(phone.texts()).toEqual(expected))
  expect(phone.got[0]).toMatchObject({ route: '/bill/select_transaction_details', extra: { flow_id: id } })
  await vi.waitFor(async () => expect(await waitingFor(ben)).toEqual([]))
  expect(await waitingFor(anna)).toEqual([])
  phone.close()
})

test('a phone whose app is closed tells who has become the partner', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await settings(ben, { enable: true })
  await anna.send('PATCH', '/api/user/profile', { nickname: '安娜' })
  const { code } = (await ben.send<{ code: string }>('GET', '/api/match/code')).data
  await anna.send('POST', '/api/match', { code })
  expect(await pushesFor(ben)).toMatchObject([{ title: '安娜成为了你的搭子' }])
})

test('what waits for a phone goes with the bill or the comment that it tells of', async () => {
  const { anna, ben } = await server.aPair()
  await settings(ben, { enable: true, every_time: true, comment: true })
  const save = async (remark: string) =>
    (await anna.send<BillFlowModel>('POST', '/api/flows', aBill({ remark }))).data.id
  const [kept, deleted] = [await save('早饭'), await save('礼物')]
  for (const id of [kept, deleted]) await anna.send('POST', '/api/flows/comment', { id, text: '写错了' })
  const { data } = await anna.send<BillFlowModel>('GET', `/api/flows/${kept}`)
  await anna.send('DELETE', `/api/flows/comment/${kept}/${data.comments[0]?.id}`)
  await anna.send('DELETE', `/api/flows/${deleted}`)
  expect(await waitingFor(ben)).toEqual(['支出 ¥12.50 · 餐饮 · 早饭'])
})

test('a phone that was off gets the newest hundred, whatever a partner sends', async () => {
  const { ben } = await server.aPair()
  await settings(ben, { enable: true })
  await server.api.change(async (change) => {
    for (let number = 1; number <= 101; number += 1)
      await push(change, ben.id, number % 2 ? 'chat' : 'plan', { title: '', text: String(number), route: '' })
  })
  const texts = await waitingFor(ben)
  expect([texts.length, texts[0], texts.at(-1)]).toEqual([100, '2', '101'])
})

test('a phone hears nothing without a sign-in, nor after its end', async () => {
  const ben = await server.aPerson()
  const [stranger, phone] = [await aPhone('x'), await aPhone(ben.token)]
  await vi.waitFor(() => expect(stranger.end.code).toBe(signedOutCode))
  await server.call('POST', '/logout', { token: ben.token })
  await vi.waitFor(() => expect(phone.end.code).toBe(signedOutCode))
})

test('a phone that confirms what it never got is cut off, and nothing is deleted', async () => {
  const { anna, ben } = await server.aPair()
  await settings(ben, { enable: true, every_time: true })
  await anna.send('POST', '/api/flows', aBill({ remark: '早饭' }))
  const phone = await aPhone(anna.token)
  await anna.send('GET', '/api/user/profile')
  for (let id = 1; id < 1000; id += 1) phone.socket.send(String(id))
  await vi.waitFor(() => expect(phone.end.code).toBe(1006))
  expect(await waitingFor(ben)).toHaveLength(1)
})

test('a reminder goes to whom it names, once a day, and the same words at the same minute once', async () => {
  const { anna, ben } = await server.aPair()
  const both = async () => [await waitingFor(anna), await waitingFor(ben)]
  for (const person of [anna, ben]) await settings(person, { enable: true, daily: { enable: true } })
  await remindAt('2031-01-01 19:59')
  expect(await both()).toEqual([[], []])
  await remindAt('2031-01-01 20:00')
  await remindAt('2031-01-01 20:01')
  expect(await both()).toEqual([['今天别忘了记账哦'], ['今天别忘了记账哦']])

  await ben.send('PATCH', '/api/user/profile', { nickname: '小本' })
  await settings(ben, { daily: { time: '07:05', content: '早上好', notify_user: anna.id } })
  await remindAt('2031-01-02 07:05')
  expect(await pushesFor(anna)).toMatchObject([{ title: '搭子小本提醒你', text: '早上好' }])
  expect(await waitingFor(ben)).toEqual([])
  await settings(anna, { enable: false })
  await remindAt('2031-01-03 07:05')
  expect(await both()).toEqual([[], []])
})

test('a reminder and a birthday come by the clock of the phone that they reach', async () => {
  const { anna, ben } = await server.aPair()
  await settings(anna, { enable: true, daily: { enable: true } })
  await settings(ben, { enable: true, birthday: true })
  await anna.send('PATCH', '/api/user/profile', { nickname: '小安', birthday: '1996-01-20' })
  const sevenHoursAgo = formatDate(new Date(Date.now() - 7 * 3_600_000), minutePattern)
  await ben.send('GET', '/api/user/profile', undefined, { 'X-Phone-Time': sevenHoursAgo })
  const told: Record<string, string[][]> = {}
  for (const time of ['13 15:59', '13 16:00', '13 20:00', '14 02:59', '14 03:00', '14 09:00']) {
    await remindAt(`2031-01-${time}`)
    told[time] = [await waitingFor(anna), await waitingFor(ben)]
  }
  expect(told).toEqual({
    '13 15:59': [[], []],
    '13 16:00': [[], ['再过7天就是小安的生日啦，准备个惊喜吧~']],
    '13 20:00': [['今天别忘了记账哦'], []],
    '14 02:59': [[], []],
    '14 03:00': [[], ['今天别忘了记账哦']],
    '14 09:00': [[], []],
  })
})

test('a birthday is told seven days ahead, or later, once; one on 29 February counts as the 28th in other years', async () => {
  const { anna, ben } = await server.aPair()
  await settings(anna, { enable: true, birthday: true })
  await ben.send('PATCH', '/api/user/profile', { birthday: '1996-02-29' })
  const toldOn = async (day: string) => {
    await remindAt(`${day} 08:59`)
    await remindAt(`${day} 09:00`)
    await remindAt(`${day} 09:01`)
    return (await waitingFor(anna)).length
  }
  // In 2032 no server runs on the seventh day before.
  const days = ['2031-02-20', '2031-02-21', '2031-02-22', '2032-02-21', '2032-02-25', '2032-02-26']
  const told = []
  for (const day of days) told.push(await toldOn(day))
  expect(told).toEqual([0, 1, 0, 0, 1, 0])
  // Whoever had the app open has seen no push.
  const { data } = await anna.send<Record<'system_message', { unread: number }>>('GET', '/api/notifications')
  expect(data.system_message.unread).toBe(2)
})

test('whoever enters bills without end makes the other phone ring 300 times an hour', async () => {
  const { anna, ben } = await server.aPair()
  await settings(ben, { enable: true, every_time: true, comment: true })
  const ring = (kind: 'every_time' | 'comment') =>
    server.api.change((change) => push(change, ben.id, kind, { title: '', text: kind, route: '' }))
  for (let count = 0; count < 299; count += 1) await ring('every_time')
  await server.services.db.deleteFrom('push').execute()
  for (const kind of ['every_time', 'every_time', 'comment'] as const) await ring(kind)
  expect(await waitingFor(ben)).toEqual(['every_time', 'comment'])
  expect(await waitingFor(anna)).toEqual([])
})
