import { cluesOf, type Told, type ToldRow } from './clues'
import { learnedNames } from './learned'

/** What lies closer to the best one may be as good a name. */
const asGood = 3

/** By what somebody knows a payment again: the shop, the person or the thing. The best one first, and those as good. */
export function namesAmong(row: ToldRow): Told[] {
  const scores = new Map(
    cluesOf(row).map((clues, place) => [row.texts[place] as Told, learnedNames.scoreOf(clues)]),
  )
  const best = Math.max(...scores.values())
  return [...scores]
    .filter(([, score]) => score > best - asGood)
    .sort(([, one], [, other]) => other - one)
    .map(([told]) => told)
}
