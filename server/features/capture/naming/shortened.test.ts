import { expect, test } from 'vitest'
import { withinSigns } from './shortened'

test.each([
  ['OPENAI CHATGPT', 'OPENAI'],
  ['绿联65W氮化镓充电器', '绿联氮化镓充电器'],
  ['iPhone 17手机壳', '手机壳'],
  ['7-Eleven便利店', '7-Eleven'],
  ['CITYSUPER HARBOUR CITY', 'CITYSUPER'],
  ['退款天猫-babycare旗舰店', 'babycare'],
  ['欧姆龙电子血压计上臂式', '欧姆龙电子血压计'],
  ['棉花糖手工布艺-加厚衬布', '棉花糖手工布艺'],
  ['8月房租，这次多了二十块网费', '8月房租'],
  ['本来想买海参，太贵，买了鸡蛋', '买了鸡蛋'],
  ['老板娘送了葱姜，只收了鱼钱', '只收了鱼钱'],
  ['儿子说我那个手机太卡，带我去换了个新的', '带我去换了个新手机'],
  ['行李超重，箱子还摔坏了，自己又买了一个', '又买了一个箱子'],
  ['给猫买罐头顺便买了逗猫棒', '给猫买罐头'],
  ['衣服被子拿去洗衣店烘干', '拿去洗衣店烘干'],
  ['牛奶，鸡蛋，两斤排骨，三个橙子', '牛奶，鸡蛋，两斤排骨'],
  ['公积金不够扣的那部分房贷', '房贷'],
  ['2026-12-19 16:08', '2026-12-19 16:08'],
])('where there is room for ten signs, %s becomes %s', (name, shown) => {
  expect(withinSigns(name)).toBe(shown)
})
