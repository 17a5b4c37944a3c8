import { expenseWords, incomeWords } from '../../../core/words'
import { markedText, type Token } from './cut'
import { meaningOf } from './meaning'
import { type Owner, ownerOf } from './owner'
import { type Phrase, phrasesOf } from './phrases'
import { thingOf } from './thing'

/** A bill that somebody has mentioned. */
export interface SpokenBill {
  /** What it is for, in the person's words. */
  remark: string
  /** cents */
  amount: number
  flowType: 'expense' | 'income'
  owner: Owner
  day: string
}

interface UnreadMoney {
  cents: number
  /** Whoever has said it may believe that it is booked. */
  isUnclear: boolean
}

/** Makes bills of what is said, line by line. Day and person go on until others are named. */
export class BillReader {
  readonly bills: SpokenBill[] = []
  /** Money of which no bill came. */
  readonly unread: UnreadMoney[] = []
  private owner: Owner = 'self'
  /** What was said before without a price of its own. */
  private earlier: Token[] = []

  constructor(private day: string) {}

  readLine(line: Token[]): void {
    const phrases = phrasesOf(line)
    for (const phrase of phrases) this.readPhrase(phrase, line)
    if (phrases.length > 0) return
    this.day = dayIn(line) ?? this.day
    this.earlier = [...line, { kind: 'pause', text: '\n' }]
  }

  private readPhrase(phrase: Phrase, line: Token[]): void {
    const { amount, after } = phrase
    const before = [...this.earlier, ...phrase.before]
    const said = saidAround(thingOf(phrase.before, []) ? phrase.before : before, after)
    this.day = dayIn([...phrase.before, ...after]) ?? this.day
    this.owner = ownerOf(said, this.owner)
    const last = this.bills.at(-1)
    // "老公午饭26，我的18"
    const thing = thingOf(before, after) || (last && /(?:我|Ｐ)的?¤/.test(said) ? last.remark : '')
    const meaning = meaningOf(said, thing, amount.cents, amount.hasCurrency)
    this.earlier = meaning === 'listPrice' || meaning === 'noMoney' ? before : []
    if (meaning === 'listPrice' || meaning === 'noMoney') return
    if (meaning === 'unpaid') this.unread.push({ cents: amount.cents, isUnclear: false })
    else if (last && meaning === 'finalPrice') last.amount = amount.cents
    else if (last && meaning === 'change') last.amount -= amount.cents
    else if (meaning === 'sum' && this.isSumOfBills(phrase)) return
    else if (meaning === 'unclear' || !(thing || amount.hasCurrency))
      this.unread.push({ cents: amount.cents, isUnclear: true })
    else {
      const isIncome = incomeWords.test(said) && !expenseWords.test(said)
      const isLikeLast = last && thing === last.remark
      this.bills.push({
        remark: thing,
        amount: amount.cents * timesOf(line, phrase),
        flowType: isIncome ? 'income' : isLikeLast ? last.flowType : 'expense',
        owner: this.owner,
        day: this.day,
      })
    }
  }

  /** "早饭5，午饭25，一共30" names no third bill. In "一节课180 上了4节 共720" the sum is what the first one costs. */
  private isSumOfBills({ before, amount: { cents } }: Phrase): boolean {
    const last = this.bills.at(-1)
    if (!last) return false
    const counted = before.find((token) => token.kind === 'count')
    const isForAll = counted !== undefined && last.amount * counted.number === cents
    if (isForAll) last.amount = cents
    const all = this.bills.reduce((sum, { amount }) => sum + amount, 0)
    return isForAll || all === cents || !thingOf(before, [])
  }
}

const dayIn = (tokens: Token[]) => tokens.findLast((token) => token.kind === 'day')?.day

const saidAround = (before: Token[], after: Token[]) =>
  `${markedText(before)}¤${markedText(after)}`.replace(/\s*¤\s*/, '¤')

/** "三张票每张45" costs three times that much. */
function timesOf(line: Token[], { before, after }: Phrase): number {
  const counts = line.filter((token) => token.kind === 'count')
  const one = [before.at(-1), after[0]].find((token) => token?.kind === 'count' && token.number === 1)
  const counted = counts.find(
    (count) => one?.kind === 'count' && count !== one && count.measure === one.measure,
  )
  return counted?.number ?? 1
}
