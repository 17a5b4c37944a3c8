import type { Clues } from '../../../core/learning/LinearModel'
import { namesMarket, namesNothing, tells } from '../names'
import type { Phrase } from './phrases'
import { isThing, wordsIn } from './wordsIn'

/** What fits stays whole, unless a part of it is so much better a name. */
const shorterBy = 1.5

/** The phrase of a long text by which somebody knows a payment again. */
export function bestPhrase(whole: string, phrases: Phrase[], scoreOf: (clues: Clues) => number): string {
  const scores = new Map<Clues, number>()
  const weigh = (clues: Clues) =>
    scores.get(clues) ?? (scores.set(clues, scoreOf(clues)).get(clues) as number)
  const soundest = Math.max(...phrases.map(({ soundness }) => soundness))
  const ranked = phrases
    .filter(({ soundness }) => soundness === soundest)
    .map(({ text, clues }) => ({
      text,
      score: clues.reduce((sum, some) => sum + weigh(some), text === whole ? shorterBy : 0),
    }))
    .sort((one, other) => other.score - one.score)
    .map(({ text }) => text)
  const best = ranked.find((text) => !namesNothing(text)) ?? ranked[0] ?? ''
  const words = wordsIn(whole)
  const [first] = words
  // "必胜客-济南泉城路餐厅"
  const isSeller = first?.kind === 'shop' && tells(first.text) && !namesMarket(first.text)
  // "桂花城三期店" of "芙蓉兴盛便利超市桂花城三期店"
  const house = words.find(({ kind }) => kind === 'house')
  const isBranch = house && whole.endsWith('店') && whole.endsWith(best) && whole.indexOf(best) >= house.to
  if (isBranch && phrases.some(({ text }) => text === whole.slice(0, house.to)))
    return whole.slice(0, house.to)
  if (isSeller && !best.includes(first.text) && !wordsIn(best).some(isThing)) return first.text
  return best
}
