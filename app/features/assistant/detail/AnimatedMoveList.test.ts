import { expect, test } from 'vitest'
import { stepsAside } from './AnimatedMoveList'

test.each([
  [0, 2, [2, -1, -1, 0]],
  [3, 1, [0, 1, 1, -2]],
])('an item that moves from %i to %i has those between make room', (from, to, steps) => {
  expect([0, 1, 2, 3].map((index) => stepsAside(index, { from, to }))).toEqual(steps)
})
