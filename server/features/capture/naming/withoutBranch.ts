import { namesNothing } from '../names'
import { type Word, wordsIn } from './wordsIn'

const isRoad = /^[东西南北中]?(路|街|大道)店?$/
const isLastOfBranch = /^([街路]|广场|[总分])?店$/
export const isOfShop = ({ kind }: Word) =>
  ['shop', 'maker', 'house', 'thing', 'stuff', 'class'].includes(kind)
const isSaid = ({ kind }: Word) => kind === 'deed' || kind === 'link'

/** Where "龙津东路" begins, also where it falls apart into single signs. */
function roadIn(words: Word[]): number {
  const road = words.findIndex(({ text }, place) => place > 1 && isRoad.test(text))
  let from = road - 1
  while (from > Math.max(road - 3, 1) && words[from]?.text.length === 1) from -= 1
  return from
}

/** "小米之家" of "小米之家江汉路步行街店": a shop is known without its branch. */
export function withoutBranch(text: string): string {
  const words = wordsIn(text)
  if (!isLastOfBranch.test(words.at(-1)?.text ?? '')) return text
  const road = roadIn(words)
  const nameBefore = (place: number) => text.slice(0, words[place]?.from).replace(/[^\p{L}\p{N})）]+$/u, '')
  const from = words.findIndex(
    ({ kind }, place) => (kind === 'place' || place === road) && nameBefore(place).length > 1,
  )
  const [shop, branch] = [words.slice(0, Math.max(from, 0)), words.slice(from)]
  const isName =
    shop.some(({ kind }) => kind !== 'place') &&
    !shop.some(({ kind }) => kind === 'shop') &&
    shop.filter(isSaid).length < 2 &&
    !branch.some(isOfShop)
  return isName && !namesNothing(nameBefore(from)) ? nameBefore(from) : text
}
