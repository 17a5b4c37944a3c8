import { addDays, dayPattern } from '../../../shared/dates'
import type { BookMarkModel } from '../../../shared/records/billFile'
import { type Book, billsOf, hasRealPartner, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import { isCalled } from '../../core/givenNameOf'
import { othersFirst } from '../../core/Turns'
import { partnerWords } from '../../core/words'
import { type AlikeBill, AlikeBills, alikeColumns } from '../bill/AlikeBills'
import { stretchesOf } from '../bill/stretches'
import { toldApart } from '../chat/namesOfPartner'
import { isSentByOneOf, maybeToSelf } from './owner'

/** Why a bill that was found may be in the book: people don't type the minute, and enter some a day late. */
const alike = { sameDay: '当天有同额账单', nextDay: '次日有同额账单' }

type Mark = 'there' | keyof typeof alike | null

/** Such money stays with the two: neither has spent or earned it. */
const betweenTheTwo = '你们之间的转账'

const wish =
  '(((生日|节日|新年|新春|周年|纪念日|七夕|[\\u4e00-\\u9fff]{2}节|520|1314)\\s?)*快乐|520|1314|我?爱你|辛苦[了啦]?)'
/** "转账给沈嘉树" and "*嘉树" name 嘉树 alone, and "老公转来的生活费" or "老婆520快乐" the partner of whoever says so. */
const movedTo = new RegExp(
  `^(我\\s?(→|->)\\s?)?(微信|支付宝)?(转账|红包)?[-－—:：\\s]*(${wish}|(发|转)?给|转|来自)?[*\\s，,]*`,
)
const movedBy = new RegExp(
  `[\\s，,]*${wish}?([转发打给塞交寄汇拿带](回?[来家]?|过来|给我|我)[的了]?|\\s?(→|->)\\s?我)?(的?\\s?((这个|本)?月|\\d{1,2}月份?)?的?(生活费|零花钱|家用|红包|差额))?$`,
)
/** Also as people keep them among their contacts: "亲爱的老婆", "老公大人", "媳妇❤️". */
const isPartner = new RegExp(`^(我的?|亲爱的)?(${partnerWords})(大人)?[^\\p{L}\\p{N}]*$`, 'u')

/** "沈嘉树(135***@qq.com)" */
const account = /[(（][^()（）]*[\d*@][^()（）]*[)）]$/

const longestFullName = 3
/** Whom money went to may stand before what for, and pictures lose the gap between them: "沈嘉树装修阳台" */
const beginsWithOne = (names: string[], said: string) =>
  names.some((name) => said.startsWith(name)) || isCalled(names, said.slice(0, longestFullName))

/** A note of "老婆" alone may tell for whom something was bought. */
function namesOnly(names: string[], said: string, isNote: boolean): boolean {
  const name = said.replace(movedTo, '').replace(movedBy, '')
  return isCalled(names, name.replace(account, '')) || (!(isNote && name === said) && isPartner.test(name))
}

/** The bills that somebody has in the book already. */
class Booked {
  private readonly sameMinute = new AlikeBills()
  private readonly sameDay = new AlikeBills(dayPattern)
  private readonly typed = new AlikeBills(dayPattern)

  add(bill: AlikeBill, isTyped: boolean): void {
    this.sameMinute.add(bill)
    this.sameDay.add(bill)
    if (isTyped) this.typed.add(bill)
  }

  /** Each bill of the book explains one of those found at most: the one that is most like it. */
  compare(found: AlikeBill[]): Mark[] {
    const there = found.map((bill) => this.sameMinute.find(bill))
    for (const [index, bill] of found.entries()) if (there[index]) this.sameDay.find(bill)
    const marks = found.map((bill, index): Mark => {
      if (there[index]) return 'there'
      return this.sameDay.find(bill) ? 'sameDay' : null
    })
    for (const [index, bill] of found.entries()) if (marks[index]) this.typed.find(bill)
    return marks.map((mark, index) => {
      const bill = found[index]
      return mark ?? (bill && this.typed.find(dayLater(bill)) ? 'nextDay' : null)
    })
  }
}

const dayLater = (bill: AlikeBill): AlikeBill => ({
  ...bill,
  datetime: addDays(bill.datetime.slice(0, 10), 1),
})

interface Told {
  doubt?: string
  /** What it is called in a file, or in a picture. */
  remark?: string
  name?: string
  /** Who has paid or got it, where a note names the bill. */
  party?: string
  /** From one person to another, or between accounts. */
  isTransfer?: boolean
  /** Only files of this app have it, and their bills were told by people. */
  ownership?: unknown
  /** Of a purchase that came back whole, and of what came back. */
  returned?: number | null
}

/**
 * Tells of each bill whether its finder has entered it before, by hand or in another import, or may have; so may the
 * partner, for the finder or for both. All others of the partner are marked too where so many of them `countPartners`.
 * Those that the list itself has brought into the book, `made`, don't count. Money between the two is in doubt.
 */
export async function markBooked<Bill extends AlikeBill & Told>(
  db: Database,
  book: Book,
  found: Bill[],
  { countPartners = (_partners: number): boolean => false, made = new Set<number>() } = {},
): Promise<(Bill & BookMarkModel & { doubt: string })[]> {
  const days = found.map(({ datetime }) => datetime.slice(0, 10)).toSorted()
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return []
  const booked = { own: new Booked(), all: new Booked() }
  for await (const stretch of stretchesOf(billsOf(db, book), { from: first, until: addDays(last, 2) })) {
    const bills = await billsOf(db, book)
      .where(isWithin(stretch))
      .select(['id', 'author_id', 'owner_id', 'regular', 'in_bulk', ...alikeColumns])
      .execute()
    for (const bill of bills) {
      if (made.has(bill.id)) continue
      const isTyped = !bill.regular && !bill.in_bulk
      booked.all.add(bill, isTyped)
      const isForFinder = isTyped && bill.owner_id !== bill.author_id
      if (bill.author_id === book.userId || isForFinder) booked.own.add(bill, isTyped)
    }
  }
  // A file has thousands of them, and each step takes long.
  await othersFirst()
  // What came back whole was most likely never entered: the others are looked for first. In whatever order they come,
  // a bill of the book stands for the same one of them.
  const inTurn = found
    .toSorted((one, other) => (one.datetime < other.datetime ? -1 : Number(one.datetime > other.datetime)))
    .toSorted((one, other) => Number(!!one.returned) - Number(!!other.returned))
  const own = booked.own.compare(inTurn)
  await othersFirst()
  const all = booked.all.compare(inTurn)
  await othersFirst()
  const partners = all.filter((mark, index) => mark === 'there' && own[index] !== 'there')
  const marked = countPartners(partners.length) ? all : own
  const marks = new Map(inTurn.map((bill, index) => [bill, marked[index] ?? null]))
  const partner = hasRealPartner(book) && book.partner ? toldApart([book.partner.nickname]) : null
  // "小本→安娜 12月差额" in a list that both keep: one of the two is whoever reads it.
  const finder = await db
    .selectFrom('user')
    .select('nickname')
    .where('id', '=', book.userId)
    .executeTakeFirst()
  const finderNames = finder ? toldApart([finder.nickname]) : []
  const withMe = (text: string) => (finder?.nickname ? text.replace(finder.nickname, '我') : text)
  return found.map((bill) => {
    const mark = marks.get(bill) ?? null
    const { remark = '', name = '', party = '', isTransfer, ownership } = bill
    const isBetween =
      partner &&
      !ownership &&
      (namesOnly(partner, withMe(remark.replace(party, '').trim()), true) ||
        (isTransfer && beginsWithOne(partner, name || remark)) ||
        [name, party].some((whom) => namesOnly(partner, whom, false)))
    // Most files tell more of it, and have it in doubt already: in others a wallet stands where its owner would.
    const whom = name ? [name.replace(movedTo, ''), party] : isTransfer && !ownership ? [remark] : []
    const isToSelf = whom.some((one) =>
      isSentByOneOf(finderNames, one, name || remark, bill.flow_type === 'income'),
    )
    return {
      ...bill,
      in_book: mark === 'there',
      maybe_in_book: mark && mark !== 'there' ? alike[mark] : '',
      doubt: bill.doubt || (isToSelf ? maybeToSelf : isBetween ? betweenTheTwo : ''),
    }
  })
}
