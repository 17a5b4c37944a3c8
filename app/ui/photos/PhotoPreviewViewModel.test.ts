import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PhotoPreviewViewModel, previewDots, pulledScale } from './PhotoPreviewViewModel'

let preview: PhotoPreviewViewModel
let close: ReturnType<typeof vi.spyOn>

beforeEach(() => {
  vi.useFakeTimers()
  const photos = ['a', 'b', 'c', 'd', 'e'].map((source) => ({ source, tag: source }))
  preview = new PhotoPreviewViewModel(photos, 2)
  preview.initViewModel()
  close = vi.spyOn(preview, 'close').mockReturnValue()
  preview.takeSize(2, { width: 3000, height: 4000 })
})
afterEach(() => {
  preview.disposeViewModel()
  vi.useRealTimers()
})

/** One finger in ten steps. */
function drag(dx: number, dy: number, isCancelled = false): void {
  preview.press()
  for (let step = 0; step < 10; step += 1)
    preview.move({ fingers: 1, dx: dx / 10, dy: dy / 10, spread: 1, x: 0, y: 0 })
  preview.release(isCancelled)
  // A mouse clicks wherever it lets go.
  if (!isCancelled) preview.tap()
}

const pinch = (spread: number) => {
  preview.press()
  preview.move({ fingers: 2, dx: 5, dy: 90, spread, x: 0, y: 0 })
  preview.release(false)
}

test.each([
  ['a tap', 0, 0, true],
  ['101 points down', 0, 101, true],
  ['100 points down', 0, 100, false],
  ['far up', 0, -300, false],
  ['aside', 60, 0, false],
])('%s (%s, %s) closes the page: %s', (_name, dx, dy, closes) => {
  drag(dx, dy)
  expect(close).toHaveBeenCalledTimes(closes ? 1 : 0)
})

test('a touch that the phone takes for itself closes nothing', () => {
  drag(0, 0, true)
  drag(0, 200, true)
  vi.advanceTimersByTime(300)
  expect([close.mock.calls.length, preview.pulled.value.y]).toEqual([0, 0])
})

test('a photo that was let go keeps its fading until it is back', () => {
  drag(0, 100)
  expect([preview.isReturning.value, preview.pulled.value.y]).toEqual([true, 100])
  vi.advanceTimersByTime(300)
  expect([preview.isReturning.value, preview.pulled.value.y]).toEqual([false, 0])
})

test('photos turn one by one and end at the first and the last', () => {
  const shown = [-60, -60, -60, 60, 40].map((way) => {
    drag(way, 0)
    return preview.index.value
  })
  expect(shown).toEqual([3, 4, 4, 3, 3])
})

test('two fingers zoom up to the filled screen and pull nothing; then one finger moves the photo', () => {
  pinch(9)
  expect(preview.pulled.value).toEqual({ x: 0, y: 0 })
  // 375 by 500 points when fitted, on a screen of 375 by 812
  expect(preview.place.value.scale).toBeCloseTo(812 / 500)
  drag(-60, 0)
  expect([preview.index.value, preview.place.value.x]).toEqual([2, -60])
  pinch(0.1)
  expect(preview.place.value).toEqual({ scale: 1, x: 0, y: 0 })
  expect(close).not.toHaveBeenCalled()
})

test('after a turn of the mouse wheel the photo can be pulled down as before', () => {
  preview.move({ fingers: 2, dx: 0, dy: 0, spread: 0.5, x: 0, y: 0 })
  drag(0, 101)
  expect(close).toHaveBeenCalled()
})

test.each([
  [1, 0, 'o'],
  [2, 1, '.o'],
  [5, 0, 'o..'],
  [5, 1, '.o.'],
  [5, 3, '.o.'],
  [5, 4, '..o'],
])('of %s photos, number %s shows the dots %s', (count, index, dots) => {
  expect(
    previewDots(count, index)
      .map((isActive) => (isActive ? 'o' : '.'))
      .join(''),
  ).toBe(dots)
})

test('a photo shrinks only on its way down', () => {
  expect([-50, 0, 50, 100, 400].map(pulledScale)).toEqual([1, 1, 0.85, 0.7, 0.7])
})
