import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setBuildSettings } from '../../core/manifest'
import { mqService } from './MQService'

/** What the queue does with each login. */
let answers: ('refused' | 'silent' | 'let in')[]
const connections: Connection[] = []

/** One connection to the queue, as the library has it. */
class Connection extends EventEmitter {
  connected = false
  readonly followed: string[] = []
  readonly published: string[] = []

  constructor(readonly username: string) {
    super()
    connections.push(this)
    const answer = answers.shift() ?? 'let in'
    if (answer === 'let in') setTimeout(() => this.open())
    if (answer === 'refused')
      setTimeout(() => this.emit('error', Object.assign(new Error('refused'), { code: 4 })))
  }

  open() {
    this.connected = true
    this.emit('connect')
  }

  lose() {
    this.connected = false
    this.followed.length = 0
    this.emit('close')
  }

  subscribe(topic: string, _options: object, done: (error: Error | null) => void) {
    this.followed.push(topic)
    done(null)
  }

  unsubscribe(topic: string) {
    this.followed.splice(this.followed.indexOf(topic), 1)
  }

  publish(topic: string, text: string) {
    this.published.push(`${topic} ${text}`)
  }

  end() {
    this.connected = false
    this.emit('end')
  }

  brings(topic: string, text: string) {
    this.emit('message', topic, new TextEncoder().encode(text))
    return vi.advanceTimersByTimeAsync(0)
  }
}
vi.mock('mqtt', () => ({
  connect: (_url: string, { username }: { username: string }) => new Connection(username),
}))

beforeEach(() => {
  vi.useFakeTimers()
  answers = []
  connections.length = 0
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  mqService().initMQService()
})
afterEach(() => vi.useRealTimers())

const usersTried = () => connections.map(({ username }) => username)

test('a login tries again until the queue lets it in, one at a time', async () => {
  answers = ['refused', 'refused']
  void mqService().loginMQ(1, 'token')
  await vi.advanceTimersByTimeAsync(2999)
  expect(connections).toHaveLength(1)
  void mqService().loginMQ(1, 'token')
  await vi.advanceTimersByTimeAsync(25_000)
  expect(usersTried()).toEqual(['fenmo_1', 'fenmo_1', 'fenmo_1'])
  expect(connections[2]?.followed).toEqual(['tumo/log/1', 'tumo/1'])
})

test.each(['refused', 'silent'] as const)(
  'whoever signs out while the queue is %s stays out, and the next user gets in',
  async (answer) => {
    answers = [answer]
    void mqService().loginMQ(1, 'token')
    await vi.advanceTimersByTimeAsync(100)
    mqService().setPairTopicSubscription(7, true)
    mqService().logoutMq()
    void mqService().loginMQ(2, 'token')
    await vi.advanceTimersByTimeAsync(60_000)
    expect(usersTried()).toEqual(['fenmo_1', 'fenmo_2'])
    expect(connections[1]?.followed).toEqual(['tumo/log/2', 'tumo/2'])
  },
)

test('a topic has one handler however often it is followed, and one that was left stays left', async () => {
  const heard = vi.fn()
  mqService().addMessageListener(() => {
    throw new Error('broken')
  }, 'broken')
  mqService().addMessageListener(({ msg_id }) => heard(msg_id), 'test')
  void mqService().loginMQ(1, 'token')
  await vi.advanceTimersByTimeAsync(0)
  const [connection] = connections
  for (const pair of [0, 7, 7, 8]) mqService().setPairTopicSubscription(pair, true)
  const message = (id: string) => JSON.stringify({ msg_type: 2, msg_id: id, data: {} })
  await connection?.brings('tumo/pair/7', message('a'))
  await connection?.brings('tumo/pair/7', message('a'))
  await connection?.brings('tumo/pair/8', message('b'))
  expect(heard.mock.calls).toEqual([['a'], ['b']])
  expect(connection?.published).toEqual(['tumo/pair/7 ', 'tumo/pair/7 ', 'tumo/pair/8 '])

  connection?.lose()
  mqService().setPairTopicSubscription(7, false)
  connection?.open()
  expect(connection?.followed).toEqual(['tumo/log/1', 'tumo/1', 'tumo/pair/8'])
})

test('what is published without a connection goes out once, in its order', async () => {
  for (const partner of [3, 4]) mqService().sendUnbindNotice(partner)
  void mqService().loginMQ(1, 'token')
  await vi.advanceTimersByTimeAsync(0)
  const [connection] = connections
  connection?.lose()
  connection?.open()
  const notice = (topic: string) => expect.stringContaining(`${topic} {"msg_type":2,`)
  expect(connection?.published).toEqual([notice('tumo/3'), notice('tumo/4')])
})
