import { readFileSync } from 'node:fs'
import type { Clues, LinearModel } from '../../../core/learning/LinearModel'
import { unpack } from '../../../core/learning/packed'

function learnedIn(name: string) {
  const file = new URL(name, import.meta.url)
  let model: LinearModel | undefined
  return {
    file,
    scoreOf(clues: Clues): number {
      model ??= unpack(readFileSync(file))
      return model.scoreOf(clues)
    },
  }
}

/** Which text of a row names the payment. */
export const learnedNames = learnedIn('learned.bin')
/** What a row has room for of a long text. */
export const learnedPhrases = learnedIn('phrases.bin')
