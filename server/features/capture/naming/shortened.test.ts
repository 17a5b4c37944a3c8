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
  ['2026-12-19 16:08', '2026-12-19 16:08'],
])('where there is room for ten signs, %s becomes %s', (name, shown) => {
  expect(withinSigns(name)).toBe(shown)
})
