import { expect, test, vi } from 'vitest'
import { Turns } from './Turns'

const [anna, stranger] = [1, 2]

/** Notes what begins, and ends it when told. */
function work() {
  const begun: string[] = []
  const ends: (() => void)[] = []
  const piece = (name: string) => () => {
    begun.push(name)
    return new Promise<void>((end) => ends.push(end))
  }
  const endNext = async () => {
    ends.shift()?.()
    await new Promise(setImmediate)
    await new Promise(setImmediate)
  }
  return { begun, piece, endNext }
}

test('whoever comes next waits for one piece of work, not for all that somebody else has asked for', async () => {
  const turns = new Turns({ all: 1, waiting: 3 })
  const { begun, piece, endNext } = work()
  for (const name of ['a', 'b', 'c', 'd']) void turns.take(stranger, piece(name))
  await expect(turns.take(stranger, piece('too much'))).rejects.toMatchObject({ code: 503 })
  for (const name of ['1', '2']) void turns.take(anna, piece(name))
  for (let count = 0; count < 6; count += 1) await endNext()
  expect(begun).toEqual(['a', '1', 'b', '2', 'c', 'd'])
})

test('after long work a person rests, and nobody else does', async () => {
  vi.useFakeTimers()
  vi.spyOn(process, 'cpuUsage').mockReturnValue({ user: 250_000, system: 50_000 })
  const turns = new Turns({ waiting: 3, longestRest: 200 })
  const { begun, piece } = work()
  void turns.take(stranger, async () => {})
  void turns.take(stranger, piece('a'))
  await vi.advanceTimersByTimeAsync(199)
  void turns.take(anna, piece('1'))
  expect(begun).toEqual(['1'])
  await vi.advanceTimersByTimeAsync(1)
  expect(begun).toEqual(['1', 'a'])
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('where there is room for all, each person has only so much going on', async () => {
  const turns = new Turns({ each: 2, waiting: 3 })
  const { begun, piece, endNext } = work()
  for (const name of ['a', 'b', 'c', 'd']) void turns.take(stranger, piece(name))
  void turns.take(anna, piece('1'))
  expect(begun).toEqual(['a', 'b', '1'])
  for (let count = 0; count < 5; count += 1) await endNext()
  for (const name of ['e', 'f', 'g']) void turns.take(stranger, piece(name))
  expect(begun).toEqual(['a', 'b', '1', 'c', 'd', 'e', 'f'])
})
