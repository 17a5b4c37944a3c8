import { readFileSync } from 'node:fs'
import type { LinearModel } from '../../../core/learning/LinearModel'
import { unpack } from '../../../core/learning/packed'
import { cluesOf, type Told, type ToldRow } from './clues'

/** What was learned from the examples. */
export const learnedFile = new URL('learned.bin', import.meta.url)

let model: LinearModel | undefined

/** What lies closer to the best one may be as good a name. */
const asGood = 3

/** By what somebody knows a payment again: the shop, the person or the thing. The best one first, and those as good. */
export function namesAmong(row: ToldRow): Told[] {
  model ??= unpack(readFileSync(learnedFile))
  const scores = new Map(
    cluesOf(row).map((clues, place) => [row.texts[place] as Told, model?.scoreOf(clues) ?? 0]),
  )
  const best = Math.max(...scores.values())
  return [...scores]
    .filter(([, score]) => score > best - asGood)
    .sort(([, one], [, other]) => other - one)
    .map(([told]) => told)
}
