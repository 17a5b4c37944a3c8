import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { answerCalls } from '../../../net/testing'
import { isOverlayShowing } from '../../../ui/overlay'
import { MatchStateEvent } from '../../account/events'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import { WishCreatedEvent } from '../events'
import { between, bubbleTitleText, isBigBubble, placeBubbles } from './bubblePlaces'
import { WishPondViewModel } from './WishPondViewModel'

// Its code takes longer to come than a test may last.
await import('../card/showWishCard')

const wish = 12

let pond: WishPondViewModel
let ids: number[]

beforeEach(async () => {
  vi.useFakeTimers()
  userStore().saveMatchInfo({ id: 5 })
  ids = [1, 2, 3]
  answerCalls({
    'GET /api/wishes': () => ({ list: ids.map((id) => ({ id })) }),
    'GET /api/wish/item': () => [],
  })
  pond = new WishPondViewModel()
  pond.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
})
afterEach(() => {
  pond.disposeViewModel()
  vi.useRealTimers()
})

const shown = () =>
  pond.wishes.items.map(
    ({ id, isAppearing, isLeaving }) => `${id}${isAppearing ? '+' : ''}${isLeaving ? '-' : ''}`,
  )
const change = async (...next: number[]) => {
  ids = next
  await imService().onCmdMessage(JSON.stringify({ type: wish }))
  await vi.advanceTimersByTimeAsync(0)
}

test('the first wishes are there, a new one comes, and one that has gone leaves from its place', async () => {
  expect(shown()).toEqual(['1', '2', '3'])
  ids = [1, 2, 3, 4]
  appEventBus().fireEvent(new WishCreatedEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual(['1', '2', '3', '4+'])
  await change(1, 3, 4)
  expect(shown()).toEqual(['1', '2-', '3', '4'])
  await vi.advanceTimersByTimeAsync(1999)
  expect(shown()).toHaveLength(4)
  await vi.advanceTimersByTimeAsync(1)
  expect(shown()).toEqual(['1', '3', '4'])
})

test('the card of a wish closes when the partner deletes that wish, and only then', async () => {
  const isOpen = () => isOverlayShowing('WishStartDialog')
  void pond.openWish(pond.wishes.items[1] as SavingsPlanForm)
  await vi.waitFor(() => expect(isOpen()).toBe(true))
  await change(2, 3)
  expect(isOpen()).toBe(true)
  await change(3)
  expect(isOpen()).toBe(false)
})

test('what was made while another one leaves stays', async () => {
  await change(1, 2)
  await vi.advanceTimersByTimeAsync(1000)
  await change(1, 2, 4)
  expect(shown()).toEqual(['1', '2', '3-', '4+'])
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown()).toEqual(['1', '2', '4+'])
})

test("a former partner's wishes don't come back while one of them leaves", async () => {
  await change(1, 2)
  ids = []
  userStore().clearPartnerData()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([])
  await vi.advanceTimersByTimeAsync(3000)
  expect(shown()).toEqual([])
})

test('bubbles keep apart, inside the water, and slide into the place of the one before', () => {
  const add = { x: 112, y: 190 }
  const slots = placeBubbles(60, 580, [add]).flatMap((slot) => slot ?? [])
  expect(slots).toHaveLength(60)
  for (const [index, slot] of slots.entries()) {
    expect(Math.abs(slot.y)).toBeLessThan(290)
    expect(Math.hypot(slot.x - add.x, slot.y - add.y)).toBeGreaterThanOrEqual(88)
    for (const other of slots.slice(0, index))
      expect(Math.hypot(slot.x - other.x, slot.y - other.y)).toBeGreaterThanOrEqual(119.999)
  }
  expect(placeBubbles(5, 580, [add])).toEqual(slots.slice(0, 5))
  const [first, second] = slots as [(typeof slots)[0], (typeof slots)[0]]
  expect(between(second, first, 1)).toEqual(first)
  expect(placeBubbles(2, 0)).toEqual([null, null])
})

test.each([
  ['看海边', false, '看海边'],
  ['学会潜水', false, '学会\n潜水'],
  ['一起去看海', true, '一起\n去看海'],
  ['一起去看日出', true, '一起去\n看日出'],
  ['去看极光的愿望', true, '去看极光\n的愿望'],
  ['一二三四五六七八九', true, '一二三四五六七八九'],
])('"%s"', (title, isBig, text) => {
  const form = SavingsPlanForm.fromJson({ title })
  expect([isBigBubble(form), bubbleTitleText(form)]).toEqual([isBig, text])
  expect(isBigBubble(SavingsPlanForm.fromJson({ title, system: true, priority: 4 }))).toBe(false)
})
