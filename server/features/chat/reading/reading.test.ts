import { describe, expect, test } from 'vitest'
import { cut } from './cut'
import { dayAt } from './days'
import { numberOf } from './figures'
import { meantBill } from './meantBill'
import { ownerOf } from './owner'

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
  ['双11前一天', '2026-11-10'],
  ['5号房租', '2026-11-05'],
  ['下周五', undefined],
  ['5号电池', undefined],
  ['2月30日', undefined],
  ['12.5 咖啡', undefined],
])('%s is %s', (text, day) => {
  expect(dayAt(text, 0, today)?.day).toBe(day)
})

/** Amounts as <25>, days as [11-17], people as P and W, pauses as _. */
const drawn = (text: string) =>
  cut(text, today, ['小本'])
    .map((token) => {
      if (token.kind === 'amount') return `<${token.cents / 100}>`
      if (token.kind === 'day') return `[${token.day.slice(5)}]`
      return { partner: 'P', both: 'W', pause: '_', word: token.text }[token.kind]
    })
    .join('')

test.each([
  ['昨天买了奶茶30', '[11-17]买了奶茶<30>'],
  ['小本和我们吃面，16块5', 'P和W吃面_<16.5>'],
  ['小本子5毛，２６块', '小本子<0.5>_<26>'],
  ['客户021-5550 1234，午饭30', '客户021-5550_1234_午饭<30>'],
])('%j is cut into %s', (text, tokens) => {
  expect(drawn(text)).toBe(tokens)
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

test.each([
  ['其实花了25', '午饭'],
  ['其实水果花了25', undefined],
])('"%s" gives another amount to %s', (text, remark) => {
  const bills = [
    { remark: '午饭', category_name: '餐饮', amount: 2800, day: today },
    { remark: '花', category_name: '礼物', amount: 2500, day: today },
  ]
  expect(meantBill(text, bills, today, { hasNewPrice: true })?.remark).toBe(remark)
})

describe('the bill that is meant', () => {
  const bills = [
    { remark: '打车', category_name: '交通', amount: 1800, day: today },
    { remark: '咖啡', category_name: '咖啡', amount: 2100, day: today },
    { remark: '午饭', category_name: '餐饮', amount: 2500, day: today },
    { remark: '咖啡', category_name: '咖啡', amount: 1900, day: '2026-11-17' },
    { remark: '早饭', category_name: '餐饮', amount: 800, day: '2026-11-17' },
  ]
  test.each([
    ['把打车改成25', '打车'],
    ['删掉刚才那笔', '打车'],
    ['不对，是28', '打车'],
    ['取消午饭25', '午饭'],
    ['刚才的8块记重了', '早饭'],
    ['午饭记成52了', '午饭'],
    ['午饭记成52了，应该是25', '午饭'],
    ['刚才那笔是小本付的', '打车'],
    ['刚才那笔是共同的', '打车'],
    ['打车那笔记到昨天', '打车'],
    ['删掉昨天的咖啡', '咖啡 11-17'],
    ['把地铁改成8', undefined],
    ['不是昨天，是前天', '咖啡 11-17'],
    ['记错了，是小本打的车', '打车'],
    ['日期错了', '打车'],
  ])('by "%s"', (text, remark) => {
    const bill = meantBill(text, bills, today)
    const day = bill?.day === today ? '' : ` ${bill?.day.slice(5)}`
    expect(bill && (remark?.includes(' ') ? bill.remark + day : bill.remark)).toBe(remark)
  })
})
