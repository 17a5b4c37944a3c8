/** How a part lies against where it was drawn. */
export interface Placing {
  x?: number
  y?: number
  /** degrees */
  turn?: number
  scaleX?: number
  scaleY?: number
  opacity?: number
}

export type Pose<Part extends string = string> = { [Name in Part]?: Placing }

export interface Movement<Part extends string = string> {
  seconds: number
  poseAt(second: number): Pose<Part>
  /** The moment that tells most, for those who want no motion. */
  stillAt: number
}

/** -1 to 1, back at 0 after each period. */
export const wave = (second: number, period: number) => Math.sin((second / period) * 2 * Math.PI)

/** 0 before, 1 after, and soft in between. */
export function rise(second: number, from: number, to: number): number {
  const share = Math.min(1, Math.max(0, (second - from) / (to - from)))
  return share * share * (3 - 2 * share)
}

/** 0, then 1, then 0 again. */
export const bump = (second: number, from: number, to: number) =>
  Math.sin(Math.PI * Math.min(1, Math.max(0, (second - from) / (to - from))))
