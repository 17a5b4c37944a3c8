import { expect, test } from 'vitest'
import { paletteOf } from './coverPalette'

const white = [255, 255, 255, 255]
const black = [0, 0, 0, 255]
const nearlyBlack = [8, 9, 10, 255]
const gold = [232, 188, 27, 255]
const plum = [120, 40, 110, 255]
const nothing = [0, 0, 0, 0]

test.each([
  ['white', [white], 'rgb(255 255 255)', true],
  ['black', [black], 'rgb(0 0 0)', false],
  ['gold with some black', [gold, black, gold], 'rgb(232 188 27)', true],
  ['two blacks against plum', [plum, black, plum, nearlyBlack, black], 'rgb(3 3 3)', false],
  ['what can be seen through', [nothing, nothing], null, true],
])('%s', (_, pixels, dominantColour, isLight) => {
  expect(paletteOf(new Uint8ClampedArray(pixels.flat()))).toEqual({ dominantColour, isLight })
})
