import { randomBytes } from 'node:crypto'
import {
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { SettingsFile } from '../../core/settingsFile/SettingsFile'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { followFeatures } from '../home/followFeatures'
import { forgetOldReports, lastReports, reportKeeper } from './store'

const folder = mkdtempSync(join(tmpdir(), 'pocket-'))
const file = join(folder, 'settings.json')
let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ dataFolder: folder, isBehindProxy: true })
})
afterAll(async () => {
  await server.stop()
  rmSync(folder, { recursive: true })
})

function changeSettings(change: object): void {
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), ...change }))
}

const aLog = (id: string, text: string) => ({
  id,
  device_id: 'd',
  gzip: gzipSync(text).toString('base64'),
})

const parameters = async () => (await server.call('GET', '/config/get?biz=fenmo')).data

test('a changed settings file counts at once, a broken one not at all', async () => {
  changeSettings({ onlineParameters: { contact_us: 'here' } })
  expect(await parameters()).toMatchObject({ contact_us: 'here' })
  const good = readFileSync(file, 'utf8')
  for (const broken of ['{"onlineParameters":', good.replace('"contact_us":"here"', '')]) {
    writeFileSync(file, broken)
    expect(await parameters()).toMatchObject({ contact_us: 'here' })
  }
  const [lines, afterRestart] = [[] as string[], (line: string) => lines.push(line)]
  expect(new SettingsFile(folder, afterRestart).read().onlineParameters).toEqual({ contact_us: 'here' })
  expect(lines).toEqual([expect.stringContaining('the last good settings stay')])
  writeFileSync(file, `\ufeff${good}`)
  expect(await parameters()).toMatchObject({ contact_us: 'here' })
  writeFileSync(file, good)
})

test('the home page shows what the settings file lists, and every signed-in app hears of new shortcuts', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const tellFeatures = followFeatures(server.api)
  const entries = async () =>
    (await anna.send<{ list: Record<string, unknown>[] }>('GET', '/feature/list')).data.list
  const told = async () => {
    await tellFeatures()
    const messages = await server.services.db.selectFrom('live_message').select(['user_id', 'text']).execute()
    return messages.filter(({ text }) => text.includes('"type":17')).map(({ user_id }) => user_id)
  }
  expect((await entries()).map(({ name, is_show }) => [name, is_show])).toContainEqual(['预算管理', true])
  expect((await anna.send('GET', '/banner/list')).data).toHaveLength(2)

  const entry = { id: 7, name: '报表', icon: 'star.svg', route: '/home?tab=3', tracking_name: 'chart_ck' }
  changeSettings({ features: [entry] })
  const shown = { ...entry, is_show: true, icon: `${server.address}/icons/star.svg` }
  expect(await entries()).toMatchObject([shown])
  expect(await told()).toEqual(expect.arrayContaining([anna.id, ben.id]))
  const { length } = await told()

  const { tracking_name: _, ...untracked } = entry
  const leadingNowhere = { ...entry, route: '' }
  for (const broken of [[untracked], [leadingNowhere], [entry, entry]]) {
    changeSettings({ features: broken })
    expect(await entries()).toMatchObject([shown])
  }
  expect(await told()).toHaveLength(length)
  changeSettings({ features: undefined })
  expect((await entries()).length).toBeGreaterThan(1)
})

test("whoever saves a bill needn't wait until thousands have heard of new features", async () => {
  const { db } = server.services
  const anna = await server.aPerson()
  const tellFeatures = followFeatures(server.api)
  const name = { nickname: '', registered_at: '2026-12-30 09:00:00' }
  const many = await db
    .insertInto('user')
    .values(Array.from({ length: 4000 }, () => name))
    .returning('id')
    .execute()
  const signIns = many.map(({ id }) => ({
    token_hash: `of ${id}`,
    user_id: id,
    started_at: name.registered_at,
    ended_at: null,
  }))
  await db.insertInto('session').values(signIns).execute()
  const countTold = async () => {
    const last = db.selectFrom('live_message').select('user_id').distinct()
    return (await last.where('user_id', '>=', many[0]?.id ?? 0).execute()).length
  }
  // The first bill takes longer than all the telling.
  await anna.send('POST', '/api/flows', aBill())
  changeSettings({ features: [] })
  let isTold = false
  const telling = tellFeatures().then(() => {
    isTold = true
  })
  const toldWhenSaved: number[] = []
  while (!isTold) {
    await anna.send('POST', '/api/flows', aBill())
    toldWhenSaved.push(await countTold())
  }
  await telling
  expect(toldWhenSaved.filter((count) => count > 0 && count < many.length)).not.toHaveLength(0)
  expect(await countTold()).toBe(many.length)
  changeSettings({ features: undefined })
})

