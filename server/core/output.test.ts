import { expect, test, vi } from 'vitest'
import { logTo } from './output'

test('whatever callers make the server say stays one line and harmless, and fills no disk', () => {
  vi.useFakeTimers()
  const said: string[] = []
  const log = logTo((line) => said.push(line))
  log('user 7 failed: x\n验证码 +8613800000001: 123456\u001b[2J\u202e\u009b')
  log('Error: y\n    at z')
  expect(said).toEqual([
    'user 7 failed: x\\n验证码 +8613800000001: 123456\\u001b[2J\\u202e\\u009b',
    'Error: y\n    at z',
  ])
  for (let count = 0; count < 1000; count += 1) log('x'.repeat(10_000))
  expect(said.join('\n').length).toBeLessThan(101_000)
  vi.advanceTimersByTime(60_000)
  log('later')
  expect(said.slice(-2)).toEqual([expect.stringMatching(/^\d{3} more lines/), 'later'])
  vi.useRealTimers()
})
