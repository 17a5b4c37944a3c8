/** ms */
const shortEnough = 30
const fewest = 100

/**
 * How many rows come next, where so `many` have taken the time since `begin`: on a slow disk each may take a hundred times as
 * long, and everybody waits for a piece.
 */
export function nextSize(many: number, begin: number, most: number): number {
  const times = Math.min(4, shortEnough / (performance.now() - begin))
  return Math.round(Math.min(most, Math.max(fewest, many * times)))
}
