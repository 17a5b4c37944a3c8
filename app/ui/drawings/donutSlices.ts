export interface DonutSlice {
  index: number
  /** Degrees, clockwise from three o'clock. */
  from: number
  sweep: number
  percent: number
  /** None for a small slice, and for one that lies wholly above or below the middle. */
  labelAngle: number | null
}

const leastLabelled = 10

/** The slices of a donut, from the top. Without any value all are 0. */
export function donutSlices(values: readonly number[]): DonutSlice[] {
  const total = values.reduce((sum, value) => sum + value, 0) || 1
  const gap = values.length > 1 ? 1 : 0
  let from = -90
  return values.map((value, index) => {
    const share = (value / total) * 360
    const percent = (value / total) * 100
    const middle = from + gap / 2 + share / 2
    const slice = {
      index,
      from,
      sweep: Math.max(0, share - gap),
      percent,
      labelAngle:
        values.length === 1 ? 45 : percent < leastLabelled ? null : angleBeside(middle, from, share),
    }
    from += share
    return slice
  })
}

const turned = (degrees: number) => ((degrees % 360) + 360) % 360

/** Labels stand left and right of the donut: the nearest angle of the slice that points there. */
function angleBeside(middle: number, from: number, share: number): number | null {
  const steps = Array.from({ length: 10 }, (_, index) => (index + 1) * 5)
  const tried = [0, ...steps.flatMap((step) => [step, -step])].map((step) => turned(middle + step))
  const pointsAside = (angle: number) => angle % 180 < 45 || angle % 180 > 135
  return tried.find((angle) => pointsAside(angle) && turned(angle - from) <= share) ?? null
}
