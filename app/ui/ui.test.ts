import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { swapped } from './DragSortGrid'
import { showCustomMessageDialog } from './dialogs/CustomMessageDialog'
import { dismissLoadingDialog, whileLoading, whileOpening, whileWaiting } from './loading'
import { OverlayService, overlayService } from './overlay'
import { type CalendarDay, nearestDay, turned, turnedAfter } from './pickers/calendarDay'
import { moved } from './ReorderList'
import { bottomSafeSpacingFrom } from './screen'
import { dropSecondTaps, secondTaps } from './secondTaps'
import { TapLock } from './TapLock'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test.each([
  ['at once', () => {}, 500],
  ['after two seconds', () => new Promise((done) => setTimeout(done, 2000)), 2000],
  ['never', () => new Promise(() => {}), 5000],
  ['in an error', () => Promise.reject(new Error('late')), 500],
  [
    'in an error at once',
    () => {
      throw new Error('now')
    },
    500,
  ],
])('a button whose action ends %s takes the next tap then', async (_name, action, openAgainAfter) => {
  const lock = new TapLock()
  const run = vi.fn(action)
  void lock.run(run)
  await vi.advanceTimersByTimeAsync(openAgainAfter - 1)
  void lock.run(run)
  expect(run).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(2)
  void lock.run(run)
  expect(run).toHaveBeenCalledTimes(2)
})

test('a busy phone that comes late to taps, all at once, tells by their own times which were meant', async () => {
  const lock = new TapLock()
  const taken: number[] = []
  for (const at of [1000, 1300, 1550]) await lock.run(() => taken.push(at), at)
  expect(taken).toEqual([1000, 1550])
})

describe('after something has come or gone', () => {
  beforeEach(() => {
    vi.stubGlobal('window', new EventTarget())
    vi.stubGlobal('Element', class {})
    dropSecondTaps()
  })
  afterEach(() => {
    vi.unstubAllGlobals()
  })

  const dispatch = (type: string, values: object) => {
    const event = new Event(type, { cancelable: true })
    for (const [name, value] of Object.entries({ timeStamp: performance.now(), ...values }))
      Object.defineProperty(event, name, { value })
    return window.dispatchEvent(event)
  }
  const tap = (target: string, x = 100, { pointerType = 'touch', detail = 1 } = {}) => {
    dispatch('pointerdown', { pointerType, target, clientX: x, clientY: 400 })
    return dispatch('click', { detail })
  }

  test.each([
    ['another button on the same spot', 500, 'other', 110, false],
    ['it later', 701, 'other', 100, true],
    ['another spot', 350, 'other', 140, true],
    ['what has stayed there', 350, 'first', 100, true],
  ])('a finger that taps %s %i ms later', (_what, later, target, x, reaches) => {
    expect(tap('first')).toBe(true)
    vi.advanceTimersByTime(1000)
    secondTaps().noteChange()
    vi.advanceTimersByTime(later)
    expect([tap(target, x), tap(target, x)]).toEqual([reaches, reaches])
    expect(dispatch('click', { detail: 0 })).toBe(true)
  })

  test('the second click of a mouse reaches nothing, the next one does', () => {
    const click = (detail: number) => tap('', 100, { pointerType: 'mouse', detail })
    expect([click(1), click(2)]).toEqual([true, true])
    vi.advanceTimersByTime(1)
    secondTaps().noteChange()
    expect(click(2)).toBe(false)
    vi.advanceTimersByTime(1)
    expect([click(1), click(2)]).toEqual([true, true])
  })
})

test.each([
  ['0px', 60, 20],
  ['34px', 60, 50],
  ['34px', 44, 34],
])('above a home bar of %s, room for %i on a phone with 44 is %i', (inset, base, room) => {
  vi.stubGlobal('document', { documentElement: null })
  vi.stubGlobal('getComputedStyle', () => ({ getPropertyValue: () => inset }))
  expect(bottomSafeSpacingFrom(base)).toBe(room)
  vi.unstubAllGlobals()
})

