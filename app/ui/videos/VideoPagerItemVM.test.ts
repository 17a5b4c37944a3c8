import { expect, test, vi } from 'vitest'
import { MediaPlayEvent, MediaProgressEvent, mediaEventBus } from './mediaEvents'
import { VideoPagerItemVM } from './VideoPagerItemVM'

function anItem(id: number) {
  const item = new VideoPagerItemVM({ id, source: '', preceding: 0.25, target: 0.5 }, `item ${id}`)
  item.initViewModel()
  return item
}

test('one video of a row plays at a time; its progress ends where it is told', async () => {
  const [first, second] = [anItem(1), anItem(2)]
  first.toggle()
  await vi.waitFor(() => expect(first.isPlaying.value).toBe(true))
  second.toggle()
  await vi.waitFor(() => expect([first.isPlaying.value, second.isPlaying.value]).toEqual([false, true]))
  second.endProgress()
  expect([second.progress.value, second.isDone.value]).toEqual([0.5, false])

  mediaEventBus().fireEvent(new MediaPlayEvent(1))
  mediaEventBus().fireEvent(new MediaProgressEvent(2, 'preceding'))
  await vi.waitFor(() => expect([first.isPlaying.value, second.progress.value]).toEqual([true, 0.25]))
  second.endProgress()
  expect(second.isDone.value).toBe(true)
})
