import { bothWords, measureWords, partnerWords, properNames } from '../../../core/words'
import { dayAt } from './days'
import { figure, numberOf } from './figures'

export type Token =
  | { kind: 'amount'; text: string; cents: number; hasCurrency: boolean }
  | { kind: 'count'; text: string; number: number; measure: string }
  | { kind: 'day'; text: string; day: string }
  | { kind: 'partner' | 'both' | 'pause' | 'word'; text: string }

const pause =
  /[\s，,。；;、！!…~～：:（(）)|]+|[+＋/&](?=\s*\p{Script=Han})|(?<=[\d元块钱毛])(?:[了啦哦呀哈嘿]|\p{Extended_Pictographic})+/uy
/** Of a list: "1. 猫粮 189". */
const marker = /(?<=^|[\n，])\s*(?:\d{1,2}[.、)）](?!\d)|[-•*·](?!\d))\s*/y
/** Figures that belong to a time, a code, a model or a fraction. */
const codes = [
  '第\\d+',
  '\\d+(?:[:：/-]\\d+)+',
  '\\d+[度点米]\\d+',
  '买\\d送\\d',
  '0\\d+(?!\\.)',
  '\\d{8,}',
  '(?<![a-z])[a-z]\\d+',
  '(?:ps|iphone|ipad|mate|小米|苹果)\\s?\\d{1,2}(?!\\d)(?=[a-z]|的|\\s+\\d|换|贴|\\s*(?:手机|pro|max)|$)',
  '\\d+(?![kwr](?![a-z])|rmb|x\\d)[a-z]+\\d*[a-z]*',
  '(?<![a-z]|\\d\\s*)[x×*]\\s*\\d+(?![\\d.])',
]
const code = new RegExp(codes.join('|'), 'iy')
const name = new RegExp(properNames, 'iy')
/** Some keyboards write "3 斤" for "3斤". */
const measured = new RegExp(`(每|/|${figure})(?:(${measureWords})|\\s(${measureWords})(?=[\\s\\d]|$))`, 'iuy')
const price = new RegExp(
  `(?:[¥￥]\\s*)?(${figure})(?:\\s*(元|块|圆|蚊|rmb|r(?![a-z]))钱?(?:([\\d一二三四五六七八九半])(?![\\d.]|${measureWords})[毛角]?)?|\\s*([毛角])(\\d(?!\\d))?)?钱?`,
  'iy',
)
const both = new RegExp(bothWords, 'uy')

const marks: Partial<Record<Token['kind'], string>> = { day: '', partner: 'Ｐ', both: 'Ｗ' }

/** What was said, with a mark for the partner and one for the two together. When it was is left out. */
export const markedText = (tokens: Token[]) => tokens.map(({ kind, text }) => marks[kind] ?? text).join('')

type Reader = (text: string, place: number, today: string) => Token | null
const finds =
  (pattern: RegExp, kind: 'partner' | 'both' | 'pause' | 'word'): Reader =>
  (text, place) => {
    const [found] = matchAt(pattern, text, place) ?? []
    return found ? { kind, text: found } : null
  }
const findDay: Reader = (text, place, today) => {
  const found = dayAt(text, place, today)
  return found && { kind: 'day', text: text.slice(place, place + found.length), day: found.day }
}

/** Some keyboards have figures as wide as a character. */
const narrow = (text: string) =>
  text.replace(/[０-９．]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))

/** "昨天买了2杯奶茶30" as a day, a word, a count, a word and an amount. */
export function cut(sentence: string, today: string, partnerNames: string[]): Token[] {
  const partner = new RegExp(
    [...partnerNames.map((name) => name.replace(/[^\p{L}\d]/gu, '\\$&')), partnerWords].join('|'),
    'uy',
  )
  // What is asked for first wins: "小本子" is no 小本, "5号" a day and no count.
  const readers = [
    finds(marker, 'pause'),
    finds(name, 'word'),
    finds(partner, 'partner'),
    finds(both, 'both'),
    findDay,
    finds(code, 'word'),
    countAt,
    amountAt,
    finds(pause, 'pause'),
  ]
  const text = narrow(sentence)
  const tokens: Token[] = []
  for (let place = 0; place < text.length; ) {
    let token: Token | null = null
    for (const read of readers) token ??= read(text, place, today)
    const last = tokens.at(-1)
    if (token) tokens.push(token)
    else if (last?.kind === 'word') last.text += text[place]
    else tokens.push({ kind: 'word', text: text[place] ?? '' })
    place += token?.text.length ?? 1
  }
  return tokens
}

function matchAt(pattern: RegExp, text: string, place: number): RegExpExecArray | null {
  pattern.lastIndex = place
  return pattern.exec(text)
}

/** "25+3" and "15*2" are worked out, as on the keypad. */
const calculation = /\s*([+＋*×x])\s*(\d+(?:\.\d{1,2})?)[杯个份瓶张]?(?=\s|[，,。；;]|$)/iy

function countAt(text: string, place: number): Token | null {
  const [found, numeral = '', close, apart] = matchAt(measured, text, place) ?? []
  if (!found) return null
  const number = /[每/]/.test(numeral) ? 1 : (numberOf(numeral) ?? 0)
  return { kind: 'count', text: found, number, measure: close ?? apart ?? '' }
}

function amountAt(text: string, place: number): Token | null {
  const [found = '', numeral = '', currency, tenth = '', tenths, hundredth = ''] =
    matchAt(price, text, place) ?? []
  const number = numeral ? numberOf(numeral) : null
  if (number === null) return null
  const hasCurrency = Boolean(currency || tenths || /[¥￥]/.test(found))
  // "一点" and "三思" are words.
  if (!hasCurrency && /^[零一二两三四五六七八九]$|^[百千万]/.test(numeral)) return null
  const rest = tenth === '半' ? 5 : (numberOf(tenth) ?? 0)
  const yuan = tenths ? number / 10 + Number(hundredth) / 100 : number + rest / 10
  const [more = '', sign = '', other] = matchAt(calculation, text, place + found.length) ?? []
  const result = !more ? yuan : /[+＋]/.test(sign) ? yuan + Number(other) : yuan * Number(other)
  return { kind: 'amount', text: found + more, cents: Math.round(result * 1000) / 10, hasCurrency }
}
