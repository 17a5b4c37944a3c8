import { correctionWords } from '../../core/words'
import { BillReader, type SpokenBill } from './reading/BillReader'
import { cut, type Token } from './reading/cut'
import { ownerOfAll } from './reading/owner'

interface Reading extends Pick<BillReader, 'bills' | 'unread'> {
  /** A bill that stands already is to be changed or deleted. */
  isCorrection: boolean
}

/**
 * Reads a text such as "昨天午饭25，老公打车18.5元": it is cut into tokens (`cut`), each amount gets the words that belong
 * to it (`phrasesOf`), and these tell what it means (`meaningOf`), for what (`thingOf`), and whose it is (`ownerOf`). In
 * doubt there is no bill.
 */
export function readText(text: string, today: string, partnerNames: string[]): Reading {
  const reader = new BillReader(today)
  const isCorrection = correctionWords.test(text) && !correctsItself.test(text)
  const tokens = cut(text, today, partnerNames)
  if (!isCorrection) for (const line of linesOf(tokens)) reader.readLine(line)
  const owner = ownerOfAll(tokens)
  const bills = owner ? reader.bills.map((bill) => ({ ...bill, owner })) : reader.bills
  return { bills, unread: reader.unread, isCorrection }
}

export const readSentence = (text: string, today: string, partnerNames: string[] = []): SpokenBill[] =>
  readText(text, today, partnerNames).bills

/** "早饭8块 啊不对是9块" */
const correctsItself = /\d[^\d]*不对是?\d/

function linesOf(tokens: Token[]): Token[][] {
  const lines: Token[][] = [[]]
  for (const token of tokens) {
    if (token.kind === 'pause' && token.text.includes('\n')) lines.push([])
    else lines.at(-1)?.push(token)
  }
  return lines
}
