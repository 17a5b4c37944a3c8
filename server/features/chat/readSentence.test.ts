import { expect, test } from 'vitest'
import { readSentence } from './readSentence'

const today = '2027-03-01'

test.each([
  ['午饭25', ['午饭 25']],
  ['午饭25，打车18.5元', ['午饭 25', '打车 18.5']],
  ['打车18.5元，买菜 32', ['打车 18.5', '买菜 32']],
  ['早餐8块5 地铁 3', ['早餐 8.5', '地铁 3']],
  ['买2杯奶茶30', ['买2杯奶茶 30']],
  ['新手机1,999', ['新手机 1999']],
  ['给小明20块', ['给小明 20']],
  ['我们昨天吃火锅花了200元', ['吃火锅 200 shared 2027-02-28']],
  ['昨天午饭25，打车18', ['午饭 25 2027-02-28', '打车 18 2027-02-28']],
  ['我们看电影80，我买零食15', ['看电影 80 shared', '买零食 15']],
  ['工资8000到账，收到红包66', ['收到红包 66 income']],
  ['发工资 8000', ['发工资 8000 income']],
  ...[
    ['我今年25岁', '13800000001', '手机13800000001', '手机尾号0001', '午饭12:30', '吃饭12点30', '第25'],
    [
      '密码 1234',
      '午饭不要超过25元',
      '想买5000元的包',
      '想买包5000',
      '预算3000元',
      '午饭0',
      '苹果3斤',
      '午饭',
    ],
    ['这个月餐饮花了多少', '12月25', '打车 2026-12-30'],
  ]
    .flat()
    .map((sentence): [string, string[]] => [sentence, []]),
])('"%s" makes %j', (sentence, bills) => {
  const shown = readSentence(sentence, today).map(({ remark, amount, flowType, isShared, day }) =>
    [
      `${remark} ${amount / 100}`,
      ...(flowType === 'income' ? ['income'] : []),
      ...(isShared ? ['shared'] : []),
      ...(day === today ? [] : [day]),
    ].join(' '),
  )
  expect(shown).toEqual(bills)
})
