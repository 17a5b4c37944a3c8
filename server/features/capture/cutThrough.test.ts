import { expect, test } from 'vitest'
import { cutThrough } from './cutThrough'

const [width, height] = [1152, 200]
/** The upper parts of letters, some pixels high, at the lower edge. */
function pictureOf(texts: { from: number; ink: number; strokes?: number }[], bar = 0) {
  const data = new Uint8Array(width * height * 3).fill(255)
  for (const { from, ink, strokes = 5 } of texts)
    for (let stroke = 0; stroke < strokes; stroke += 1)
      for (let y = height - bar - 12; y < height - bar; y += 1)
        for (let x = from + stroke * 25; x < from + stroke * 25 + 8; x += 1)
          data.fill(ink, (y * width + x) * 3, (y * width + x) * 3 + 3)
  return { data, info: { width, height, channels: 3 } }
}

test('a payment of which the lower edge has left the tips of its letters is known by its amount', () => {
  const [name, amount] = [
    { from: 200, ink: 20 },
    { from: 980, ink: 20 },
  ]
  const place = { left: 980, right: 1088, top: height - 13, bottom: height - 2 }
  expect(cutThrough(pictureOf([name, amount]))).toEqual(place)
  // Of "9.90" three tips show.
  expect(cutThrough(pictureOf([name, { ...amount, strokes: 3 }]))).toEqual({ ...place, right: 1038 })
  // Its name may stand higher, and a bar below.
  expect(cutThrough(pictureOf([amount], 40))).toEqual({ ...place, top: height - 53, bottom: height - 41 })
  // The lower parts of the same letters at the upper edge, which no bar hides.
  const { data, info } = pictureOf([name, amount])
  expect(cutThrough({ data: data.toReversed(), info }, true)).toMatchObject({ top: 1, bottom: 12 })
  expect(cutThrough({ data: pictureOf([name, amount], 40).data.toReversed(), info }, true)).toBeUndefined()
  // The bar of a "5" reaches farther than what is left below it.
  const picture = pictureOf([name, amount])
  const bar = ((height - 12) * width + 1088) * 3
  picture.data.fill(20, bar, bar + 8 * 3)
  expect(cutThrough(picture)).toEqual({ ...place, right: 1096 })
  // Letters reach higher than digits.
  expect(cutThrough(pictureOf([name]))).toEqual({ ...place, left: 200, right: 308 })
  // What stands in grey below a payment.
  for (const texts of [[], [{ ...name, ink: 150 }], [name, { ...amount, ink: 150 }]])
    expect(cutThrough(pictureOf(texts))).toBeUndefined()
})
