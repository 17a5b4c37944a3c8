import { describe, expect, test } from 'vitest'
import { cut } from './cut'
import { dayAt } from './days'
import { numberOf } from './figures'
import { meantBill } from './meantBill'
import { ownerOf } from './owner'
import { phrasesOf } from './phrases'
import { thingOf } from './thing'

/** A Wednesday. */
const today = '2026-11-18'

test.each([
  ['两百五', 250],
  ['一百零二', 102],
  ['1万2', 12_000],
  ['3k5', 3500],
  ['2千5百', 2500],
  ['一万零八百', 10_800],
  ['二五', null],
])('%s is %j', (numeral, number) => {
  expect(numberOf(numeral)).toBe(number)
})

test.each<[string, string | undefined]>([
  ['前天晚上', '2026-11-16'],
  ['周三', today],
  ['周六', '2026-11-14'],
  ['上周四', '2026-11-12'],
  ['上上周五', '2026-11-06'],
  ['25号', '2026-10-25'],
  ['31号', '2026-10-31'],
  ['上个月5号', '2026-10-05'],
  ['12/24', '2025-12-24'],
  ['两天前', '2026-11-16'],
  ['双11那天', '2026-11-11'],
  ['5号房租', '2026-11-05'],
  ['下周五', undefined],
  ['5号电池', undefined],
  ['2月30日', undefined],
  ['12.5 咖啡', undefined],
])('%s is %s', (text, day) => {
  expect(dayAt(text, 0, today)?.day).toBe(day)
})

/** Amounts as <25>, counts as (2杯), days as [11-17], people as P and W, pauses as _. */
const drawn = (text: string) =>
  cut(text, today, ['小本'])
    .map((token) => {
      const { kind, text } = token
      if (kind === 'amount') return `<${token.cents / 100}>`
      if (kind === 'day') return `[${token.day.slice(5)}]`
      return { count: `(${text})`, partner: 'P', both: 'W', pause: '_', word: text }[kind]
    })
    .join('')

test.each([
  ['昨天买了2杯奶茶30', '[11-17]买了(2杯)奶茶<30>'],
  ['小本和我们吃面，16块5', 'P和W吃面_<16.5>'],
  ['7-11的小本子 G1024 12:30', '7-11的小本子_G1024_12:30'],
  ['1. 猫粮 ¥1,200\n2. 罐头 5毛', '_猫粮_<1200>__罐头_<0.5>'],
  ['午饭25+3 包子2*3，２６块', '午饭<28>_包子<6>_<26>'],
])('%j is cut into %s', (text, tokens) => {
  expect(drawn(text)).toBe(tokens)
})

test.each([
  ['午饭25晚饭30', ['午饭', '晚饭']],
  ['20块奶茶 30块火锅', ['奶茶', '火锅']],
  ['给猫洗澡80 给自己剪头35 活得不如猫', ['给猫洗澡', '给自己剪头']],
  ['换屏花了480', ['换屏']],
])('the amounts of "%s" are for %j', (text, things) => {
  const phrases = phrasesOf(cut(text, today, []))
  expect(phrases.map(({ before, after }) => thingOf(before, after))).toEqual(things)
})

test.each([
  ['Ｐ打车¤', 'partner'],
  ['给Ｐ买花¤', 'self'],
  ['Ｐ给我买了大衣¤', 'partner'],
  ['Ｐ给我转了¤', 'self'],
  ['和Ｐ吃饭¤', 'both'],
  ['和同事一起吃饭¤', 'self'],
  ['Ｐ在加班，我吃了炸鸡¤', 'self'],
  ['晚饭¤是Ｐ付的', 'partner'],
  ['打车¤', 'both'],
] as const)('%s is of %s', (said, owner) => {
  expect(ownerOf(said, 'both')).toBe(owner)
})

describe('the bill that is meant', () => {
  const bills = [
    { remark: '打车', category_name: '交通', amount: 1800 },
    { remark: '午饭', category_name: '餐饮', amount: 2500 },
    { remark: '早饭', category_name: '餐饮', amount: 800 },
  ]
  test.each([
    ['把打车改成25', '打车'],
    ['删掉刚才那笔', '打车'],
    ['不对，是28', '打车'],
    ['取消午饭25', '午饭'],
    ['刚才的8块记重了', '早饭'],
    ['把地铁改成8', undefined],
  ])('by "%s"', (text, remark) => {
    expect(meantBill(text, bills, today)?.remark).toBe(remark)
  })
})
