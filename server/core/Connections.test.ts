import { Duplex } from 'node:stream'
import { afterEach, expect, test, vi } from 'vitest'
import { Connections } from './Connections'
import { Turns } from './Turns'

afterEach(() => vi.useRealTimers())

const open = (connections: Connections, userId: number, sendNew = async () => {}, end = () => {}) =>
  connections.add({ userId, tokenHash: '', socket: new Duplex(), sendNew, fail: end, end, signOut: end })

test('others come between the news for many connections, and each hears once of all that has come', async () => {
  const connections = new Connections()
  let sent = 0
  const sendNew = async () => {
    sent += 1
    for (const end = performance.now() + 2; performance.now() < end; );
  }
  const leave = await Promise.all(Array.from({ length: 30 }, () => open(connections, 1, sendNew)))
  sent = 0
  let rounds = 0
  const count = () => {
    rounds += 1
    if (sent < 30) setImmediate(count)
  }
  count()
  await Promise.all([connections.deliver([1]), connections.deliver([1])])
  expect(rounds).toBeGreaterThan(5)
  expect(sent).toBe(30)
  await connections.deliver([1])
  expect(sent).toBe(60)
  for (const end of leave) end()
})

test('what others have to be told takes nobody’s turn', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const turns = new Turns({ waiting: 1 })
  const take = (ms: number) => async () => void vi.advanceTimersByTime(ms)
  const connections = new Connections()
  const leave = await Promise.all(Array.from({ length: 10 }, () => open(connections, 1, take(20))))
  const [ben, anna, carl] = [31, 32, 33]
  await turns.take(ben, take(5))
  const told = connections.deliver([1])
  for (let calls = 0; calls < 3; calls += 1) await turns.take(anna, take(0))
  await told
  const begun: number[] = []
  await Promise.all([carl, ben, anna].map((one) => turns.take(one, async () => void begun.push(one))))
  expect(begun).toEqual([carl, anna, ben])
  for (const end of leave) end()
})

test('whoever opens ever more connections loses the first ones, and nobody else does', async () => {
  const connections = new Connections()
  const ended: string[] = []
  const openAs = (userId: number, name: string) =>
    open(connections, userId, undefined, () => void ended.push(name))
  const leave = [await openAs(1, 'anna')]
  for (let count = 1; count <= 32; count += 1) leave.push(await openAs(2, `stranger ${count}`))
  expect(ended).toEqual(['stranger 1', 'stranger 2'])
  for (const end of leave) end()
})
