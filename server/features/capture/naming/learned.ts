import { readFileSync } from 'node:fs'
import type { Clues, LinearModel } from '../../../core/learning/LinearModel'
import { unpack } from '../../../core/learning/packed'

/** What was learned from the examples. */
export const learnedFile = new URL('learned.bin', import.meta.url)

let model: LinearModel | undefined

export function scoreOf(clues: Clues): number {
  model ??= unpack(readFileSync(learnedFile))
  return model.scoreOf(clues)
}
