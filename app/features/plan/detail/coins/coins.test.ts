import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { orientationFromRotation, rotationMatrixFromSensors } from '../../../../host/orientationSensor'
import { coinTierTotal, TiltCoinScene } from './TiltCoinScene'

let scene: TiltCoinScene
beforeEach(() => {
  vi.useFakeTimers()
  scene = new TiltCoinScene()
})
afterEach(() => {
  scene.end()
  vi.useRealTimers()
})

const sync = (saved: number) => scene.syncCoinTiers('self', saved, '')
const tiers = () => scene.coinTiers.self.map((coins) => coins.filter(({ body }) => body).length)

describe('the coins end at the digits of what was saved', () => {
  test.each([
    [[23], [3, 2]],
    [
      [9, 10],
      [0, 1],
    ],
    [
      [9, 12],
      [2, 1],
    ],
    [
      [95, 102],
      [2, 0, 1],
    ],
    [
      [10, 9],
      [9, 0],
    ],
    [
      [12, 11],
      [1, 1],
    ],
    [
      [35, 11],
      [1, 1],
    ],
    [
      [100, 99],
      [9, 9, 0],
    ],
    [
      [10, 0],
      [0, 0],
    ],
  ])('%j', (changes, ends) => {
    for (const saved of changes) {
      sync(saved)
      vi.advanceTimersByTime(5000)
    }
    expect(tiers()).toEqual(ends)
    // Another change finds coins still on their way.
    scene.coinTiers.self = []
    for (const saved of changes) sync(saved)
    expect(coinTierTotal(scene.coinTiers.self)).toBe(changes.at(-1))
    vi.advanceTimersByTime(5000)
    expect(tiers()).toEqual(ends)
  })
})

test('ten coins fly together and become a bigger one; it breaks where it lies', () => {
  sync(9)
  sync(10)
  expect([tiers(), scene.mergeEffects.length]).toEqual([[0, 0], 9])
  vi.advanceTimersByTime(1500)
  expect([tiers(), scene.coinTiers.self[1]?.[0]?.radius]).toEqual([[0, 1], 25])
  vi.advanceTimersByTime(500)
  expect(scene.mergeEffects.length).toBe(0)
  scene.coinTiers.self[1]?.[0]?.body?.setPosition({ x: 1, y: 0.5 })
  sync(9)
  for (const { start } of scene.coinTiers.self[0] ?? [])
    expect(Math.hypot(start.x - 60, start.y - 37.5)).toBeCloseTo(7.5)
})

test.each([
  ['upright', [0, 9.81, 0], [0, 9.8]],
  ['upright and leaning to the right', [-6.94, 6.94, -0.01], [4.9, 4.9]],
  ['on its back, its right side down', [-6.94, 0, 6.94], [4.9, 10]],
  ['flat', [0.5, 0.5, 9.8], [0, 10]],
  ['falling', [0.1, 0.2, 0.1], [0, 10]],
] as const)('a phone held %s', (_, acceleration, [x, y]) => {
  const rotation = rotationMatrixFromSensors(acceleration, [0, 22, -42])
  if (rotation) scene.applyTiltGravity(orientationFromRotation(rotation))
  expect(scene.gravity.x).toBeCloseTo(x, 1)
  expect(scene.gravity.y).toBeCloseTo(y, 1)
})
