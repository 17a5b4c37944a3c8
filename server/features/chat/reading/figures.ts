const digits = ['零〇０', '一壹', '二两俩贰', '三仨叁', '四肆', '五伍', '六陆', '七柒', '八捌', '九玖']
const digitOf = new Map(digits.flatMap((list, digit) => Array.from(list, (sign) => [sign, digit] as const)))
const units: Record<string, number> = {
  ...{ 十: 10, 拾: 10, 百: 100, 佰: 100, 千: 1000, 仟: 1000, k: 1000 },
  ...{ 万: 10_000, w: 10_000, 亿: 100_000_000 },
}

const sign = `[${digits.join('')}]`
const latin = '\\d{1,3}(?:,\\d{3})+(?:\\.\\d+)?|\\d+(?:\\.{1,2}\\d+)?'

/** "35", "1,200", "三十五", "两百五" or "1万2", as it may stand in a text. */
export const figure = `(?:(?:${latin})(?:(?:[十百千万亿]|[kw](?![a-z]))+(?:\\d(?![\\d.]))?)?|(?:${sign}|[十百千廿卅])(?:${sign}|[十拾百佰千仟万亿廿卅]){0,20})`

/** "一百二" is 120, "一百零二" 102, "3k5" 3500. Nothing for figures that were only read out. */
export function numberOf(numeral: string): number | null {
  let [sum, current, last, hasDigit] = [0, 0, 10, false]
  const pieces = numeral
    .toLowerCase()
    .replaceAll(',', '')
    .replaceAll('..', '.')
    .replaceAll('廿', '二十')
    .replaceAll('卅', '三十')
    .match(/\d+(?:\.\d+)?|./g)
  for (const piece of pieces ?? []) {
    const unit = units[piece]
    const digit = digitOf.get(piece) ?? Number(piece)
    if (unit) {
      sum = unit < 10_000 ? sum + (hasDigit ? current : 1) * unit : (sum + current || 1) * unit
      current = 0
      last = unit
      hasDigit = false
    } else if (hasDigit) return null
    else if (digit === 0 && digitOf.has(piece) && sum > 0) last = 10
    else {
      current = digit
      hasDigit = true
    }
  }
  return sum + current * (last / 10)
}

/** A number in a text. Whether it is money has to be found out. */
export interface Figure {
  from: number
  to: number
  /** As it was written, without its currency. */
  numeral: string
  value: number
  /** "块" or "元", also "毛": "3毛" has the value 0.3. */
  currency: string
}

/** "12块5" is 12.5, but "12块5个" may be five things for 12. */
export type IsTenth = (text: string, figure: Figure, end: number, value: number) => boolean

const tenth = `(?:${sign}|\\d|半)`
const atNumeral = new RegExp(`([¥￥]\\s*)?(${figure})`, 'iy')
const atYuan = new RegExp(
  `(\\s*(元|块儿?|快(?![递乐餐点])|圆|塊|蚊))(?:钱(?!包)|(零)?(${tenth}|\\d\\d)(?![\\d.十百千])(?:[毛角](?:(${tenth})分?(?![\\d.十百千钟]))?|分(?![钟不没]))?)?`,
  'y',
)
const atJiao = new RegExp(`([毛角])(?:钱|(${tenth})分?(?![\\d.十百千]))?(?![巾毡衣线笔])|分钱`, 'y')

/** "两斤半", "一个半小时", but no "220对半" */
const andHalf = /(?![对一])[\u4e00-\u9fff]半(?![价折])/y

const matchAt = (pattern: RegExp, text: string, place: number) => {
  pattern.lastIndex = place
  return pattern.exec(text)
}
const digitIn = (text = '零') => (text === '半' ? 5 : (digitOf.get(text) ?? Number(text)))
const rounded = (value: number) => Math.round(value * 1000) / 1000

/** Also those of days: a dozen bills, each with its own, have 36. Twice as many take three times as long. */
export const mostFigures = 40

/** But "一周三百块" is 300 a week. */
const weekday = /(?:周|星期|礼拜)[一二三四五六](?![十百千万块元毛])/
/** "021-5550 1234", "138 1234 5678" */
const phoneNumber = /(?:0\d{2,3}[-\s]?\d{3,4}|1[3-9]\d[-\s]\d{4}|[48]00[-\s]?\d{3,4})[-\s]?\d{3,4}(?![\d.])/
const noFigure = new RegExp(`${weekday.source}|${phoneNumber.source}`, 'y')

/** One more than are read shows that there are too many. */
export function figuresIn(text: string, isTenth: IsTenth): Figure[] {
  const figures: Figure[] = []
  for (let place = 0; place < text.length && figures.length <= mostFigures; ) {
    const [other] = matchAt(noFigure, text, place) ?? []
    const found = other ? null : figureAt(text, place, isTenth)
    if (found) figures.push(found)
    place = found ? found.to : place + (other?.length ?? 1)
  }
  return figures
}

function figureAt(text: string, from: number, isTenth: IsTenth): Figure | null {
  const [, mark = '', longest = ''] = matchAt(atNumeral, text, from) ?? []
  let numeral = longest
  // Of "二十五六" only the beginning is a number.
  while (numeral && numberOf(numeral) === null) numeral = numeral.slice(0, -1)
  if (!numeral) return null
  const value = numberOf(numeral) ?? 0
  const to = from + mark.length + numeral.length
  const found = { from, to, numeral, value, currency: mark.trim() }
  const yuan = matchAt(atYuan, text, to)
  if (yuan) {
    const [all, unit = '', currency = '', zero, first, second] = yuan
    const figure = { ...found, currency, to: to + (first ? unit : all).length }
    if (!first) return figure
    const isCents = first.length > 1 || ((zero || all.endsWith('分')) && !/[毛角]/.test(all))
    const rest = isCents ? digitIn(first) / 100 : digitIn(first) / 10 + digitIn(second) / 100
    const end = to + all.length
    const sum = rounded(value + rest)
    return /[毛角分]$/.test(all) || isTenth(text, figure, end, sum)
      ? { ...figure, to: end, value: sum }
      : figure
  }
  const jiao = matchAt(atJiao, text, to)
  if (!jiao) return matchAt(andHalf, text, to) ? { ...found, value: value + 0.5 } : found
  const [all, currency = '分', cents] = jiao
  const worth = currency === '分' ? value / 100 : value / 10 + digitIn(cents) / 100
  return { ...found, to: to + all.length, value: rounded(worth), currency }
}
