/** How the days of a challenge are laid out in pages, and how the price of a make-up rises. */
export const checkInTable = {
  daysPerPage: 35,
  checkInPageCount: 11,
  /** So many make-ups cost the same; then a make-up takes so many videos more. */
  makeUpStageSize: 1,
  makeUpStep: 1,
}
const mostVideos = 1

/** How many videos the next make-up takes. */
export function makeUpVideosNeeded(
  makeUpTimes: number,
  { makeUpStageSize, makeUpStep }: Pick<typeof checkInTable, 'makeUpStageSize' | 'makeUpStep'> = checkInTable,
): number {
  const stage = Math.ceil((makeUpTimes + 1) / makeUpStageSize)
  return Math.max(0, Math.min(mostVideos, (stage - 1) * makeUpStep + 1))
}
