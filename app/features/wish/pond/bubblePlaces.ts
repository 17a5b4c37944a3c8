import { getLogger } from '../../../core/log'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'

/** Of the middle of a bubble, in points. */
export interface Spot {
  x: number
  y: number
}

/** A place in the open pond, counted from its middle, and the angle at which the spiral has reached it. */
export interface Slot extends Spot {
  angle: number
}

export const smallBubble = 69
const bigBubble = 100
/** Between the middles of two bubbles, and from that of one to what lies there already. */
const distance = 120
const margin = 88
const radiusPerRadian = 20.690142601946395
const turn = 2 * Math.PI
/** Far out, where the same angle is a long way, it is no longer than this. */
const longestStep = 30
const stepAt = ({ angle }: Slot) => Math.min(turn / 36, longestStep / (radiusPerRadian * angle))
const outermost = 1000 * turn

/** The row above, in the closed pond. */
export const rowLength = 4

export const isBigBubble = ({ system, priority, title }: SavingsPlanForm) =>
  system ? priority <= 3 : [...title].length >= 5

export const bubbleSize = (wish: SavingsPlanForm) => (isBigBubble(wish) ? bigBubble : smallBubble)

/** On two lines where it would touch the rim. */
export function bubbleTitleText({ title }: Pick<SavingsPlanForm, 'title'>): string {
  const letters = [...title]
  if (letters.length < 4 || letters.length > 8) return title
  const first = letters.length === 5 ? 2 : Math.ceil(letters.length / 2)
  return `${letters.slice(0, first).join('')}\n${letters.slice(first).join('')}`
}

const onSpiral = (angle: number): Slot => ({
  angle,
  x: radiusPerRadian * angle * Math.cos(angle),
  y: radiusPerRadian * angle * Math.sin(angle),
})

/**
 * Places for so many bubbles: along a spiral, as near to the middle as there is room, in a band of that height. `taken`
 * keeps them away from what lies there already. The first places stay the same when there are more.
 */
export function placeBubbles(count: number, band: number, taken: readonly Spot[] = []): (Slot | null)[] {
  // Before the pond has come to the eyes it has no height: a search to the end would hold up the page that opens.
  if (band <= 0) return Array.from({ length: count }, () => null)
  const slots: (Slot | null)[] = []
  const keeps = (spot: Spot, least: number) => (other: Spot | null) =>
    !other || Math.hypot(spot.x - other.x, spot.y - other.y) >= least
  const isFree = (spot: Spot) =>
    Math.abs(spot.y) < band / 2 && taken.every(keeps(spot, margin)) && slots.every(keeps(spot, distance))
  let angle = 0
  for (let index = 0; index < count; index++) {
    let slot = onSpiral(angle)
    while (slot.angle < outermost && !isFree(slot)) slot = onSpiral(slot.angle + stepAt(slot))
    angle = slot.angle
    const hasRoom = angle < outermost
    if (!hasRoom) getLogger('WishPond').info(`Skipped widget ${index} due to lack of space`)
    slots.push(hasRoom ? slot : null)
  }
  return slots
}

/** On the way from one place to an earlier one: it slides along the spiral. */
export const between = (from: Slot, to: Slot, progress: number): Spot =>
  progress === 0 ? from : onSpiral(from.angle + progress * (to.angle - from.angle))
