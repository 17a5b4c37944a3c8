import { expect, test, vi } from 'vitest'
import { type Example, exampleDay, readExamples } from './reading/learning/examples'
import { scoresOf } from './reading/learning/score'
import { messageOf } from './reading/Message'
import { meaningClues } from './reading/meaning'
import { readSentence, readText } from './readSentence'

const today = '2027-03-01'

/** Each is among the examples, or much like one. */
test.each([
  ['午饭25，打车18.5元', ['午饭 25', '打车 18.5']],
  ['早餐8块5 地铁 3', ['早餐 8.5', '地铁 3']],
  ['我们昨天吃火锅花了200元', ['火锅 200 both 2027-02-28']],
  ['我们晚饭80，我打车15', ['晚饭 80 both', '打车 15']],
  ['工资8000到账，收到红包66', ['工资 8000 income', '红包 66 income']],
  ['豆浆3包子5.5，午饭25晚饭30', ['豆浆 3', '包子 5.5', '午饭 25', '晚饭 30']],
  ['晚饭三十五，打车十二块五，水果五块', ['晚饭 35', '打车 12.5', '水果 5']],
  ['早饭5，午饭25元，一共30元', ['早饭 5', '午饭 25']],
  ['火锅240，四个人平摊', ['火锅 60']],
  ['奶茶18，昨天看牙300', ['奶茶 18', '看牙 300 2027-02-28']],
  ['早上包子6，昨天晚上烧烤88，今天午饭22', ['包子 6', '烧烤 88 2027-02-28', '午饭 22']],
  ['昨天和前天外卖28和31', ['外卖 28 2027-02-28', '外卖 31 2027-02-27']],
  ['26号到28号每天停车10元', ['停车 10 2027-02-26', '停车 10 2027-02-27', '停车 10 2027-02-28']],
  ['昨天和前天午饭各25', ['午饭 25 2027-02-28', '午饭 25 2027-02-27']],
  ['中秋红包给外婆发了600', ['红包 600']],
  ['儿子收红包600', ['红包 600 income']],
  ['大伯给的红包400', ['红包 400 income']],
  ['开工红包100', ['开工红包 100 income']],
  ['今天压岁钱发了800', ['压岁钱 800']],
  ['买米65 共', ['买米 65 both']],
  ['收到老公红包52', ['红包 52 income']],
  ['医院发了500的中秋购物卡', ['购物卡 500 income']],
  ['民宿两晚560，我们一起的', ['民宿 560 both']],
  ['高速费来回90，昨天45今天45', ['高速费 45 2027-02-28', '高速费 45']],
  ['话筒坏了拿去修，修理费120，先付了50定金', ['定金 50']],
  ['上周六演出的尾款到了，1500', ['尾款 1500 income']],
  ['前天买的罐头退了，退回39', ['罐头 39 income']],
  ['我今年25岁', []],
  ['好想买3000块的包', []],
  ['奶粉改286', []],
  ['午饭31，其实花了28', ['午饭 28']],
  ['皮鞋小了，退回去299，另外付了运费12', ['皮鞋 299 income', '运费 12']],
  ['我和老公一人出了500给奶奶买了按摩仪', ['按摩仪 1000 both']],
  ['超市花了326.7，水果另外45，都算共同的', ['超市 326.7 both', '水果 45 both']],
  ['水果38.6我们的，酸奶12', ['水果 38.6 both', '酸奶 12']],
  ['两个人的晚饭46', ['晚饭 46 both']],
  ['两口子吃饭88', ['吃饭 88 both']],
  ['米65 公共的', ['米 65 both']],
  ['燃气费充了200，家里的', ['燃气费 200 both']],
  ['老公体检 单位报了一半 自己掏了260', ['体检 260 partner']],
  ['小雨还了100', ['小雨 100 income']],
  ['想买个投影仪1299', []],
  ['买菜35，里面有鸡蛋12块', ['买菜 35']],
  ['午饭30，其中饮料8', ['午饭 30']],
  ['动物园门票120，里面吃饭花了65', ['动物园门票 120', '吃饭 65']],
  ['昨晚宵夜128我俩平摊', ['宵夜 128 both 2027-02-28']],
  ['我们一起吃火锅花了200，各付100', ['火锅 200 both']],
  ['晚饭86，一人一半，打车20', ['晚饭 86 both', '打车 20']],
  ['跟闺蜜吃饭180，一人一半', ['吃饭 90']],
  ['我们三个人唱歌270，平摊', ['唱歌 90']],
  ['房租一人一半，我交了1500', ['房租 1500']],
  ['待会去买水果50', []],
  ['打算周末去看电影80', []],
  ['下午去加油300', ['加油 300']],
  ['待会去开会，先买了杯咖啡18', ['咖啡 18']],
  ['一会儿去接孩子，带他吃个汉堡30', []],
  ['游戏充值648', ['游戏 648']],
  ['退了件衣服129', ['衣服 129 income']],
])('"%s" makes %j', (sentence, bills) => {
  const shown = readSentence(sentence, today).map(({ remark, amount, flowType, owner, day }) =>
    [
      `${remark} ${amount / 100}`,
      ...(flowType === 'income' ? ['income'] : []),
      ...(owner === 'self' ? [] : [owner]),
      ...(day === today ? [] : [day]),
    ].join(' '),
  )
  expect(shown).toEqual(bills)
})

