import {
  changeWords,
  correctionWords,
  expenseWords,
  finalPrices,
  incomeWords,
  listPrices,
  otherFigures,
  otherPeople,
  questionWords,
  sums,
  unpaidWords,
} from '../../core/words'
import { cut, type Token } from './reading/cut'
import { type Owner, ownerOf } from './reading/owner'
import { type Phrase, phrasesOf } from './reading/phrases'
import { thingOf } from './reading/thing'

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

interface Reading {
  bills: SpokenBill[]
  /** cents: money of which no bill came. */
  unread: number[]
  /** A bill that stands already is to be changed or deleted. */
  isCorrection: boolean
}

/** Above it the figures are a number of something, such as a phone. */
const mostCents = 10 ** 9

/**
 * Reads a text such as "昨天午饭25，老公打车18.5元". It is cut into tokens, each amount gets the words that belong to
 * it, and these tell whether it is a bill, whose and of which day. In doubt there is none.
 */
export function readText(text: string, today: string, partnerNames: string[]): Reading {
  const reading: Reading = { bills: [], unread: [], isCorrection: isCorrection(text) }
  if (reading.isCorrection) return reading
  let [day, owner]: [string, Owner] = [today, 'self']
  let meaning: Meaning = 'bill'
  /** What was said before without a price of its own. */
  let earlier: Token[] = []
  for (const line of linesOf(cut(text, today, partnerNames))) {
    const phrases = phrasesOf(line)
    day = (phrases.length === 0 && dayIn(line)) || day
    if (phrases.length === 0) earlier = [...line, linePause]
    for (const phrase of phrases) {
      const { amount, after } = phrase
      const all = [...earlier, ...phrase.before]
      const before = thingOf(phrase.before, []) ? phrase.before : all
      const said = `${textOf(before)}¤${textOf(after)}`.replace(/\s*¤\s*/, '¤')
      day = dayIn([...phrase.before, ...after]) ?? day
      owner = ownerOf(said, owner)
      // "3和8"
      if (!/^[和或]¤/.test(said)) meaning = meaningOf(said, amount)
      earlier = ['listPrice', 'noMoney'].includes(meaning) ? all : []
      const last = reading.bills.at(-1)
      const remark = thingOf(all, after)
      if (meaning === 'unpaid') reading.unread.push(amount.cents)
      if (last && meaning === 'finalPrice') last.amount = amount.cents
      else if (last && meaning === 'change') last.amount -= amount.cents
      else if (meaning === 'sum' && isSumOf(reading.bills, phrase)) continue
      else if (['bill', 'finalPrice', 'sum'].includes(meaning) && (remark || amount.hasCurrency)) {
        const flowType = incomeWords.test(said) && !expenseWords.test(said) ? 'income' : 'expense'
        reading.bills.push({ remark, amount: amount.cents * timesOf(line, phrase), flowType, owner, day })
      }
    }
  }
  return reading
}

export const readSentence = (text: string, today: string, partnerNames: string[] = []): SpokenBill[] =>
  readText(text, today, partnerNames).bills

/** "早饭8块 啊不对是9块" corrects what it says itself. */
const isCorrection = (text: string) => correctionWords.test(text) && !/\d[^\d]*不对是?\d/.test(text)

type Meaning = 'bill' | 'listPrice' | 'finalPrice' | 'sum' | 'change' | 'unpaid' | 'noMoney'

function meaningOf(said: string, { cents, hasCurrency }: Phrase['amount']): Meaning {
  if (cents === 0 || cents >= mostCents || otherFigures.test(said)) return 'noMoney'
  if (changeWords.test(said)) return 'change'
  if (finalPrices.test(said)) return 'finalPrice'
  if (listPrices.test(said)) return 'listPrice'
  if ([unpaidWords, otherPeople, questionWords].some((words) => words.test(said))) return 'unpaid'
  if (sums.test(said)) return 'sum'
  return said === '¤' && !hasCurrency ? 'noMoney' : 'bill'
}

const linePause: Token = { kind: 'pause', text: '\n' }

function linesOf(tokens: Token[]): Token[][] {
  const lines: Token[][] = [[]]
  for (const token of tokens) {
    if (token.kind === 'pause' && token.text.includes('\n')) lines.push([])
    else lines.at(-1)?.push(token)
  }
  return lines
}

const dayIn = (tokens: Token[]) => tokens.findLast((token) => token.kind === 'day')?.day

const marks: Partial<Record<Token['kind'], string>> = { day: '', partner: 'Ｐ', both: 'Ｗ' }
const textOf = (tokens: Token[]) => tokens.map(({ kind, text }) => marks[kind] ?? text).join('')

/** "早饭5，午饭25，一共30" names no third bill. In "一节课180 上了4节 共720" the sum is what the first one costs. */
function isSumOf(bills: SpokenBill[], { before, amount: { cents } }: Phrase): boolean {
  const last = bills.at(-1)
  if (!last) return false
  const counted = before.find((token) => token.kind === 'count')
  const isForAll = counted !== undefined && last.amount * counted.number === cents
  if (isForAll) last.amount = cents
  return isForAll || !thingOf(before, []) || bills.reduce((sum, { amount }) => sum + amount, 0) === cents
}

/** "三张票每张45" costs three times that much. */
function timesOf(line: Token[], { before, after }: Phrase): number {
  const counts = line.filter((token) => token.kind === 'count')
  const one = [before.at(-1), after[0]].find((token) => token?.kind === 'count' && token.number === 1)
  const counted = counts.find(
    (count) => one?.kind === 'count' && count !== one && count.measure === one.measure,
  )
  return counted?.number ?? 1
}
