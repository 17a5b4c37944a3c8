import { expect, test, vi } from 'vitest'
import { gatherPicture } from './gatherPictures'

const icon = (name: string) => `http://pocket.test/icons/${name}.svg`

test.each([
  ['come in one answer', true, [expect.stringMatching(/^blob:/), icon('asset/gone')]],
  ['come one by one when that fails', false, [icon('food'), icon('asset/gone')]],
])('drawings that are wanted together %s', async (_, isThere, shown) => {
  const ask = vi.fn(async (_address: string) => {
    if (!isThere) throw new Error('refused')
    return Response.json({ 'food.svg': '<svg/>' })
  })
  vi.stubGlobal('fetch', ask)
  expect(await Promise.all(['food', 'asset/gone'].map((name) => gatherPicture(icon(name))))).toEqual(shown)
  expect(ask.mock.calls).toEqual([['http://pocket.test/icons?names=food.svg,asset/gone.svg']])
  vi.unstubAllGlobals()
})
