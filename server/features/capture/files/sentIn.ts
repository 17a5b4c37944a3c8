import { withoutCarrier } from '../carriers'
import type { Sent } from '../keptByThem'
import { isCounted, isSentByOwner } from '../owner'
import { type BillList, whomIn } from './BillList'
import type { Kind } from './filePayment'
import type { Cell } from './heads'

const longestWhom = 200

export const isTransfer = /转[账帐入出存支]|汇/

/** A shop has got it, whoever wanted to have something from there. */
const isForFriend = /(^|\s)((亲友|淘宝)?代付|亲[情属]卡)/

/** Who has paid a bill of a file or got it, which may be one of the two. */
export function sentIn(
  list: BillList,
  cell: Cell,
  kind: Kind | null,
  { party, isFee, isForThing }: { party: string; isFee: boolean; isForThing: boolean },
): Required<Sent> {
  const { columns, owner, isPaymentApp, isByHand, likelyOwners } = list
  const words = (['summary', 'way', 'kind', 'goods'] as const).map(cell).join(' ')
  const isOfOther = isPaymentApp || owner !== ''
  const isOwn = (name: string) =>
    // Beside a wage a bank may name whoever gets it.
    isSentByOwner(owner, name, '', false) || likelyOwners.has(name)
  // Beside what a bank takes for a loan stands whoever has borrowed it.
  const isOwed =
    columns.has('balance') && kind === 'expense' && !/转[账帐]|汇/.test(words) && isCounted(words, 'expense')
  const isForOthers =
    isFee || isOwed || columns.listsParcels || isForFriend.test(`${cell('category')} ${cell('goods')}`)
  // A present bought for somebody is no money that they got, and "宝贝" in such lists is a child.
  const isPresent = isByHand && kind === 'expense' && (isForThing || party === '宝贝')
  const named = cell('holder') || cell('party')
  // A passbook has no column for it.
  const holder = withoutCarrier(
    named || (columns.has('balance') ? cell('goods') || cell('remark') : whomIn(cell)),
  )
  // Whoever has an account is named there beside what they have earned, too.
  const isOther =
    isOfOther ||
    (!isCounted(words, kind ?? 'expense') &&
      (isTransfer.test(words) || (columns.has('balance') && (!named || kind === 'expense'))))
  return {
    party: isForOthers || isPresent || isOwn(party) ? '' : party.slice(0, longestWhom),
    holder: isForOthers || isByHand || !isOther || isOwn(named) ? '' : holder.slice(0, longestWhom),
    isOfOther,
    isTransfer: !isFee && !isOwed && (isTransfer.test(words) || words.includes('红包')),
  }
}