const shares = (examples: Example[]) => {
  const score = scoresOf(examples, (text) => readText(text, exampleDay, ['小本'])).all
  const share = (count = 0, all = 0) => Math.round((100 * count) / all)
  return {
    right: share(score?.right, score?.all),
    wrong: share(score?.wrong, score?.all),
    names: share(score?.names, score?.named),
  }
}

/** Whoever teaches the butler may raise these figures, never lower them. */
test('of the messages that were never learned from as many are read right as before', () => {
  const { right, wrong, names } = shares(readExamples().filter(({ isKept }) => isKept))
  expect(right).toBeGreaterThanOrEqual(76)
  expect(wrong).toBeLessThanOrEqual(6)
  expect(names).toBeGreaterThanOrEqual(90)
})

test('of what couples write about each other 97 in 100 make the right bills of the right person', () => {
  expect(shares(readExamples().filter(({ kind }) => kind === 'of-two')).right).toBeGreaterThanOrEqual(97)
})

test.each([
  ['儿童节的裙子129', '2027-05-25', ['2027-05-25']],
  ['中秋月饼168', '2026-09-20', ['2026-09-20']],
  ['公主裙是儿童节那天买的89', '2027-03-01', ['2026-06-01']],
  ['昨天儿童节前一天买的零食23.5', '2027-06-01', ['2027-05-31']],
  ['除夕买菜300', '2027-02-05', ['2027-02-05']],
  ['除夕买菜300', '2027-02-08', ['2027-02-05']],
  ['上月底买的帽子59', '2027-07-02', ['2027-06-30']],
  ['上个月最后一天的咖啡20', '2027-07-02', ['2027-06-30']],
  ['月初交的物业费300', '2027-07-12', ['2027-07-01']],
  ['昨天的班级元旦活动费45忘了记', '2027-12-01', ['2027-11-30']],
  ['昨天元旦聚餐268', '2027-12-01', ['2027-11-30']],
])('"%s" on %s was paid on %j', (sentence, day, paid) => {
  expect(readSentence(sentence, day).map(({ day }) => day)).toEqual(paid)
})

test('what the shop has paid is left out, and not without a word', () => {
  expect(readText('工人工资付了4500 店里出的', today, [])).toMatchObject({
    bills: [],
    unread: [{ cents: 450_000 }],
  })
  expect(readText('从店里拿了3000回家', today, []).unread).toMatchObject([{ cents: 300_000 }])
  expect(readText('收摊了，剩25个包子带回家', today, []).unread).toEqual([])
})

test('however many days of the traditional calendar a text names, the calendar is gone through once', () => {
  const look = vi.spyOn(Intl.DateTimeFormat.prototype, 'formatToParts')
  readSentence(`正月初一，腊月初八，中秋，端午，七夕，元宵，${'除夕，'.repeat(20)}除夕午饭25`, '2025-03-04')
  expect(look.mock.calls.length).toBeLessThan(400)
  look.mockRestore()
})

test('the butler weighs no more for an amount in a long message than in one of some sentences', () => {
  const words = (from: number, count: number) =>
    String.fromCharCode(...Array.from({ length: count }, (_, index) => 0x4e00 + from + 7 * index))
  const text = `${words(0, 300)}，${words(1, 200)}25${words(2, 200)}，${words(3, 290)}`
  expect(
    meaningClues(
      messageOf(text, () => true),
      0,
      [],
    ).places.length,
  ).toBeLessThan(10_000)
})

test.each([
  ['小本给我转了200', 200],
  ['收到小本发的红包52', 52],
  ['我给小本转了300', 300],
  ['小本把饭钱50转给我了', 50],
  ['给小本发了520红包', 520],
])('"%s" is no bill in a book of the two, and not left out without a word', (text, yuan) => {
  const unread = [{ cents: 100 * yuan, isUnclear: false }]
  expect(readText(text, today, ['小本'], true)).toMatchObject({ bills: [], unread })
  expect(readText(text, today, [])).toMatchObject({ unread: [] })
})

test.each(['给小本买花99', '小本给他妈转了500', '收到小本妈妈的红包200', '小本打车25'])(
  '"%s" is a bill in a book of the two',
  (text) => {
    expect(readText(text, today, ['小本'], true).bills).toHaveLength(1)
  },
)

test('a partner whose name has a number in it is no amount', () => {
  const told = readSentence('一鸣买了啤酒12，陆一鸣转我301', today, ['陆一鸣', '一鸣'])
  expect(told).toMatchObject([
    { remark: '啤酒', amount: 1200, owner: 'partner' },
    { amount: 30_100, flowType: 'income', owner: 'self' },
  ])
})
