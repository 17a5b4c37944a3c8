import { knowsThing } from '../category/categoryByWords'
import { moneyAtEnd } from './money'
import { isCity, namesKind, namesNothing } from './names'
import { isAnyAccount, isKindOfBook } from './ownBook'
import { withoutNotes } from './payments'

/** Whatever became of a payment, how it was made, and what stands before its day, as "订票日期" does. */
const isState = /[付款账收支退取消成完待已转存入出]|(日期|时间|编?号|方式|类型|地点|人数)$/

const gap = '[\\s:：·•|｜/]'
const name = '(\\p{Script=Han}{2,4}|[A-Za-z]{2,10})'
/** "嘉怡：螺蛳粉" */
const nameFirst = new RegExp(`^${name}(?=$|${gap})`, 'u')
/** "12:02 嘉怡", whose gap may be lost */
const nameLast = new RegExp(`(?<=${gap}|\\d)${name}$`, 'u')

const fewest = 4

/** In a book of two it may say beside each payment who has made it, which tells nothing of what that was. */
export function withoutMembers(blocks: string[][]): string[][] {
  const paid = blocks.filter((block) => block.some((line) => moneyAtEnd(withoutNotes(line))))
  // Below "转账" it tells who has got it.
  const sent = paid.filter((block) => /转[账帐]|红包|[汇收付]款/.test(block.join(' ')))
  if (paid.length < fewest || sent.length > paid.length / 4) return blocks
  const counts = new Map<string, number>()
  for (const block of paid) {
    // What stands first names the payment itself.
    const [, ...others] = block.filter((line) => /\p{L}/u.test(line))
    const names = others.flatMap((line) =>
      [nameFirst, nameLast].flatMap((form) => form.exec(line)?.[1] ?? []),
    )
    for (const one of new Set(names)) counts.set(one, (counts.get(one) ?? 0) + 1)
  }
  const tellsOther = (text: string) =>
    isState.test(text) ||
    [knowsThing, isKindOfBook, namesKind, namesNothing, isCity].some((tells) => tells(text)) ||
    isAnyAccount.test(text)
  const members = [...counts].filter(([text, count]) => count > 1 && !tellsOther(text))
  const all = members.reduce((sum, [, count]) => sum + count, 0)
  if (members.length === 0 || members.length > 2 || all < paid.length - 1 || all > paid.length) return blocks
  const isMember = (text = '') => members.some(([member]) => member === text)
  const without = (line: string) =>
    [nameFirst, nameLast].reduce(
      (rest, form) => (isMember(form.exec(rest)?.[1]) ? rest.replace(form, '') : rest),
      line,
    )
  const bare = new RegExp(`^${gap}+|${gap}+$`, 'gu')
  return blocks.map((block) =>
    paid.includes(block) ? block.map((line) => without(line).replace(bare, '')).filter(Boolean) : block,
  )
}
