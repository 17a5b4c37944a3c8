import { readFileSync } from 'node:fs'
import type { LinearModel } from '../../../core/learning/LinearModel'
import { unpack } from '../../../core/learning/packed'

/** What was learned from the examples. */
export const learnedFile = new URL('learned.bin', import.meta.url)

let model: LinearModel | undefined

/** Loaded when somebody writes to a butler for the first time. */
export function learned(): LinearModel {
  model ??= unpack(readFileSync(learnedFile))
  return model
}
