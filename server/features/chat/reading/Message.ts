import { type Figure, figuresIn, type IsTenth } from './figures'

/** What somebody has written, as the models see it. */
export interface Message {
  text: string
  figures: Figure[]
}

/** Some keyboards have figures and letters as wide as a character. Each character keeps its place. */
export const narrow = (text: string) =>
  text
    .replace(/[０-９Ａ-Ｚａ-ｚ．＋－＊／＝％＠]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replace(/[A-Z]/g, (letter) => letter.toLowerCase())
    // The full stop lies on the same key.
    .replace(/(?<=\d)。(?=\d)/g, '.')

export const messageOf = (sentence: string, isTenth: IsTenth): Message => {
  const text = narrow(sentence)
  return { text, figures: figuresIn(text, isTenth) }
}

const pause = /[\s，,.。；;！!？?…~～：:（()）、|/+“”"]/
const everyPause = new RegExp(pause, 'g')
export const isPause = (sign = '') => pause.test(sign)
export const countPauses = (text: string) => text.match(everyPause)?.length ?? 0

/** Chinese has no spaces that would tell where a word ends. */
export const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

export const isSame = (one: number, other: number) => Math.abs(one - other) < 0.0051

/** How large an amount is, roughly. */
export const sizeOf = (value: number) =>
  [0, 1, 3, 10, 30, 100, 300, 1000, 3000, 10_000, 100_000].findLastIndex((limit) => value >= limit)
