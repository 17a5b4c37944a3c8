import type { IncomingMessage } from 'node:http'
import { setImmediate as nextRound } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noteArrival } from './arrivals'
import { beginInTurn, forget, remember } from './callers'

const callWith = (authorization?: string) => ({ headers: { authorization } }) as IncomingMessage

async function rounds(count: number) {
  for (let round = 0; round < count; round += 1) await nextRound()
}
// On a busy machine each round takes long, which would change who comes next, and when.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }))
afterEach(async () => {
  await rounds(3000)
  vi.useRealTimers()
})

test('connections that have come are let in before the next call begins: somebody may open a thousand at once', async () => {
  let begun = 0
  const begin = (time: number) => () => {
    begun += 1
    vi.advanceTimersByTime(time)
  }
  for (const time of [300, 0]) beginInTurn(callWith(), 'a stranger', begin(time))
  for (let round = 0; round < 1000; round += 1) {
    noteArrival()
    await nextRound()
  }
  expect(begun).toBe(1)
  await rounds(3)
  expect(begun).toBe(2)
})

test('one call begins in each round: people wait for no stranger, and strangers for no sender of many', async () => {
  remember('Bearer anna', 'anna')
  const begun: string[] = []
  const add = (name: string, sender: string, authorization?: string) =>
    beginInTurn(callWith(authorization), sender, () => begun.push(name))
  for (let count = 1; count <= 300; count += 1) add(`flood ${count}`, 'a stranger', 'Bearer made up')
  add('new', 'another one')
  add('save', 'home', 'Bearer anna')
  expect(begun).toEqual(['flood 1'])
  await rounds(6)
  expect(begun.indexOf('new')).toBeLessThan(4)
  expect(begun.indexOf('save')).toBeLessThan(4)

  while (add('more', 'a stranger'));
  while (add('more', '2001:db8:0:7::/64'));
  expect(add('more', '2001:db8:0:8::/64')).toBe(false)
  expect(add('next save', 'home', 'Bearer anna')).toBe(true)
  expect(add('first save since the start', 'home', 'Bearer ben')).toBe(true)
})

test('an old phone whose sign-in has ended takes no turn of its person', async () => {
  const begun: string[] = []
  const add = (name: string, sender: string, authorization: string) =>
    beginInTurn(callWith(authorization), sender, () => begun.push(name))
  remember('Bearer old phone', 7)
  forget(7)
  remember('Bearer new phone', 7)
  for (let count = 1; count <= 100; count += 1) add('old', 'elsewhere', 'Bearer old phone')
  add('save', 'home', 'Bearer new phone')
  await rounds(6)
  expect(begun.indexOf('save')).toBeLessThan(4)
})

test('whoever has hundreds of accounts keeps nobody elsewhere waiting', async () => {
  const begun: string[] = []
  const add = (name: string, address: string) => {
    remember(`Bearer ${name}`, name)
    beginInTurn(callWith(`Bearer ${name}`), address, () => {
      begun.push(name)
      vi.advanceTimersByTime(1)
    })
  }
  for (let count = 1; count <= 300; count += 1) add(`account ${count}`, 'a stranger')
  add('carla', 'elsewhere')
  await rounds(30)
  expect(begun).toContain('carla')
})

test('calls from ever new networks are refused before all time goes into looking for the next one; people go on', async () => {
  const ask = (sender: string, authorization?: string) =>
    new Promise<boolean>((tell) => {
      if (!beginInTurn(callWith(authorization), sender, () => tell(true))) tell(false)
    })
  remember('Bearer anna', 'anna')
  const strangers = Array.from({ length: 6000 }, (_, index) => ask(`network ${index}`))
  expect(await ask('home', 'Bearer anna')).toBe(true)
  expect((await Promise.all(strangers)).filter(Boolean).length).toBeLessThan(5100)
  expect(await ask('another network')).toBe(true)
})