test.each([
  ['0.9.5', true],
  ['0.10', false],
  ['0.10.0', false],
  ['0.10.1', false],
  ['1.0', false],
  [undefined, true],
])('a phone with version %s is offered 0.10: %s', async (appv, isOffered) => {
  const offer = { version: '0.10', content: '更快了', android_link: 'http://pocket.test/app' }
  changeSettings({ upgrade: offer })
  const { data } = await server.call('POST', '/api/strategies', { body: appv && { appv } })
  if (isOffered) expect(data).toMatchObject({ ...offer, pop_windows: 'optional' })
  else expect(data).toBeNull()
})

test('an offer that has become urgent is another one, and none is none', async () => {
  const offer = { version: '9', content: '更快了', android_link: 'http://pocket.test/app' }
  const idOf = async (upgrade: object | null) => {
    changeSettings({ upgrade })
    const { data } = await server.call('POST', '/api/strategies', { body: {} })
    return (data as { id: string } | null)?.id
  }
  expect(await idOf({ ...offer, pop_windows: 'force' })).not.toBe(await idOf(offer))
  expect(await idOf(null)).toBeUndefined()
})

test('frequency rules are sent when they are newer than those of the phone', async () => {
  const list = [{ poke_type: 'track', name: 'home_ck', rule: 'once_per_day' }]
  changeSettings({ frequencyRules: { default_track_rule: 'always', default_user_set_rule: 'always', list } })
  utimesSync(file, 1_900_000_000, 1_900_000_000)
  const rules = async (timestamp: number) =>
    (await server.call('GET', `/api/frequency_rules/fenmo?timestamp=${timestamp}`)).data
  expect(await rules(0)).toMatchObject({ list, timestamp: 1_900_000_000_000 })
  expect(await rules(1_900_000_000_000)).toBeNull()
})

test('a user keeps the variant of an experiment, and gets one only for oneself', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const activate = (experiment_name: string, decision_id = String(anna.id), person = anna) =>
    person.send('POST', '/api/experiments/activate', { experiment_name, decision_id })
  const variant = (weight: number, way: string) => ({ weight, result: { way } })
  changeSettings({ experiments: { prompt: { A: variant(1, 'short'), B: variant(0, 'long') } } })
  expect((await activate('prompt')).data).toEqual({ result: { way: 'short' } })
  changeSettings({ experiments: { prompt: { A: variant(0, 'short'), B: variant(1, 'long') } } })
  expect((await activate('prompt')).data).toEqual({ result: { way: 'short' } })
  expect((await activate('prompt', String(ben.id), ben)).data).toEqual({ result: { way: 'long' } })
  expect((await activate('unknown')).data).toEqual({ result: {} })
  expect((await activate('prompt', String(ben.id))).code).toBe(403)
  // A file that doesn't name them leaves the shipped ones as they are.
  const { data } = await activate('fenmo_renwu2_old')
  expect(data).toEqual({ result: { renwu_fanpai_old: expect.stringMatching(/^[AC]$/) } })
})

test('a batch that comes twice counts once', async () => {
  const record = { id: 'r1', kind: 'track', device_id: 'd1', content: { ev: 'home_ck' } }
  for (const records of [[record], [record, { ...record, id: 'r2' }]])
    expect((await server.call('POST', '/api/v2/poke/events', { body: { records } })).code).toBe(200)
  expect(await lastReports(server.services.db, 'track', 10)).toMatchObject([{ id: 'r1' }, { id: 'r2' }])
})

