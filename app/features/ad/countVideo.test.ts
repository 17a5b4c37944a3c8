import { expect, test, vi } from 'vitest'
import { countVideo } from './countVideo'

test('a video that nobody has answered for counts later, but not right after another one', async () => {
  vi.useFakeTimers()
  const told: string[] = []
  const watched = vi.fn(async () => true)
  const tell = (name: string, isAnswered: boolean) =>
    countVideo(name, watched, async () => {
      told.push(name)
      return { isAnswered }
    })
  await tell('pool', false)
  await tell('butler', true)
  const second = tell('pool', true)
  await vi.advanceTimersByTimeAsync(2900)
  expect(told).toEqual(['pool', 'butler'])
  await vi.advanceTimersByTimeAsync(100)
  expect([await second, told, watched.mock.calls.length]).toEqual([
    { isAnswered: true },
    ['pool', 'butler', 'pool'],
    2,
  ])
  vi.useRealTimers()
})
