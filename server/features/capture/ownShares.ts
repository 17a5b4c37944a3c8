import { smaller } from './besideAmounts'
import { textOf } from './listLines'
import { moneyOf } from './money'
import { hasAmount, linesOf, sizeOf, type Word, widthOf } from './screenWords'

/** "统筹支付270.44元 现金支付132.46元" */
const part = /(\p{Script=Han}{2,10})[:：\s]*([¥￥]?\s?\d[\d,]*\.\d{1,2})元?/gu
const ofAll = /^(医疗费?)?(总|合计|费用)/
/** What somebody's own account there holds is theirs. */
const ofPatient = /^(个人|个账|自付|自费|现金)/
const ofInsurance = /^(统筹|医保|医疗保险|基金|保险)\S{0,4}(支付|报销|金额)?$/
/** Between what a hospital has asked for and who has paid it. */
const mostLines = 4

interface Part {
  label: string
  cents: number
}

const partsIn = (line: Word[]): Part[] =>
  Array.from(textOf(line).matchAll(part), ([, label = '', amount = '']) => ({
    label,
    cents: moneyOf(amount.replace(/\s/g, ''))?.cents ?? 0,
  }))
const sumOf = (some: Part[]) => some.reduce((sum, { cents }) => sum + cents, 0)

/** Of what a hospital has asked for the insurance may have paid a part, as it says below or beside: only the rest counts. */
export function withOwnShares(words: Word[]): Word[] {
  const lines = linesOf(words)
  const shares = new Map<Word, number>()
  const told = new Set<Word>()
  for (const [place, line] of lines.entries()) {
    const parts = partsIn(line)
    const [insured, own] = [ofInsurance, ofPatient].map((form) =>
      parts.filter(({ label }) => form.test(label)),
    ) as [Part[], Part[]]
    if (insured.length + own.length === 0) continue
    const all = parts.find(({ label }) => ofAll.test(label))
    const above = lines.slice(Math.max(place - mostLines, 0), place).flat()
    const amount = all
      ? line.findLast(({ text }) => hasAmount(text))
      : above.findLast((word) => isMadeOf(word, parts, line))
    if (!amount) continue
    for (const word of line) if (moneyOf(word.text) || word.text.match(part)) told.add(word)
    told.delete(amount)
    const asked = all?.cents ?? moneyOf(amount.text)?.cents ?? 0
    shares.set(amount, all && own.length > 0 ? sumOf(own) : asked - sumOf(insured))
  }
  return words.flatMap((word) => {
    const share = shares.get(word)
    if (share === undefined) return told.has(word) ? [] : word
    const text = `${(share / 100).toFixed(2)}元`
    const width = ((word.right - word.left) * widthOf(text)) / widthOf(word.text)
    return { ...word, text, left: word.right - width }
  })
}

/** Only the insurance's part may stand below it, in smaller letters than another payment. */
function isMadeOf(amount: Word, parts: Part[], line: Word[]): boolean {
  const cents = moneyOf(amount.text)?.cents ?? 0
  const areSmaller = line.every((word) => sizeOf(word) < sizeOf(amount) * smaller)
  return parts.length > 1 ? cents === sumOf(parts) : areSmaller && cents >= sumOf(parts)
}
