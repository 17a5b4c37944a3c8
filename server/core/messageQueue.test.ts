import { setTimeout as sleep } from 'node:timers/promises'
import { connect, type MqttClient } from 'mqtt'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { unbindNotice } from '../../shared/records/queueMessage'
import { type Person, startTestServer, type TestServer } from '../testing'
import { inRound, type Waiting } from './rounds'

vi.mock('./rounds', async (load) => {
  const rounds = await load<typeof import('./rounds')>()
  return { ...rounds, inRound: vi.fn(rounds.inRound) }
})

let server: TestServer
const clients: MqttClient[] = []
beforeAll(async () => {
  server = await startTestServer()
})
afterEach(() => {
  for (const client of clients.splice(0)) client.end(true)
})
afterAll(() => server.stop())

/** A phone at the queue, and what it has heard. */
async function phoneOf(
  { id, token }: Person,
  { username = `fenmo_${id}`, topics = ['tumo', 'tumo/log'], clientId = 'the same for everybody' } = {},
) {
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/mqtt`, 'mqtt')
  const client = connect(server.address.replace('http', 'ws'), {
    createWebsocket: () => socket,
    clientId,
    username,
    password: token,
    reconnectPeriod: 0,
  })
  clients.push(client)
  const heard: string[] = []
  client.on('message', (topic, payload) => heard.push(`${topic} ${payload}`))
  await new Promise<void>((done, fail) => client.once('connect', () => done()).once('error', fail))
  const follow = (topic: string) => client.subscribeAsync(topic, { qos: 1 })
  const publish = (topic: string, text: string) => client.publishAsync(topic, text, { qos: 1, retain: true })
  for (const topic of topics) await follow(`${topic}/${id}`)
  return { client, socket, heard, follow, publish }
}

const askForLogs = ({ id }: Person, reason: string) =>
  server.services.db.insertInto('log_request').values({ user_id: id, reason }).execute()

const isClosed = (client: MqttClient) => vi.waitFor(() => expect(client.connected).toBe(false))

test('a log request comes again at each login until it is answered, also when the phone has taken it away', async () => {
  const anna = await server.aPerson()
  const [running, other] = [await phoneOf(anna), await phoneOf(await server.aPerson())]
  await askForLogs(anna, '闪退')
  const told = `tumo/log/${anna.id} 闪退`
  await vi.waitFor(() => expect(running.heard).toEqual([told]))
  await running.publish(`tumo/log/${anna.id}`, '')

  const [later, latecomer] = [await phoneOf(anna), await phoneOf(await server.aPerson())]
  await vi.waitFor(() => expect(later.heard).toEqual([told]))
  const answer = { answered_at: Date.now() }
  await server.services.db.updateTable('log_request').set(answer).execute()
  const last = await phoneOf(anna)
  await last.publish(`tumo/log/${anna.id}`, '')
  await vi.waitFor(() => expect(last.heard).toContain(`tumo/log/${anna.id} `))
  expect(last.heard).not.toContain(told)
  expect([other.heard, latecomer.heard]).toEqual([[], []])
})

test('nobody gets in as somebody else, and a sign-out ends the connection', async () => {
  const [anna, carla] = [await server.aPerson(), await server.aPerson()]
  await expect(phoneOf(carla, { username: `fenmo_${anna.id}` })).rejects.toMatchObject({ code: 4 })
  await expect(phoneOf({ ...anna, token: '' })).rejects.toMatchObject({ code: 4 })
  const [annas, carlas] = [await phoneOf(anna), await phoneOf(carla)]
  await server.call('POST', '/logout', { token: anna.token })
  await isClosed(annas.client)
  expect(carlas.client.connected).toBe(true)
  await expect(phoneOf(anna)).rejects.toMatchObject({ code: 4 })
})

test('only the own topics can be followed, and only a former partner hears of the end', async () => {
  const { anna, ben } = await server.aPair()
  const carla = await server.aPerson()
  const [annas, bens, carlas] = [await phoneOf(anna), await phoneOf(ben), await phoneOf(carla)]
  const [{ id: pairId = 0 } = {}] = await server.services.db.selectFrom('pair').select('id').execute()
  expect(await annas.follow(`tumo/pair/${pairId}`)).toMatchObject([{ qos: 1 }])
  for (const topic of [`tumo/${anna.id}`, `tumo/log/${anna.id}`, `tumo/pair/${pairId}`, 'tumo/#', '#'])
    await expect(carlas.follow(topic)).rejects.toThrow()

  await anna.send('DELETE', '/api/match')
  const notice = JSON.stringify(unbindNotice())
  await carlas.publish(`tumo/log/${anna.id}`, '交出日志')
  for (const { id } of [anna, ben]) await carlas.publish(`tumo/${id}`, notice)
  await annas.publish(`tumo/${ben.id}`, '{"msg_type":2,"data":{"matched":true}}')
  await annas.publish(`tumo/${ben.id}`, notice)
  await vi.waitFor(() => expect(bens.heard).toContain(`tumo/${ben.id} ${notice}`))
  expect(bens.heard).toHaveLength(1)
  expect(annas.heard).toEqual([])
})

test('a phone that floods the queue is cut off, also with what it may send', async () => {
  const [anna, carla] = [await server.aPerson(), await server.aPerson()]
  for (const text of ['交出日志', '']) {
    const phone = await phoneOf(carla)
    const topic = `tumo/${text ? anna.id : carla.id}`
    for (let count = 0; count < 1000; count += 1) phone.client.publish(topic, text)
    await isClosed(phone.client)
  }
})

test('whoever reads nothing keeps the queue from nobody else', async () => {
  const { anna, ben } = await server.aPair()
  const carla = await server.aPerson()
  const [annas, bens] = [await phoneOf(anna), await phoneOf(ben)]
  const [deaf, talking] = [await phoneOf(carla), await phoneOf(carla, { topics: [], clientId: 'another' })]
  deaf.socket.pause()
  // More than a connection holds by itself.
  await askForLogs(carla, 'x'.repeat(30_000_000))
  void server.services.connections.deliver([carla.id])
  await sleep(500)
  for (let count = 0; count < 150; count += 1) talking.client.publish(`tumo/${carla.id}`, '')
  await sleep(500)
  const notice = JSON.stringify(unbindNotice())
  bens.client.publish(`tumo/${anna.id}`, notice)
  await vi.waitFor(() => expect(annas.heard).toEqual([`tumo/${anna.id} ${notice}`]))
})

test('whatever somebody sends waits for its turn, also what needs no permission', async () => {
  const carla = await server.aPerson()
  const { client } = await phoneOf(carla)
  const carryOut = vi.mocked(inRound).getMockImplementation() as typeof inRound
  const held: Waiting[] = []
  vi.mocked(inRound).mockImplementation((one) =>
    one.person === carla.id ? void held.push(one) : carryOut(one),
  )
  const answer = client.unsubscribeAsync('nothing').then(() => 'answered')
  expect(await Promise.race([answer, sleep(300)])).toBeUndefined()
  vi.mocked(inRound).mockImplementation(carryOut)
  for (const one of held) carryOut(one)
  expect(await answer).toBe('answered')
})

test('whoever announces 256 MB is cut off before they come, also without a sign-in', async () => {
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/mqtt`, 'mqtt')
  const closed = new Promise((done) => socket.once('close', done))
  for (const byte of [0x82, 0xff, 0xff, 0xff, 0x7f])
    socket.on('error', () => {}).once('open', () => socket.send(Buffer.from([byte])))
  await closed
})

test('a former partner tells of the end a few times, in few words', async () => {
  const { anna, ben } = await server.aPair()
  const [annas, bens] = [await phoneOf(anna), await phoneOf(ben)]
  await anna.send('DELETE', '/api/match')
  const topic = `tumo/${ben.id}`
  await annas.publish(topic, JSON.stringify({ ...unbindNotice(), msg_id: 'x'.repeat(1000) }))
  for (let count = 0; count < 25; count += 1) await annas.publish(topic, JSON.stringify(unbindNotice()))
  expect(bens.heard).toHaveLength(20)
})
