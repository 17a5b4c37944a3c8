import type { Bill } from '../../../core/schema'
import { correctionRests, correctionWords } from '../../../core/words'
import { cut } from './cut'

type Candidate = Pick<Bill, 'remark' | 'category_name' | 'amount' | 'day'>

/** What it is to become tells nothing about the bill as it stands. */
const becomes = /(?:改[成为到]?|记[成到]|(?<!不)是)\s*[¥￥]?(?:[\d.]+|[今昨前]天|.{0,4}[付的]的?$)/g
const rests = new RegExp(`${correctionWords.source}|${correctionRests.source}`, 'giu')

/**
 * The bill that "把打车改成30" or "删掉昨天的咖啡" is about, of the newest ones; none where it fits no bill. Who names
 * nothing means the last one, unless the bill `mustBeNamed`. Where the text `hasNewPrice`, that tells nothing.
 */
export function meantBill<Found extends Candidate>(
  text: string,
  newest: Found[],
  today: string,
  { mustBeNamed = false, hasNewPrice = false }: { mustBeNamed?: boolean; hasNewPrice?: boolean } = {},
): Found | undefined {
  const tokens = cut(text.replace(becomes, ''), today, [])
  const words = tokens.flatMap((token) => (token.kind === 'word' ? [token.text] : []))
  const thing = words.join('').replace(rests, '').trim()
  const amounts = tokens.flatMap((token) => (token.kind === 'amount' ? [token.cents] : []))
  const days = tokens.flatMap((token) => (token.kind === 'day' ? [token.day] : []))
  // "花" and "水" stand in other words too.
  const shortestName = mustBeNamed || hasNewPrice ? 1 : 0
  const isNamed = ({ remark, category_name }: Candidate) =>
    [remark, category_name].some(
      (name) =>
        name.length > shortestName &&
        (text.includes(name) ||
          thing.includes(name) ||
          (thing.length > shortestName && name.includes(thing))),
    )
  const ofDay = newest.filter(({ day }) => days.length === 0 || days.includes(day))
  const named = ofDay.filter(isNamed)
  const priced = ofDay.filter(({ amount }) => amounts.includes(amount))
  const likely = [named.filter((bill) => priced.includes(bill)), named]
  if (!mustBeNamed && !hasNewPrice) likely.push(priced)
  if (!mustBeNamed && !thing) likely.push(ofDay)
  return likely.flat()[0]
}
