import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { feedbackCategories, questionGroups } from '../../core/settingsFile/helpContent'
import { type Person, startTestServer, type TestServer } from '../../testing'
import { closeAccount } from '../account/closeAccount'
import { hideAttachments } from './hideAttachments'
import { feedbackOf, replyToFeedback } from './store'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ anna, ben } = await server.aPair())
})
afterAll(() => server.stop())

const aReport = (person: Person, changes: object = {}) => ({
  biz: 'fenmo',
  user_id: String(person.id),
  desc: ' 账单不见了 ',
  feedback_type: 'bug',
  date: '2026-12-30 12:30 左右',
  category: '账单',
  version: '0.1.0',
  mobile: '--',
  ...changes,
})
const submit = (person: Person, changes?: object, headers?: object) =>
  person.send('POST', '/bug/submit', aReport(person, changes), headers)
const recordsOf = (person: Person) =>
  person.send<Record<string, unknown>[]>('GET', `/bug/fenmo/${person.id}/record`)
const lastOf = async (person: Person) => (await feedbackOf(server.services.db, person.id))[0]?.id ?? 0
const unread = async (person: Person) =>
  (await person.send('GET', `/bug/fenmo/${person.id}/reply/remind`)).data
const noticesOf = async (person: Person) =>
  (await person.send<{ system_message: object }>('GET', '/api/notifications')).data.system_message

test('a report comes back as it was sent, without files from elsewhere; answers count until they are read', async () => {
  const own = { url: `${server.address}/files/mx_sop/fenmo/1/5.png`, type: 'image' }
  const resources = [
    own,
    { url: 'http://elsewhere.test/files/a.png', type: 'image' },
    { url: 'x', type: 'video' },
  ]
  expect(await submit(anna, { resources })).toEqual({ code: 200, data: null, msg: '' })
  await submit(anna, {
    feedback_type: 'feedback',
    desc: '想要深色模式',
    date: undefined,
    category: undefined,
  })
  const [idea, fault] = (await recordsOf(anna)).data
  expect(fault).toMatchObject({
    biz: 'fenmo',
    desc: ' 账单不见了 ',
    date: '2026-12-30 12:30 左右',
    category: '账单',
    status: 1,
    resources: [own],
    feedback_type: 'bug',
  })
  expect(fault).not.toHaveProperty('reply')
  expect(idea).toMatchObject({ feedback_type: 'feedback', date: '', category: '', resources: [] })

  const cleo = await server.aPerson()
  await submit(cleo)
  const report = { id: await lastOf(anna), user_id: anna.id }
  const cleos = { id: await lastOf(cleo), user_id: cleo.id }
  await server.api.change(async (change, tell) => {
    await replyToFeedback(change, tell, report, '已经安排', '/files/reply.png')
    await replyToFeedback(change, tell, report, '下个版本见')
    await replyToFeedback(change, tell, cleos, '已修复')
  })
  expect([await unread(anna), await unread(cleo), await unread(ben)]).toEqual([2, 1, 0])
  expect(await noticesOf(anna)).toMatchObject({ unread: 2, notifications: [{ content: '下个版本见' }, {}] })
  expect((await recordsOf(anna)).data[0]?.reply).toEqual([
    {
      text: '已经安排',
      created_at: expect.any(String),
      resources: [{ url: `${server.address}/files/reply.png`, type: 'image' }],
    },
    { text: '下个版本见', created_at: expect.any(String), resources: [] },
  ])
  expect([await unread(anna), await unread(cleo)]).toEqual([0, 1])
  expect([await noticesOf(anna), await noticesOf(cleo)]).toMatchObject([{ unread: 0 }, { unread: 1 }])
})

test('a report whose answer got lost is stored once, also with other words by then', async () => {
  const headers = { 'X-Request-ID': 'again' }
  for (const desc of ['一', '一', '一二']) await submit(ben, { desc }, headers)
  expect((await recordsOf(ben)).data.map(({ desc }) => desc)).toEqual(['一二'])
})

test.each([
  [{ user_id: '' }, '只能使用自己的账号反馈'],
  [{ user_id: '1' }, '只能使用自己的账号反馈'],
  [{ biz: 'other' }, '未知的业务'],
  [{ feedback_type: 'praise' }, '未知的反馈类型'],
  [{ desc: '' }, '请输入描述'],
  [{ resources: Array(10).fill({ url: 'x', type: 'image' }) }, '最多上传9个文件'],
  [{ desc: 'x'.repeat(201) }, '文字过长'],
  [{ category: 'x'.repeat(201) }, '文字过长'],
  [{ desc: 'x'.repeat(2 ** 20) }, '请求内容过大'],
])('a report with %o is refused: %s', async (changes, msg) => {
  const cleo = await server.aPerson()
  expect(await submit(cleo, changes)).toMatchObject({ msg })
  expect((await recordsOf(cleo)).data).toEqual([])
})

