import type { WheelEvent } from 'react'

/** For a row that goes on beyond the edge: most mice have only one wheel. */
export function rollSideways({ currentTarget, deltaX, deltaY }: WheelEvent): void {
  if (deltaX === 0) currentTarget.scrollLeft += deltaY
}
