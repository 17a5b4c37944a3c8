import { fits } from './width'
import { wordKinds } from './words'
import { segmenter, wordsIn } from './wordsIn'

/** "课" alone is short for it, and the others are none in "广州市中小学", "广西区分行", "宽城区民丰路" and "饺子馆外卖". */
const mayBreak = /^(课程|市[中南北]|区[分民]|后开|圈套|垫被|.外)$/
const isOneWord = (text: string) =>
  /^\p{Script=Han}+$/u.test(text) &&
  !mayBreak.test(text) &&
  (wordKinds.has(text) || [...segmenter.segment(text)].length === 1)

const isNumber = /[两三四五六七八九十几]/
const isMeasure = /^[本张条只件双盒瓶袋包支点](?!来|次|子|装)/

/**
 * "市民健身中心" and not "民健身中心" of "大连市民健身中心游泳馆": whatever a name has lost, it is cut between words. A sign
 * that it has lost comes back where there is room, or the rest of that word goes too.
 */
export function unbroken(text: string, name: string): string {
  const from = text.indexOf(name)
  if (from < 0 || name === text) return name
  const words = wordsIn(text)
  const wordOver = (place: number) =>
    words.find(
      (word) =>
        word.from < place &&
        word.to > place &&
        (place === word.from + 1 || place === word.to - 1) &&
        isOneWord(word.text),
    )
  const [first, last] = [wordOver(from), wordOver(from + name.length)]
  const start = first?.from ?? from
  // "两本题"
  const begin = isNumber.test(text.charAt(start - 1)) && isMeasure.test(name) ? start - 1 : start
  const end = last?.to ?? from + name.length
  const whole = text.slice(begin, end)
  if (fits(whole)) return whole
  return text.slice(first?.to ?? from, last?.from ?? from + name.length).trim() || name
}
