import { pointAt } from '../../../ui/drawings/Arc'
import type { CategoryShareModel } from './categoryShares'

type Point = [x: number, y: number]

interface ShareSlice {
  index: number
  /** Degrees, clockwise from three o'clock. */
  from: number
  sweep: number
  percent: number
}

export interface ShareLabel extends ShareSlice {
  isRight: boolean
  /** From the ring to the label. */
  leader: [Point, Point, Point]
}

export const pie = { width: 319, height: 228, radius: 57, ringWidth: 26 }
const [centreX, centreY] = [pie.width / 2, pie.height / 2]
const outerRadius = pie.radius + pie.ringWidth / 2
const labelHeight = 30
const mostLabels = 6
const leastLabelled = 5

export function shareSlices({ chartSlices, totalAmount }: CategoryShareModel): ShareSlice[] {
  let from = -90
  return chartSlices.map(({ groupAmount }, index) => {
    const sweep = (groupAmount / totalAmount) * 360
    from += sweep
    return { index, from: from - sweep, sweep, percent: (groupAmount * 100) / totalAmount }
  })
}

/** Of the large slices, beside the ring: none covers another. */
export function shareLabels(slices: readonly ShareSlice[]): ShareLabel[] {
  const labelled = slices
    .slice(0, mostLabels)
    .filter(({ percent }) => percent > leastLabelled)
    .map((slice) => {
      const angle = slice.from + slice.sweep / 2
      const start = pointAt(centreX, centreY, outerRadius, angle)
      const bend = pointAt(centreX, centreY, outerRadius + 8, angle)
      return { ...slice, start, bend, isRight: bend[0] >= centreX }
    })
  return [true, false].flatMap((isRight) => {
    const side = labelled
      .filter((label) => label.isRight === isRight)
      .sort((one, other) => one.bend[1] - other.bend[1])
    const heights = spread(side.map(({ bend }) => bend[1]))
    const end = centreX + (isRight ? 1 : -1) * (outerRadius + 20)
    return side.map(({ start, bend, ...slice }, place) => ({
      ...slice,
      leader: [start, bend, [end, heights[place] ?? 0]],
    }))
  })
}

/** Moves labels apart, from above and then from below, so that all stay within the height of the chart. */
function spread(wanted: readonly number[]): number[] {
  let above = -labelHeight / 2
  const lowered = wanted.map((y) => {
    above = Math.max(y, above + labelHeight)
    return above
  })
  let below = pie.height + labelHeight / 2
  const raised = lowered.toReversed().map((y) => {
    below = Math.min(y, below - labelHeight)
    return below
  })
  return raised.toReversed()
}
