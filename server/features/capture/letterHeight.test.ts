import { expect, test } from 'vitest'
import { letterHeight } from './letterHeight'

test('how high letters show, below the edge of a bar or a line across the picture', () => {
  const [width, height] = [60, 30]
  const picture = (ink: (x: number, y: number) => boolean, [letter, ground]: [number, number]) => ({
    data: new Uint8Array(
      Array.from({ length: width * height }, (_, place) =>
        Array<number>(3).fill(ink(place % width, Math.floor(place / width)) ? letter : ground),
      ).flat(),
    ),
    info: { width, height, channels: 3 },
  })
  const place = { left: 0, right: width, top: 0, bottom: height }
  const stroke = (x: number) => x % 20 > 14
  const whole = picture((x, y) => stroke(x) && y > 4 && y < 26, [20, 255])
  expect(letterHeight(whole, place)).toBe(21)
  const dotted = picture((x, y) => (x < 2 || x === 30) && y > 4 && y < 26, [20, 255])
  expect(letterHeight(dotted, place)).toBe(21)
  const half = picture((x, y) => (stroke(x) && y > 4 && y < 16) || y < 2, [240, 20])
  expect(letterHeight(half, place)).toBe(11)
})
