import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BillFlowModel } from '../../../shared/records/bill'
import { tmMessageBodyTypeOf } from '../../../shared/records/message'
import type { NotificationSummary } from '../../../shared/records/notice'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

async function billOf(person: Person, changes = {}): Promise<number> {
  return (await person.send<BillFlowModel>('POST', '/api/flows', aBill(changes))).data.id
}

const read = async (person: Person, bill: number) =>
  (await person.send<BillFlowModel>('GET', `/api/flows/${bill}`)).data

const noticesOf = async (person: Person) =>
  (await person.send<NotificationSummary>('GET', '/api/notifications')).data.user_message

/** The kinds of live messages that somebody got since the last look. */
const seen = new Map<number, number>()
async function toldTo({ id }: Person): Promise<string[]> {
  const rows = await server.services.db
    .selectFrom('live_message')
    .select(['id', 'text'])
    .where('user_id', '=', id)
    .where('id', '>', seen.get(id) ?? 0)
    .orderBy('id')
    .execute()
  seen.set(id, rows.at(-1)?.id ?? seen.get(id) ?? 0)
  return rows.map(({ text }) => tmMessageBodyTypeOf(JSON.parse(text).type).name)
}

test('a comment reaches the partner with a notice that counts until the bill is opened', async () => {
  const { anna, ben } = await server.aPair()
  const bill = await billOf(anna)
  expect((await ben.send('POST', '/api/flows/comment', { id: bill, text: ' 好吃吗 ' })).code).toBe(200)
  expect(await toldTo(anna)).toEqual(['billState', 'notification'])
  expect(await noticesOf(anna)).toMatchObject({
    unread: 1,
    notifications: [{ flow_id: bill, status: 0, reaction_id: '', route: '/bill/select_transaction_details' }],
  })

  const { comments } = await read(anna, bill)
  expect(comments).toMatchObject([{ text: '好吃吗', user_id: ben.id, id: expect.any(String) }])
  // With its zone: the phone may be in another one.
  expect(comments[0]?.datetime).toMatch(/^\d{4}-\d\d-\d\dT.+Z$/)
  expect(await noticesOf(anna)).toMatchObject({ unread: 0, notifications: [{ status: 1 }] })

  const path = `/api/flows/comment/${bill}/${comments[0]?.id}`
  expect(await anna.send('DELETE', path)).toMatchObject({ code: 400, msg: '只能删除自己的评论哦~' })
  expect((await ben.send('DELETE', path)).code).toBe(200)
  expect((await read(anna, bill)).comments).toEqual([])
  expect(await toldTo(anna)).toEqual(['billState'])

  await ben.send('POST', '/api/flows/comment', { id: bill, text: '写错了' })
  const [typo] = (await read(ben, bill)).comments
  await toldTo(anna)
  await ben.send('DELETE', `/api/flows/comment/${bill}/${typo?.id}`)
  expect(await toldTo(anna)).toEqual(['notification', 'billState'])
  expect(await noticesOf(anna)).toEqual({ unread: 0, notifications: [] })
})

test('a comment that comes again is there once, with its last words', async () => {
  const { anna, ben } = await server.aPair()
  const bill = await billOf(anna)
  const id = { 'X-Request-ID': 'comment' }
  await ben.send('POST', '/api/flows/comment', { id: bill, text: '好吃' })
  for (const text of ['好吃', '好吃', '好吃吗'])
    await ben.send('POST', '/api/flows/comment', { id: bill, text }, id)
  expect(await noticesOf(anna)).toMatchObject({ unread: 2, notifications: [{ flow_id: bill }, {}] })
  expect((await read(anna, bill)).comments).toMatchObject([{ text: '好吃' }, { text: '好吃吗' }])
})

test('an emoji stands once under a bill, and goes with the last who chose it', async () => {
  const { anna, ben } = await server.aPair()
  const bill = await billOf(anna)
  await toldTo(ben)
  const pick = (person: Person) =>
    person.send('POST', '/api/flows/reaction', { id: bill, emoji: '👍', from: 'flow_list' })
  await Promise.all([pick(anna), pick(ben), pick(anna)])
  const [reaction, ...others] = (await read(anna, bill)).reactions
  expect(others).toEqual([])
  expect(reaction?.user_ids.toSorted()).toEqual([anna.id, ben.id].toSorted())
  expect(await toldTo(ben)).toEqual(['billState', 'notification'])
  expect(await noticesOf(ben)).toMatchObject({ unread: 1, notifications: [{ reaction_id: reaction?.id }] })

  const toggle = (person: Person) =>
    person.send('PUT', `/api/flows/reaction/${bill}/${reaction?.id}/flow_detail`)
  await toggle(anna)
  expect((await read(ben, bill)).reactions).toMatchObject([{ user_ids: [ben.id] }])
  expect(await toldTo(ben)).toEqual(['billState'])
  await toggle(anna)
  expect((await read(ben, bill)).reactions).toMatchObject([{ user_ids: [ben.id, anna.id] }])
  await Promise.all([toggle(anna), toggle(ben)])
  expect((await read(ben, bill)).reactions).toEqual([])
  expect(await toggle(ben)).toMatchObject({ code: 404, msg: '表情已撤回' })
})

