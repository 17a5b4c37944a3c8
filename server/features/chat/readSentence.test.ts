import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { readSentence } from './readSentence'

const today = '2027-03-01'

test.each([
  ['午饭25.', ['午饭 25']],
  ['午饭25，打车18.5元', ['午饭 25', '打车 18.5']],
  ['打车18.5元，买菜 32', ['打车 18.5', '买菜 32']],
  ['早餐8块5 地铁 3', ['早餐 8.5', '地铁 3']],
  ['买2杯奶茶30', ['买2杯奶茶 30']],
  ['新手机1,999', ['新手机 1999']],
  ['给小明20块', ['给小明 20']],
  ['我们昨天吃火锅花了200元', ['吃火锅 200 shared 2027-02-28']],
  ['昨天午饭25，打车18', ['午饭 25 2027-02-28', '打车 18 2027-02-28']],
  ['打车花了我们30', ['打车 30 shared']],
  ['我们看电影80，我买零食15', ['看电影 80 shared', '买零食 15']],
  ['工资8000到账，收到红包66', ['工资 8000 income', '收到红包 66 income']],
  ['妈妈给我转了500元，彩票中了5块', ['妈妈给我转了 500 income', '彩票中了 5 income']],
  ['午饭25，还有挂号 20', ['午饭 25', '挂号 20']],
  ['唱KTV200', ['唱KTV 200']],
  ['特别好吃的蛋糕35，给别人买水果20', ['特别好吃的蛋糕 35', '给别人买水果 20']],
  ['出差打车50', ['出差打车 50']],
  ['豆浆3包子5.5，午饭25晚饭30', ['豆浆 3', '包子 5.5', '午饭 25', '晚饭 30']],
  ['打车18元和午饭25元小费10', ['打车 18', '午饭 25', '小费 10']],
  ['买2杯奶茶3个汉堡60，地铁4号线3元', ['买2杯奶茶3个汉堡 60', '地铁4号线 3']],
  ['我花了30买奶茶，买花50', ['买奶茶 30', '买花 50']],
  ['午餐：25元', ['午餐 25']],
  ['晚饭三十五，打车十二块五，水果五块', ['晚饭 35', '打车 12.5', '水果 5']],
  ['酒店一千二，机票一万两千零五十元，药一百零二', ['酒店 1200', '机票 12050', '药 102']],
  ['一块吃饭花了50', ['一块吃饭 50']],
  ['发工资 8000', ['发工资 8000 income']],
  ['我们吃了海底捞，花了328，买了2杯奶茶，一共36', ['吃了海底捞 328 shared', '买了2杯奶茶 36 shared']],
  ['早饭5，午饭25元，一共30元', ['早饭 5', '午饭 25']],
  ['早饭：5元，午饭：25元，合计：30元', ['早饭 5', '午饭 25']],
  ['吃了碗面，两个人一共46', ['吃了碗面 46']],
  ['给小明充了50话费，不小心花了200买衣服', ['给小明充了话费 50', '买衣服 200']],
  ['午饭25啦哈哈😊打车18（去机场）', ['午饭 25', '打车 18']],
  ['午饭25+奶茶15，地铁3元公交2元', ['午饭 25', '奶茶 15', '地铁 3', '公交 2']],
  ['买了30块钱的奶茶，买了2块蛋糕，苹果 3 斤 18', ['买了奶茶 30', '苹果 3斤 18']],
  ['帮我记一笔大前天买菜 20', ['买菜 20 2027-02-26']],
  ['抢红包3.5，年终奖20000', ['抢红包 3.5 income', '年终奖 20000 income']],
  ...[
    ['我今年25岁', '13800000001', '手机13800000001', '手机尾号0001', '午饭12:30', '吃饭12点30', '第25'],
    [
      '密码 1234',
      '午饭不要超过25元',
      '别买30元的奶茶',
      '别点外卖30',
      '还差20元',
      '想买5000元的包',
      '想买包5000',
      '预算3000元',
      '午饭0',
      '苹果3斤',
      '午饭',
    ],
    ['这个月餐饮花了多少', '12月25', '打车 2026-12-30', '快递取件码 5678', '酒店房间1208', '高铁 G1234'],
    [
      '考试考了95',
      '体检血压 120',
      '手机电量20',
      '外卖还有15',
      '房租涨到3500',
      '外卖便宜了5块',
      '打车要30元',
      '给我发个红包200',
      '明天交房租3500',
      '钱包里有200元',
      '红包发了 5 个',
      '外卖还有 15',
      '医院挂号排到35',
    ],
  ]
    .flat()
    .map((sentence): [string, string[]] => [sentence, []]),
])('"%s" makes %j', (sentence, bills) => {
  const shown = readSentence(sentence, today).map(({ remark, amount, flowType, owner, day }) =>
    [
      `${remark} ${amount / 100}`,
      ...(flowType === 'income' ? ['income'] : []),
      ...(owner === 'both' ? ['shared'] : []),
      ...(day === today ? [] : [day]),
    ].join(' '),
  )
  expect(shown).toEqual(bills)
})

/** Written by people who hadn't seen the reader. 小本 is the partner, and it is a Wednesday. */
test('of what couples write 97 in 100 make the right bills, and talk makes next to none', () => {
  const lines = readFileSync(new URL('reading/sentences.jsonl', import.meta.url), 'utf8')
    .trim()
    .split('\n')
  const sentences: { text: string; bills: string[] }[] = lines.map((line) => JSON.parse(line))
  const wrong = sentences.filter(({ text, bills }) => {
    const read = readSentence(text, '2026-11-18', ['小本']).map(({ flowType, amount, day, owner }) =>
      [
        `${flowType === 'income' ? '+' : '-'}${amount / 100}`,
        day.slice(5),
        ...(owner === 'self' ? [] : [owner]),
      ].join(' '),
    )
    return read.join() !== bills.join()
  })
  expect(wrong.length / sentences.length).toBeLessThan(0.03)
  expect(wrong.filter(({ bills }) => bills.length === 0).length).toBeLessThan(5)
})
