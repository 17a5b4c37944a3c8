import { expect, test } from 'vitest'
import { mergePictures, readBills } from './readBills'

const today = '2027-01-03'

/** Each with its lines as they are read, and its bills. */
const lists: [list: string, lines: string[], bills: string[]][] = [
  [
    'name and amount side by side, the time below',
    [
      ...['10:30 5G 86%', '账单', '全部账单', '2027年1月', '支出￥1,016.90收入￥88.00'],
      ...['瑞幸咖啡 -16.90', '1月3日09:12', 'M 麦当劳 -1,000.00', '1月2日08:05'],
      ...[
        '微信红包-来自小本 +88.00',
        '1月1日20:31',
        '2026年12月',
        '支出￥4.00',
        '地铁出行 -4.00',
        '12月31日07:00',
      ],
    ],
    [
      '2027-01-03 09:12:00 -1690 瑞幸咖啡',
      '2027-01-02 08:05:00 -100000 麦当劳',
      '2027-01-01 20:31:00 8800 微信红包-来自小本',
      '2026-12-31 07:00:00 -400 地铁出行',
    ],
  ],
  [
    'the kind below the name, days by words, no sign for an income; what was called off is no bill',
    [
      ...['盒马鲜生 -86.40', '日用百货', '今天10:26', '退款-天猫超市 35.80', '购物', '昨天 22:10'],
      ...['演唱会 580.00', '文化休闲', '昨天 20:00 交易关闭', '打车 12.00', '12-31 18:05'],
    ],
    [
      '2027-01-03 10:26:00 -8640 盒马鲜生',
      '2027-01-02 22:10:00 3580 退款-天猫超市',
      '2026-12-31 18:05:00 -1200 打车',
    ],
  ],
  [
    'the amount between name and time, beside the letter of a picture',
    ['账单', '海底捞火锅', '海 -326.50', '1月2日19:20', '兰州拉面', '-22.00', '1月2日12:08'],
    ['2027-01-02 19:20:00 -32650 海底捞火锅', '2027-01-02 12:08:00 -2200 兰州拉面'],
  ],
  [
    'days as head lines, and what is left in the account',
    [
      ...[
        '收支明细',
        '2027年01月02日周六',
        '工资收入 8,500.00',
        '09:00 余额 9,012.30',
        '房租 -¥3,200.00',
        '08:15',
      ],
      ...['2026年12月30日星期三', '超市 -46.81', '尾号1234', '书店 -68.00', '尾号1234'],
    ],
    [
      '2027-01-02 09:00:00 850000 工资收入',
      '2027-01-02 08:15:00 -320000 房租',
      '2026-12-30 00:00:00 -4681 超市',
      '2026-12-30 00:00:00 -6800 书店',
    ],
  ],
  [
    'a purchase refunded in part, own money that was moved, and a last row without its time',
    [
      ...['京东商城 -1,299.00', '12月28日10:00', '已退款￥80.00', '京东商城-退款 +80.00', '12月28日12:00'],
      ...['单次转入 1,000.00', '12月27日09:00', '信用卡还款 2000.00', '12月26日09:00'],
      ...['地铁 -4.00', '12月26日08:00', '物美超市 -23.78'],
    ],
    [
      '2026-12-28 10:00:00 -129900 京东商城',
      '2026-12-28 12:00:00 8000 京东商城-退款',
      '2026-12-26 08:00:00 -400 地铁',
      '2027-01-03 00:00:00 -2378 物美超市 day',
    ],
  ],
  [
    'days as “12.30 周三”',
    ['12.30 周三', '超市 -46.81', '书店 -68.00', '12.29 周二', '地铁 -4.00'],
    ['2026-12-30 00:00:00 -4681 超市', '2026-12-30 00:00:00 -6800 书店', '2026-12-29 00:00:00 -400 地铁'],
  ],
  ['no bills', ['10:30 5G 86%', '我们去散步吧', '2027年1月', '支出￥0.00', '2月31日10:00'], []],
]

test.each(lists)('a list with %s', (_, lines, bills) => {
  const read = readBills(lines, today)
  expect(
    read.map(({ datetime, amount, name, cut }) => [datetime, amount, name, cut].filter(Boolean).join(' ')),
  ).toEqual(bills)
})

test('what two screenshots show counts once, two alike on one screenshot count twice', () => {
  const ride = { name: '地铁', amount: -400, datetime: '2027-01-02 08:05:00' }
  const coffee = { ...ride, name: '咖啡' }
  expect(mergePictures([[coffee, ride, ride], [ride, ride, coffee], []])).toEqual([coffee, ride, ride])
  const cut = { ...coffee, datetime: '2027-01-03 00:00:00', cut: 'day' as const }
  expect(
    mergePictures([
      [ride, cut],
      [coffee, cut],
    ]),
  ).toEqual([ride, coffee, cut])
})
