import { mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../../testing'
import { lastReports } from './store'

const folder = mkdtempSync(join(tmpdir(), 'pocket-'))
const file = join(folder, 'settings.json')
let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ dataFolder: folder })
})
afterAll(async () => {
  await server.stop()
  rmSync(folder, { recursive: true })
})

function changeSettings(change: object): void {
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), ...change }))
}

const parameters = async () => (await server.call('GET', '/config/get?biz=fenmo')).data

test('a changed settings file counts at once, a broken one not at all', async () => {
  changeSettings({ onlineParameters: { contact_us: 'here' } })
  expect(await parameters()).toEqual({ contact_us: 'here' })
  const good = readFileSync(file, 'utf8')
  for (const broken of ['{"onlineParameters":', good.replace('"contact_us":"here"', ''), '{}']) {
    writeFileSync(file, broken)
    expect(await parameters()).toEqual({ contact_us: 'here' })
  }
  writeFileSync(file, good)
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
  const activate = (experiment_name: string, decision_id = String(anna.id)) =>
    anna.send('POST', '/api/experiments/activate', { experiment_name, decision_id })
  const variant = (weight: number, way: string) => ({ weight, result: { way } })
  changeSettings({ experiments: { prompt: { A: variant(1, 'short'), B: variant(0, 'long') } } })
  expect((await activate('prompt')).data).toEqual({ result: { way: 'short' } })
  changeSettings({ experiments: { prompt: { A: variant(0, 'short'), B: variant(1, 'long') } } })
  expect((await activate('prompt')).data).toEqual({ result: { way: 'short' } })
  expect((await activate('unknown')).data).toEqual({ result: {} })
  expect((await activate('prompt', String(ben.id))).code).toBe(403)
})

test('a batch that comes twice counts once', async () => {
  const record = { id: 'r1', kind: 'track', device_id: 'd1', content: { ev: 'home_ck' } }
  for (const records of [[record], [record, { ...record, id: 'r2' }]])
    expect((await server.call('POST', '/api/v2/poke/events', { body: { records } })).code).toBe(200)
  expect(await lastReports(server.services.db, 'track', 10)).toMatchObject([{ id: 'r1' }, { id: 'r2' }])
})

test('a log request reaches its user alone and stays open until the logs have come', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const { db } = server.services
  const openLive = async ({ token }: { token: string }) => {
    const headers = { Authorization: `Bearer ${token}` }
    const stream = (await fetch(`${server.address}/live`, { headers })).body
    const reader = stream?.pipeThrough(new TextDecoderStream()).getReader()
    let text = ''
    return {
      async hearsLogRequest() {
        while (!text.includes('logRequest')) text += (await reader?.read())?.value
        return text
      },
      close: () => reader?.cancel(),
    }
  }
  const log = (uid: number, id: string) => ({ id, device_id: 'd', uid, fromMQ: true, text: 'line' })
  const notice = () =>
    anna.send('POST', '/api/phone/log_notice', { msg_type: 'text', content: { text: '日志上传了' } })
  const heard: string[] = []
  const bot = createServer((request, response) => {
    request.on('data', (text) => heard.push(String(text)))
    request.on('end', () => response.end())
  }).listen(0)
  changeSettings({ botAddress: `http://127.0.0.1:${(bot.address() as AddressInfo).port}/hook` })

  expect((await notice()).code).toBe(403)
  const running = await openLive(anna)
  await db.insertInto('log_request').values({ user_id: anna.id, reason: '闪退' }).execute()
  const later = await openLive(anna)
  for (const phone of [running, later])
    expect(await phone.hearsLogRequest()).toContain('{"logRequest":"闪退"}')

  expect((await ben.send('POST', '/api/phone/logs', log(anna.id, 'l1'))).code).toBe(403)
  expect((await anna.send('POST', '/api/phone/logs', log(anna.id, 'l2'))).code).toBe(200)
  expect(await lastReports(db, 'log', 10)).toMatchObject([{ id: 'l2', user_id: anna.id }])
  const open = db.selectFrom('log_request').select('id').where('answered_at', 'is', null)
  expect(await open.execute()).toEqual([])

  expect([(await notice()).code, (await notice()).code]).toEqual([200, 403])
  expect(heard).toEqual([expect.stringContaining('日志上传了')])
  for (const phone of [running, later]) await phone.close()
  bot.close()
})

test('an install report is answered as the settings say, without a sign-in', async () => {
  changeSettings({ installStatus: 'activated' })
  const report = (body: object) => server.call('POST', '/api/device/report', { body })
  expect((await report({ device_id: 'd1', oaid: 'o' })).data).toEqual({ status: 'activated' })
  expect((await report({ oaid: 'o' })).code).toBe(400)
})
