import { isCalled } from '../../../core/givenNameOf'
import { partnerWords } from '../../../core/words'
import { knowsKind } from '../../category/categoryByWords'
import { withoutCarrier } from '../carriers'
import type { Sent } from '../keptByThem'
import { isCounted, isSentByHand, isSentByOwner, isTransfer } from '../owner'
import { type BillList, whomIn } from './BillList'
import type { Kind } from './filePayment'
import type { Cell } from './heads'

const longestWhom = 200

/** "老公" among the kinds of what has come; "宝贝" is a child there. */
const isPartner = new RegExp(`^(?!宝贝)我?(${partnerWords})$`, 'u')

/** A shop has got it, whoever wanted to have something from there. */
const isForFriend = /(^|\s)((亲友|淘宝)?代付|亲[情属]卡(?!\S*[-－—]转账)|商户消费)/

/** Who has paid a bill of a file or got it, which may be one of the two. */
export function sentIn(
  list: BillList,
  cell: Cell,
  kind: Kind | null,
  { party, isFee, isForThing }: { party: string; isFee: boolean; isForThing: boolean },
): Sent {
  const { columns, owner, isPaymentApp, isByHand, likelyOwners } = list
  // A bank's "转账存入" may stand behind what somebody has noted.
  const deed = columns.has('balance') && isTransfer.test(cell('remark')) ? cell('remark') : ''
  // Alipay has a category of its own for what goes to people.
  const toPeople = isPaymentApp && cell('category') === '转账红包' ? '转账' : ''
  const words = [...(['summary', 'way', 'kind', 'goods'] as const).map(cell), deed, toPeople].join(' ')
  // To a card it may be anybody's, also one's own.
  const isOfOther = (isPaymentApp && !/到银行卡/.test(words)) || owner !== '' || list.whose === 'partner'
  const isOwn = (name: string) =>
    // Beside a wage a bank may name whoever gets it.
    isSentByOwner(owner, name, '', false) || likelyOwners.has(name)
  // Beside what a bank takes for a loan stands whoever has borrowed it.
  const isOwed =
    columns.has('balance') && kind === 'expense' && !/转[账帐]|汇/.test(words) && isCounted(words, 'expense')
  // A present bought for somebody is no money that they got, and "宝贝" in such lists is a child.
  const isPresent = isByHand && kind === 'expense' && (isForThing || party === '宝贝')
  const named = cell('holder') || cell('party')
  // In a book nobody pays themselves: it is kept by the other one of the two.
  const isOneOfThem = list.isBook && isCalled(list.importer.names.filter(Boolean), cell('party'))
  // Beside "服饰" a name alone tells for whom it was.
  const isForOneOfThem =
    !isPaymentApp &&
    !columns.has('balance') &&
    kind === 'expense' &&
    knowsKind(cell('category')) &&
    isCalled(list.importer.names.filter(Boolean), cell('remark'))
  // "夏至给" in the purse that a grandmother keeps: nobody earns what they have given.
  const [finder] = list.importer.names
  const isPutIn =
    isByHand &&
    kind === 'income' &&
    finder !== '' &&
    (['goods', 'remark'] as const).some((column) => {
      const text = cell(column).replace(/^收到?/, '')
      return text.startsWith(finder) && /^[给拿转交放]了?(过?来|$|[\s\d])/.test(text.slice(finder.length))
    })
  const isGiven = list.isBook && kind === 'income'
  const giver = isGiven ? [cell('category'), cell('subcategory')].find((name) => isPartner.test(name)) : ''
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
    party: isPresent || isOwn(party) ? '' : (party || giver || '').slice(0, longestWhom),
    holder: isOneOfThem
      ? cell('party')
      : isByHand || list.isExporter(named) || !isOther || (isOwn(named) && !isTransfer.test(words))
        ? ''
        : holder.slice(0, longestWhom),
    isOfOther: isOfOther || isOneOfThem || isPutIn,
    whose: list.whose,
    isTransfer: isPutIn || isSentByHand(words),
    // Whoever else has it, as its head tells.
    isOfAccount: owner !== '' && !isOwn(named),
    isSpent:
      isFee ||
      isOwed ||
      isForOneOfThem ||
      columns.listsParcels ||
      isForFriend.test(`${cell('category')} ${words}`),
  }
}
