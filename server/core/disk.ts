import { statfsSync } from 'node:fs'

/** Bytes of the disk. When all of it is taken nobody can save a bill any more. */
const keptForBook = 1024 ** 3
/** Below that nobody stores much any more: a few who store all that they may would else keep everybody from any photo. */
const keptForPhotos = 5 * keptForBook

function freeOf(folder: string): number {
  const { bavail, bsize } = statfsSync(folder)
  return bavail * bsize
}

export const isNearlyFull = (folder: string): boolean => freeOf(folder) < keptForBook
export const isFillingUp = (folder: string): boolean => freeOf(folder) < keptForPhotos

/** Before anything is kept that the book can do without. */
export function requireDisk(folder: string): void {
  if (isNearlyFull(folder)) throw new Error('the disk is nearly full, what is left is for the book')
}
