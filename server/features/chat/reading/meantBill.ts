import type { Bill } from '../../../core/schema'
import { correctionWords, endings, openings } from '../../../core/words'
import { cut } from './cut'

type Candidate = Pick<Bill, 'remark' | 'category_name' | 'amount'>

const newPrice = /(?:改[成为到]?|是)\s*[¥￥]?[\d.]+/g
const lastOne = /刚才|刚刚|刚那?|上一?[条笔个]|那[条笔个]|最后|这[条笔个]/g
const connecting = new RegExp(
  `${correctionWords.source}|${openings}|${endings}|[把将的了吧个那这元块]|掉|除|一下|付`,
  'giu',
)

/** The bill that "把打车改成30" or "删掉刚才那笔" is about, of the newest ones; none where it fits no bill. */
export function meantBill<Found extends Candidate>(
  text: string,
  newest: Found[],
  today: string,
): Found | undefined {
  const tokens = cut(text.replace(newPrice, ''), today, [])
  const words = tokens.flatMap((token) => (token.kind === 'word' ? [token.text] : []))
  const thing = words.join('').replace(lastOne, '').replace(connecting, '').trim()
  const amounts = tokens.flatMap((token) => (token.kind === 'amount' ? [token.cents] : []))
  const isNamed = ({ remark, category_name }: Candidate) =>
    [remark, category_name].some(
      (name) => name !== '' && (text.includes(name) || (thing && name.includes(thing))),
    )
  const named = newest.filter(isNamed)
  const priced = newest.filter(({ amount }) => amounts.includes(amount))
  const [meant] = [named.filter((bill) => priced.includes(bill)), named, priced, thing ? [] : newest].flat()
  return meant
}