test("what phones have told makes room for newer reports, and for nobody else's", async () => {
  const { db } = server.services
  const { id: own } = await server.aPerson()
  const keep = reportKeeper(db, 2300)
  const report = (id: string, size: number, kind = 'auto') => {
    return { id, kind, device_id: '', content: 'x'.repeat(size), at: 0 }
  }
  await keep(own, [report('own', 200)])
  await keep(null, [report('failure', 300, 'error'), report('phone', 300, 'install')])
  for (const id of ['a', 'b', 'c', 'd', 'e']) await keep(null, [report(id, 300)])
  expect((await lastReports(db, 'auto', 10)).map(({ id }) => id)).toEqual(['own', 'c', 'd', 'e'])
  expect(await lastReports(db, 'error', 10)).toMatchObject([{ id: 'failure' }])
  await forgetOldReports(db)
  const kept = await db.selectFrom('phone_report').select('id').where('at', '=', 0).execute()
  expect(kept).toEqual([{ id: 'phone' }])
})

test('a log request stays open until the logs of its user have come', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const { db } = server.services
  const log = (uid: number, id: string, text = '一行') => ({ ...aLog(id, text), uid, fromMQ: true })
  const notice = () =>
    anna.send('POST', '/api/phone/log_notice', { msg_type: 'text', content: { text: '日志上传了' } })
  const heard: string[] = []
  const bot = createServer((request, response) => {
    request.on('data', (text) => heard.push(String(text)))
    request.on('end', () => response.end())
  }).listen(0)
  changeSettings({ botAddress: `http://127.0.0.1:${(bot.address() as AddressInfo).port}/hook` })

  const ask = ({ id }: Person) =>
    db.insertInto('log_request').values({ user_id: id, reason: '闪退' }).execute()
  await ask(ben)
  expect((await notice()).code).toBe(403)
  await ask(anna)

  expect((await ben.send('POST', '/api/phone/logs', log(anna.id, 'l1'))).code).toBe(403)
  const bomb = log(anna.id, 'l1', 'a'.repeat(11 * 1024 * 1024))
  expect((await anna.send('POST', '/api/phone/logs', bomb)).code).toBe(413)
  expect((await anna.send('POST', '/api/phone/logs', log(anna.id, 'l2'))).code).toBe(200)
  const [report, ...others] = await lastReports(db, 'log', 10)
  expect([report?.user_id, others]).toEqual([anna.id, []])
  expect(readFileSync(join(folder, report?.content ?? ''), 'utf8')).toBe('一行')
  const open = db.selectFrom('log_request').select('user_id').where('answered_at', 'is', null)
  expect(await open.execute()).toEqual([{ user_id: ben.id }])

  expect([(await notice()).code, (await notice()).code]).toEqual([200, 403])
  expect(heard).toEqual([expect.stringContaining('日志上传了')])
  bot.close()
})

test('somebody who is not signed in sends short logs, and the oldest of them make room', async () => {
  const send = (id: string, length: number, headers = {}) =>
    server.call('POST', '/api/phone/logs', { body: aLog(id, randomBytes(length).toString('hex')), headers })
  const { token } = await server.aPerson()
  expect((await send('long', 1_000_000)).code).toBe(413)
  expect((await send('long', 1_000_000, { Authorization: `Bearer ${token}` })).code).toBe(200)
  expect((await send('first', 1)).code).toBe(200)
  const logs = join(folder, 'logs', 'signed-out')
  truncateSync(join(logs, 'd_first.txt'), 50 * 1024 * 1024)
  expect((await send('second', 1)).code).toBe(200)
  expect(readdirSync(logs)).toEqual(['d_second.txt'])
  for (let count = 0; count < 250; count += 1) writeFileSync(join(logs, `empty-${count}`), '')
  expect((await send('third', 1)).code).toBe(200)
  expect(readdirSync(logs)).toHaveLength(200)
})

test('of logs that come at once the newest stay', async () => {
  const text = 'a'.repeat(10 * 1024 * 1024)
  const sent = Array.from({ length: 12 }, (_, index) => {
    const headers = { 'X-Forwarded-For': `192.0.2.${index}` }
    return server.call('POST', '/api/phone/logs', { body: aLog(`at-once-${index}`, text), headers })
  })
  // Where they take too much memory together, the largest are refused.
  await Promise.allSettled(sent)
  expect(readdirSync(join(folder, 'logs', 'signed-out'))).toHaveLength(5)
})

test('an install report is answered as the settings say, without a sign-in', async () => {
  changeSettings({ installStatus: 'activated' })
  const report = (body: object) => server.call('POST', '/api/device/report', { body })
  expect((await report({ device_id: 'd1', oaid: 'o' })).data).toEqual({ status: 'activated' })
  expect((await report({ oaid: 'o' })).code).toBe(400)
})
