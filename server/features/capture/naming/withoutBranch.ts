import { namesNothing } from '../names'
import { type Word, wordsIn } from './wordsIn'

const isRoad = /^[东西南北中]?(路|街|大道)店?$/
export const isLastOfBranch = /^([街路]|广场|[总分])?店$/
export const isOfShop = ({ kind }: Word) =>
  ['shop', 'maker', 'house', 'thing', 'stuff', 'class'].includes(kind)
const isSaid = ({ kind }: Word) => kind === 'deed' || kind === 'link'

/** Where "龙津东路" begins, also where it falls apart into single signs. */
function roadIn(words: readonly Word[]): number {
  const road = words.findIndex(({ text }, place) => place > 1 && isRoad.test(text))
  let from = road - 1
  const isSingle = (place: number) => words[place]?.text.length === 1
  while (
    from > Math.max(road - 3, 1) &&
    isSingle(from) &&
    (isSingle(from - 1) || /[东西南北中大小前后]/.test(words[from]?.text ?? ''))
  )
    from -= 1
  return from
}

const longestBranch = 12

/** "海滨北路店" and "东湖路站" tell only which one of a chain's it was. */
export function isBranchAlone(text: string): boolean {
  if (text.length > longestBranch) return false
  const words = wordsIn(text)
  const last = words.at(-1)?.text ?? ''
  return (
    (isLastOfBranch.test(last) || /^(站|校区)$/.test(last)) &&
    !words.some((word) => isOfShop(word) && word.kind !== 'house')
  )
}

const endsShop = /^[馆坊社铺轩阁庄斋店城园堂楼]$/
/** "下沙" behind "跳跳蹦床公园" is in no dictionary. */
function withoutRest(shop: readonly Word[]): readonly Word[] {
  const end = shop.findLastIndex((word) => isOfShop(word) || endsShop.test(word.text)) + 1
  const isRest = ({ kind, text }: Word) =>
    kind === 'other' && /^(?![记家屋居吧行会院所部])\p{Script=Han}$/u.test(text)
  return end > 0 && shop.slice(end).every(isRest) ? shop.slice(0, end) : shop
}

/** "小米之家" of "小米之家江汉路步行街店": a shop is known without its branch. */
export function withoutBranch(text: string): string {
  const words = wordsIn(text)
  if (!isLastOfBranch.test(words.at(-1)?.text ?? '')) return text
  const road = roadIn(words)
  const begin = words.findIndex(({ from, kind }, place) => from > 1 && (kind === 'place' || place === road))
  const [shop, branch] = [withoutRest(words.slice(0, Math.max(begin, 0))), words.slice(begin)]
  // "学院" of "教工路学院店"
  const isOther = (word: Word) => isOfShop(word) && !(word.kind === 'house' && word === branch.at(-2))
  const isName =
    shop.some(({ kind }) => kind !== 'place') &&
    !shop.some(({ kind }) => kind === 'shop') &&
    shop.filter(isSaid).length < 2 &&
    !branch.some(isOther)
  const name = text.slice(0, shop.at(-1)?.to).replace(/[^\p{L}\p{N})）]+$/u, '')
  return isName && !namesNothing(name) ? name : text
}