describe('overlays', () => {
  const names = (overlays: OverlayService) => overlays.getSnapshot().map((entry) => entry.tag)

  test('close by tag or topmost, and give their result to who opened them', async () => {
    const overlays = new OverlayService()
    const [loading, question] = [
      overlays.showOverlay('', { tag: 'loading' }),
      overlays.showOverlay('', { tag: 'question' }),
    ]
    overlays.dismissOverlay('loading')
    expect(overlays.isOverlayShowing('loading')).toBe(false)
    overlays.dismissOverlay(undefined, true)
    expect(await Promise.all([loading, question])).toEqual([undefined, true])
    await vi.advanceTimersByTimeAsync(300)
    expect(names(overlays)).toEqual([])
  })

  test('a late answer of a dialog that is gone closes no other with its tag', () => {
    const overlays = new OverlayService()
    void overlays.showOverlay('', { tag: 'question' })
    const [old] = overlays.getSnapshot()
    overlays.dismissOverlay('question')
    void overlays.showOverlay('', { tag: 'question' })
    overlays.close(old?.key ?? 0, true)
    expect(overlays.isOverlayShowing('question')).toBe(true)
  })

  test('of two that are asked for within a moment, or may be open only once, the second never opens', async () => {
    const overlays = new OverlayService()
    void overlays.showOverlay('', { tag: 'question', debounce: true })
    expect(await overlays.showOverlay('', { tag: 'other', debounce: true })).toBeUndefined()
    await vi.advanceTimersByTimeAsync(300)
    void overlays.showOverlay('', { tag: 'question', debounce: true })
    expect(await overlays.showOverlay('', { tag: 'question', keepSingle: true })).toBeUndefined()
    expect(names(overlays)).toEqual(['question', 'question'])
  })

  test('the back key closes only what allows it, and reaches nothing below', () => {
    const overlays = new OverlayService()
    expect(overlays.systemBack()).toBe(false)
    void overlays.showOverlay('', { tag: 'sheet' })
    void overlays.showOverlay('', { tag: 'loading', backDismiss: false })
    expect(overlays.systemBack()).toBe(true)
    expect(names(overlays)).toEqual(['sheet', 'loading'])
    overlays.dismissOverlay('loading')
    expect(overlays.systemBack()).toBe(true)
    expect(overlays.isOverlayShowing('sheet')).toBe(false)
  })

  test('a dialog keeps what lies below it out of reach; a notice does not', () => {
    const overlays = new OverlayService()
    void overlays.showOverlay('', { tag: 'loading', isNotice: true })
    expect(overlays.isBelowDialog()).toBe(false)
    void overlays.showOverlay('', { tag: 'sheet' })
    const [notice, sheet] = overlays.getSnapshot()
    expect([undefined, notice, sheet].map((entry) => overlays.isBelowDialog(entry))).toEqual([
      true,
      true,
      false,
    ])
    overlays.dismissOverlay('sheet')
    expect(overlays.isBelowDialog()).toBe(false)
  })

  test('the back key leaves a page that hangs while it opens, and nothing that is being saved', () => {
    const hangs = () => new Promise(() => {})
    void whileOpening(hangs)
    overlayService().systemBack()
    expect(overlayService().systemBack()).toBe(false)
    void whileLoading(hangs)
    overlayService().systemBack()
    expect(overlayService().systemBack()).toBe(true)
    dismissLoadingDialog()
  })

  test('whoever goes back waits no longer for an upload', async () => {
    const upload = whileWaiting(() => new Promise(() => {}))
    expect(overlayService().systemBack()).toBe(true)
    expect(await upload).toBeUndefined()
    expect(await whileWaiting(async () => 'stored')).toBe('stored')
    expect(overlayService().systemBack()).toBe(false)
  })

  test.each([
    ['answers no question', 'both', true],
    ['closes a notice without buttons', 'none', false],
  ] as const)('the back key %s', (_what, buttons, isOpenAfter) => {
    void showCustomMessageDialog({ title: '说明', buttons })
    overlayService().systemBack()
    expect(overlayService().isOverlayShowing('CustomMessageDialog')).toBe(isOpenAfter)
  })
})

test('a day that the new month does not have becomes its last one, 29 February the 28th in every other year', () => {
  expect(turned({ year: 2023, month: 3, day: 31 }, { month: 2 })).toEqual({ year: 2023, month: 2, day: 28 })
  expect(turned({ year: 2024, month: 2, day: 29 }, { year: 2020 })).toEqual({ year: 2020, month: 2, day: 28 })
})

test.each<[string, Partial<CalendarDay>, CalendarDay]>([
  ['back to the first year', { year: 2026 }, { year: 2026, month: 6, day: 20 }],
  ['to an early day', { year: 2026, month: 6, day: 3 }, { year: 2026, month: 6, day: 15 }],
  ['within a later year', { month: 2, day: 30 }, { year: 2027, month: 2, day: 28 }],
])('wheels that begin on 15 June 2026 offer no earlier day when turned %s', (_name, change, day) => {
  const first = { year: 2026, month: 6, day: 15 }
  expect(turnedAfter(first, { year: 2027, month: 3, day: 20 }, change)).toEqual(day)
})

test('a day that is not offered becomes the nearest one', () => {
  const first = { year: 2026, month: 6, day: 15 }
  const last = { year: 2030, month: 12, day: 31 }
  expect(nearestDay({ year: 2026, month: 1, day: 31 }, first, last)).toEqual(first)
  expect(nearestDay({ year: 2031, month: 1, day: 1 }, first, last)).toEqual(last)
  expect(nearestDay({ year: 2028, month: 2, day: 29 }, first, last)).toEqual({
    year: 2028,
    month: 2,
    day: 29,
  })
})

test.each([
  [0, 2, 'cba'],
  [0, 0, 'abc'],
  [-1, 2, 'abc'],
  [0, 3, 'abc'],
])('the items %i and %i of "abc" in each other\'s place give "%s"', (from, to, result) => {
  expect(swapped([...'abc'], from, to).join('')).toBe(result)
})

test.each([
  [2, 0, 'cab'],
  [0, 2, 'bac'],
  [0, 3, 'bca'],
  [1, 2, 'abc'],
])('the item %i of "abc", moved before the place %i, gives "%s"', (from, to, result) => {
  expect(moved([...'abc'], from, to).join('')).toBe(result)
})
