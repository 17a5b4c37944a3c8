import { expect, test } from 'vitest'
import { largestArea, movedArea, zoomedArea } from './cropArea'

const photo = { width: 3000, height: 4000 }
const square = largestArea(photo, 1)
const middle = { x: 0.5, y: 0.5 }

test.each([
  ['the largest square lies in the middle', square, [0, 500, 3000, 3000]],
  ['the largest 4:3', largestArea(photo, 4 / 3), [0, 875, 3000, 2250]],
  ['moved by half, it stops at the edge', movedArea(square, photo, 0.5, 0.5), [0, 1000, 3000, 3000]],
  ['twice as close around the middle', zoomedArea(square, photo, 2, middle), [750, 1250, 1500, 1500]],
  ['a corner stays where it is held', zoomedArea(square, photo, 2, { x: 1, y: 0 }), [1500, 500, 1500, 1500]],
  ['four times is the closest', zoomedArea(square, photo, 9, middle), [1125, 1625, 750, 750]],
  ['and the whole width the farthest', zoomedArea(square, photo, 0.1, middle), [0, 500, 3000, 3000]],
])('%s', (_name, { x, y, width, height }, expected) => {
  expect([x, y, width, height]).toEqual(expected)
})
