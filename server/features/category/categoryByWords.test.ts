import { expect, test } from 'vitest'
import type { Category } from '../../core/schema'
import { categoryByWords } from './categoryByWords'

const aCategory = (flow_type: string, name: string) => ({ flow_type, name }) as Category
const book = [
  ...[
    '交通',
    '餐饮',
    '蔬菜',
    '咖啡',
    '奶茶',
    '维修',
    '运动',
    '娱乐',
    '捐赠',
    '礼物',
    '学习',
    '购物',
    '其他',
  ].map((name) => aCategory('expense', name)),
  ...['工资', '退款'].map((name) => aCategory('income', name)),
]

test.each([
  ['expense', ['咖啡', '打车'], '咖啡'],
  ['expense', ['餐饮美食', '瑞幸咖啡'], '餐饮'],
  ['expense', ['', '瑞幸咖啡'], '咖啡'],
  ['expense', ['', '一点点', '大杯奶茶'], '奶茶'],
  ['expense', ['', '滴滴快车', '星巴克'], '交通'],
  ['expense', ['', '牛肉面两份'], '餐饮'],
  ['expense', ['', '滴滴快车-王师傅'], '交通'],
  ['expense', ['', '外婆家(西湖店)'], '餐饮'],
  ['expense', ['', '外婆家'], '餐饮'],
  ['expense', ['', '外婆家100元代金券'], '餐饮'],
  ['expense', ['', '潮汕牛肉粥'], '餐饮'],
  ['expense', ['', '话剧《茶馆》门票'], '娱乐'],
  ['expense', ['', '瑞幸咖啡（火车站店）'], '咖啡'],
  ['expense', ['', '老陈(地铁站店)'], '其他'],
  ['expense', ['', '张记（雨花店）'], '其他'],
  ['expense', ['', '家润多超市雨花店'], '其他'],
  ['expense', ['', '牛肉一斤'], '蔬菜'],
  ['expense', ['', '老船夫海鲜面'], '餐饮'],
  ['expense', ['', '腥香饵料鲫鱼窝料'], '运动'],
  ['expense', ['', '小炒黄牛肉'], '餐饮'],
  ['expense', ['', '回锅肉'], '餐饮'],
  ['expense', ['', '地铁乘车-动物园站'], '交通'],
  ['expense', ['', '滑冰场次票+冰鞋租赁'], '运动'],
  ['expense', ['', '陈麻婆豆腐'], '餐饮'],
  ['expense', ['', '拼多多 凉皮'], '餐饮'],
  ['expense', ['', '外卖-蔡婆婆豆皮(鲁巷店)'], '餐饮'],
  ['expense', ['', '玉米猪肉水饺'], '餐饮'],
  ['expense', ['', '万和春排骨米饭'], '餐饮'],
  ['expense', ['', '重庆鸡公煲(龙山店)'], '餐饮'],
  ['expense', ['', '洗衣机修理'], '维修'],
  ['expense', ['', '李秀芹'], '其他'],
  ['expense', ['', '姜文华'], '其他'],
  ['expense', ['', '捐款-乡村学校维修'], '捐赠'],
  ['expense', ['', '章记盐水鸭'], '餐饮'],
  ['expense', ['', '交通罚款'], '其他'],
  ['expense', ['', '红包-新年快乐好好学习'], '其他'],
  ['expense', ['', '健身月卡'], '运动'],
  ['expense', ['', '月卡'], '娱乐'],
  // The book has no category for hairdressers.
  ['expense', ['理发'], '其他'],
  ['income', ['', '打车退款'], '退款'],
  ['income', ['二手'], '工资'],
  ['store', ['餐饮'], undefined],
])('%s of %j belongs to %s', (flowType, texts, name) => {
  expect(categoryByWords(book, flowType, texts)?.name).toBe(name)
})
