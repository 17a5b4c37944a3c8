import { statfsSync } from 'node:fs'

/** Bytes of the disk. When all of it is taken nobody can save a bill any more. */
const keptForBook = 1024 ** 3

export function isNearlyFull(folder: string): boolean {
  const { bavail, bsize } = statfsSync(folder)
  return bavail * bsize < keptForBook
}

/** Before anything is kept that the book can do without. */
export function requireDisk(folder: string): void {
  if (isNearlyFull(folder)) throw new Error('the disk is nearly full, what is left is for the book')
}
