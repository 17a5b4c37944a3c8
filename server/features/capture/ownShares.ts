import { textOf } from './listLines'
import { moneyOf } from './money'
import { hasAmount, linesOf, type Word, widthOf } from './screenWords'

/** "统筹支付270.44元 现金支付132.46元" */
const part = /(\p{Script=Han}{2,10})[:：\s]*([¥￥]?\s?\d[\d,]*\.\d{1,2})元?/gu
/** What somebody's own account there holds is theirs. */
const ofPatient = /个人|个账|账户|自付|自费|现金/
const ofInsurance = /统筹|医保|医疗保险|基金|报销/
/** Between what a hospital has asked for and who has paid it. */
const mostLines = 4

const sumOf = (some: { cents: number }[]) => some.reduce((sum, { cents }) => sum + cents, 0)

/** Of what a hospital has asked for the insurance may have paid a part, as it says below or beside: only the rest counts. */
export function withOwnShares(words: Word[]): Word[] {
  const lines = linesOf(words)
  const shares = new Map<Word, number>()
  const told = new Set<Word>()
  for (const [place, line] of lines.entries()) {
    const parts = Array.from(textOf(line).matchAll(part), ([, label = '', amount = '']) => ({
      cents: moneyOf(amount.replace(/\s/g, ''))?.cents ?? 0,
      isInsured: ofInsurance.test(label) && !ofPatient.test(label),
      isOwn: ofPatient.test(label),
    }))
    const insured = parts.filter(({ isInsured }) => isInsured)
    if (insured.length === 0 && !parts.some(({ isOwn }) => isOwn)) continue
    const all = sumOf(parts)
    // "总费用 86.00 医保支付 60.20 自付 25.80"
    const isWhole = parts.some(({ cents }) => cents > 0 && cents * 2 === all)
    const above = lines.slice(Math.max(place - mostLines, 0), place).flat()
    const amount = isWhole
      ? line.findLast(({ text }) => hasAmount(text))
      : above.findLast(({ text }) => {
          const cents = moneyOf(text)?.cents ?? 0
          return cents === all || (insured.length === parts.length && cents > all)
        })
    if (!amount) continue
    for (const word of line) if (moneyOf(word.text) || word.text.match(part)) told.add(word)
    told.delete(amount)
    shares.set(amount, (isWhole ? all / 2 : (moneyOf(amount.text)?.cents ?? 0)) - sumOf(insured))
  }
  return words.flatMap((word) => {
    const share = shares.get(word)
    if (share === undefined) return told.has(word) ? [] : word
    const text = `${(share / 100).toFixed(2)}元`
    return {
      ...word,
      text,
      left: word.right - ((word.right - word.left) * widthOf(text)) / widthOf(word.text),
    }
  })
}