test('nobody sends reports without end', async () => {
  const cleo = await server.aPerson()
  const sent = { kind: 'feedback', subject: String(cleo.id), size: 49, at: Date.now() }
  await server.services.db.insertInto('attempt').values(sent).execute()
  expect(await submit(cleo)).toMatchObject({ code: 200 })
  expect(await submit(cleo)).toMatchObject({ msg: '今天已经反馈很多次啦，请明天再来~' })
})

test('nobody reads what others have sent', async () => {
  for (const user of [anna.id, ''])
    for (const call of ['record', 'reply/remind'])
      expect(await ben.send('GET', `/bug/fenmo/${user}/${call}`)).toMatchObject({ code: 403, data: null })
  expect(await ben.send('GET', `/bug/other/${ben.id}/record`)).toMatchObject({ msg: '未知的业务' })
  expect(await server.call('POST', '/bug/submit', { body: aReport(anna) })).toMatchObject({ code: 401 })
  expect(await server.call('POST', '/bug/submit', { token: ben.token, body: '{' })).toMatchObject({
    msg: '请求内容无法读取',
  })
})

test('questions come in their order, without those that rest; categories are named once', async () => {
  const question = { title: '一', link: '/tumo_app/a.html', version: '', sort: 2, active: true }
  const questions = [
    question,
    { ...question, title: '二', link: '/home?tab=4', sort: 1 },
    { ...question, title: '三', active: false },
  ]
  const groups = [
    { name: '后', sort: 5, questions: [] },
    { name: '先', sort: 1, questions },
  ]
  const { settingsFile } = server.services
  const told = { ...settingsFile.read(), questions: groups, feedbackCategories: ['账单'] }
  const read = vi.spyOn(settingsFile, 'read').mockReturnValue(told)
  const { data } = await anna.send<{
    list: { name: string; questions: { title: string; link: string }[] }[]
  }>('GET', '/feedback/question?biz=fenmo&version=0.1.0')
  expect(data.list.map(({ name }) => name)).toEqual(['先', '后'])
  expect(data.list[0]?.questions).toMatchObject([
    { title: '二', link: '/home?tab=4' },
    { title: '一', link: 'http://site.test/tumo_app/a.html' },
  ])
  expect((await anna.send('GET', '/bug/fenmo/category')).data).toEqual([{ biz: 'fenmo', name: '账单' }])
  read.mockRestore()
  expect(questionGroups.safeParse([...groups, ...groups]).success).toBe(false)
  expect(feedbackCategories.safeParse(['账单', '账单']).success).toBe(false)
})

test('reports go with the account', async () => {
  const { db } = server.services
  const cleo = await server.aPerson()
  await submit(cleo)
  const id = await lastOf(cleo)
  await server.api.change(async (change, tell) => {
    await replyToFeedback(change, tell, { id, user_id: cleo.id }, '收到')
    await closeAccount(change, cleo.id)
  })
  const replies = db.selectFrom('feedback_reply').selectAll().where('feedback_id', '=', id)
  expect([await feedbackOf(db, cleo.id), await replies.execute()]).toEqual([[], []])
})

test('files that were sent under names that can be guessed get others, and stay with their report', async () => {
  const { filesFolder } = server.services
  const dora = await server.aPerson()
  const [key, frame, answer] = [
    '1798766374248.mp4',
    '1798766374248.mp4.frame.jpg',
    'reply-1798766374248.png',
  ].map((name) => `mx_sop/fenmo/${dora.id}/${name}`) as [string, string, string]
  mkdirSync(join(filesFolder, `mx_sop/fenmo/${dora.id}`), { recursive: true })
  for (const file of [key, frame, answer]) writeFileSync(join(filesFolder, file), file)
  // Somebody's own making stops nothing.
  writeFileSync(join(filesFolder, `mx_sop/fenmo/${dora.id}/1798766374247.${'a'.repeat(240)}`), '')
  await submit(dora, { resources: [{ url: `${server.address}/files/${key}`, type: 'video' }] })
  const report = { id: await lastOf(dora), user_id: dora.id }
  await server.api.change((change, tell) => replyToFeedback(change, tell, report, '', `/files/${answer}`))
  for (const _ of ['once', 'again']) await hideAttachments(server.services)
  const path = `/bug/fenmo/${dora.id}/record`
  type Shown = { resources: { url: string }[] }
  const { data } = await dora.send<(Shown & { reply: Shown[] })[]>('GET', path)
  const [url = '', picture = ''] = [data[0], data[0]?.reply[0]].map((shown) => shown?.resources[0]?.url)
  expect(url).toMatch(/\/1798766374248_[0-9a-f-]{36}\.mp4$/)
  const contentOf = (address: string) =>
    readFileSync(join(filesFolder, new URL(address).pathname.slice('/files/'.length)), 'utf8')
  expect([url, `${url}.frame.jpg`, picture].map(contentOf)).toEqual([key, frame, answer])
  expect([key, frame, answer].some((file) => existsSync(join(filesFolder, file)))).toBe(false)
})
