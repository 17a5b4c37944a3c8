import type { IncomingMessage } from 'node:http'
import { setImmediate as nextRound } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { noteArrival } from './arrivals'
import { CallLine, remember } from './CallLine'

const callWith = (authorization?: string) => ({ headers: { authorization } }) as IncomingMessage

test('connections that have come are let in before the next call begins: somebody may open a thousand at once', async () => {
  const line = new CallLine()
  let begun = 0
  const workFor = (time: number) => {
    begun += 1
    for (const end = performance.now() + time; performance.now() < end; );
  }
  for (const time of [300, 0]) line.add(callWith(), 'a stranger', () => workFor(time))
  for (let round = 0; round < 20; round += 1) {
    noteArrival()
    await nextRound()
  }
  expect(begun).toBe(1)
  for (let round = 0; round < 3; round += 1) await nextRound()
  expect(begun).toBe(2)
})

test('one call begins in each round: people wait for no stranger, and strangers for no sender of many', async () => {
  remember('Bearer anna')
  const line = new CallLine()
  const begun: string[] = []
  const add = (name: string, sender: string, authorization?: string) =>
    line.add(callWith(authorization), sender, () => begun.push(name))
  for (let count = 1; count <= 300; count += 1) add(`flood ${count}`, 'a stranger', 'Bearer made up')
  add('new', 'another one')
  add('save', 'home', 'Bearer anna')
  expect(begun).toEqual(['flood 1'])
  for (let round = 0; round < 4; round += 1) await nextRound()
  expect(begun).toEqual(['flood 1', 'save', 'flood 2', 'new', 'flood 3'])

  while (add('more', 'a stranger'));
  while (add('more', '2001:db8:0:7::/64'));
  expect(add('more', '2001:db8:0:8::/64')).toBe(false)
  expect(add('next save', 'home', 'Bearer anna')).toBe(true)
  expect(add('first save since the start', 'home', 'Bearer ben')).toBe(true)
})

test('whoever has taken much of the server lately comes after all who have taken less', async () => {
  const line = new CallLine()
  const begun: string[] = []
  const add = (name: string) => line.add(callWith(`Bearer ${name}`), name, () => begun.push(name))
  const heavy = Array.from({ length: 20 }, (_, index) => `heavy ${index}`)
  for (const name of heavy) remember(`Bearer ${name}`)(80_000)
  remember('Bearer anna')(40_000)
  for (const name of [...heavy, 'anna']) add(name)
  for (let round = 0; round < 25; round += 1) await nextRound()
  expect(begun).toHaveLength(21)
  expect(begun.indexOf('anna')).toBe(1)
})

test('whoever has hundreds of accounts keeps nobody elsewhere waiting', async () => {
  const line = new CallLine()
  const begun: string[] = []
  const add = (name: string, address: string) => {
    remember(`Bearer ${name}`)
    line.add(callWith(`Bearer ${name}`), address, () => begun.push(name))
  }
  for (let count = 1; count <= 300; count += 1) add(`account ${count}`, 'a stranger')
  add('anna', 'home')
  for (let round = 0; round < 3; round += 1) await nextRound()
  expect(begun).toContain('anna')
})

test('also whoever has taken most comes, while others go on calling', async () => {
  const line = new CallLine()
  let isHeard = false
  remember('Bearer busy anna')(80_000)
  const call = (name: string) =>
    line.add(callWith(`Bearer ${name}`), 'home', () => void (isHeard || call(name)))
  for (const name of ['1', '2', '3']) {
    remember(`Bearer ${name}`)(20_000)
    call(name)
  }
  line.add(callWith('Bearer busy anna'), 'home', () => {
    isHeard = true
  })
  for (let round = 0; round < 400 && !isHeard; round += 1) await nextRound()
  expect(isHeard).toBe(true)
})