test('a bill that is saved as it was is no news', async () => {
  const { anna, ben } = await server.aPair()
  const bill = await billOf(anna)
  await toldTo(anna)
  expect((await ben.send('PUT', `/api/flows/${bill}`, aBill())).code).toBe(200)
  expect(await read(ben, bill)).toMatchObject({ action_uid: anna.id })
  expect(await toldTo(anna)).toEqual([])
  await ben.send('PUT', `/api/flows/${bill}`, aBill({ remark: '面' }))
  expect(await toldTo(anna)).toEqual(['billState'])
})

test('a bill that is gone takes no more words, and its notices go with it', async () => {
  const { anna, ben } = await server.aPair()
  const bill = await billOf(anna)
  await ben.send('POST', '/api/flows/comment', { id: bill, text: '好' })
  await anna.send('DELETE', `/api/flows/${bill}`)
  expect(await ben.send('GET', `/api/flows/${bill}`)).toEqual({ code: 404, data: null, msg: '' })
  const gone = { code: 404, msg: '账单不存在!' }
  expect(await ben.send('POST', '/api/flows/comment', { id: bill, text: '好' })).toMatchObject(gone)
  expect(await ben.send('POST', '/api/flows/reaction', { id: bill, emoji: '👍' })).toMatchObject(gone)
  expect(await noticesOf(anna)).toEqual({ unread: 0, notifications: [] })
})

test('notices end with the book that their bills are in', async () => {
  const { anna, ben } = await server.aPair()
  await ben.send('POST', '/api/flows/comment', { id: await billOf(anna), text: '好' })
  expect(await noticesOf(anna)).toMatchObject({ unread: 1 })
  await ben.send('DELETE', '/api/match')
  expect(await noticesOf(anna)).toEqual({ unread: 0, notifications: [] })
})

test('nobody reads or joins the talk of another pair', async () => {
  const { anna } = await server.aPair()
  const { anna: stranger } = await server.aPair()
  const bill = await billOf(anna)
  await anna.send('POST', '/api/flows/comment', { id: bill, text: '好' })
  await anna.send('POST', '/api/flows/reaction', { id: bill, emoji: '👍' })
  const before = await read(anna, bill)
  const [comment, reaction] = [before.comments[0]?.id, before.reactions[0]?.id]
  const own = await billOf(stranger)
  const calls: [string, string, object?][] = [
    ['GET', `/api/flows/${bill}`],
    ['POST', '/api/flows/comment', { id: bill, text: '好' }],
    ['DELETE', `/api/flows/comment/${bill}/${comment}`],
    ['DELETE', `/api/flows/comment/${own}/${comment}`],
    ['POST', '/api/flows/reaction', { id: bill, emoji: '👍' }],
    ['PUT', `/api/flows/reaction/${bill}/${reaction}/flow_list`],
    ['PUT', `/api/flows/reaction/${own}/${reaction}/flow_list`],
  ]
  for (const [method, path, body] of calls) {
    expect((await stranger.send(method, path, body)).code, `${method} ${path}`).toBeGreaterThanOrEqual(400)
  }
  expect(await read(anna, bill)).toEqual(before)
})

test('a transfer has an id among the bills and is read, but not changed or deleted as one', async () => {
  const { anna } = await server.aPair()
  const bill = await billOf(anna)
  const transfer = { flow_type: 'transfer', pair_id: null }
  await server.services.db.updateTable('bill').set(transfer).where('id', '=', bill).execute()
  expect((await anna.send('PUT', `/api/flows/${bill}`, aBill({ amount: 1 }))).code).toBe(400)
  expect((await anna.send('DELETE', `/api/flows/${bill}`)).code).toBe(400)
  expect(await read(anna, bill)).toMatchObject({ flow_type: 'transfer', amount: 1250 })
  expect((await anna.send('GET', '/api/flows?year=2026&month=12')).data).toMatchObject({ list: [] })
  expect((await anna.send('GET', '/api/flows/transfer?year=2026&month=12')).data).toMatchObject({
    total_expense: 0,
    list: [{ list: [{ id: bill }] }],
  })
})

test.each([
  ['/api/flows/comment', { text: '  ' }, '评论不能为空哦~'],
  ['/api/flows/comment', {}, '评论不能为空哦~'],
  ['/api/flows/reaction', { emoji: 'hello' }, '表情不正确'],
])('%s refuses %o', async (path, body, msg) => {
  const person = await server.aPerson()
  const id = await billOf(person)
  expect(await person.send('POST', path, { id, ...body })).toEqual({ code: 400, data: null, msg })
})
