import { expect, test } from 'vitest'
import { currencies, currencyOf } from '../match/currencies'
import { blocksOf } from './listBlocks'
import { moneyAtEnd } from './money'
import { billsIn, mergePictures, type ReadBill, readBills } from './readBills'
import type { Word } from './screenWords'

const yuan = currencyOf(undefined)

/** Each with what stands together in it, and what it says. */
const lists: [list: string, blocks: string[], bills: string[]][] = [
  [
    'name and amount side by side, the time below, the sums of each month',
    [
      ...['账单', '全部账单', '2027年1月|支出￥1,016.90收入￥88.00'],
      ...['瑞幸咖啡 -16.90|1月3日09:12', 'M 麦当劳 -1,000.00|1月2日08:05'],
      ...['微信红包-来自小本 +88.00|1月1日20:31', '2026年12月|支出￥4.00', 'KTV -4.00|12月31日07:00'],
    ],
    [
      '2027-01-03 09:12 -1690 瑞幸咖啡',
      '2027-01-02 08:05 -100000 麦当劳',
      '2027-01-01 20:31 8800 微信红包-来自小本',
      '2026-12-31 07:00 -400 KTV',
    ],
  ],
  [
    'the kind below the name, days by words, and what is neither income nor expense without a sign',
    [
      ...['盒马鲜生 -86.40|日用百货|今天10:26', '退款-天猫超市 35.80|购物|昨天 22:10'],
      ...[
        '退款-演唱会 580.00|退款|昨天 21:00',
        '演唱会 580.00|文化休闲|昨天 20:00 交易关闭',
        '单次转入 1,000.00|12-31 19:05',
        '打车 12.00|12-31 18:05',
      ],
    ],
    [
      '2027-01-03 10:26 -8640 盒马鲜生',
      '2027-01-02 22:10 3580 退款-天猫超市',
      '2027-01-02 21:00 58000 退款-演唱会 unpaid',
      '2027-01-02 20:00 -58000 演唱会 unpaid',
      '2026-12-31 19:05 100000 单次转入 moved',
      '2026-12-31 18:05 -1200 打车 收支不明',
    ],
  ],
  [
    'the amount between name and time, beside the letter of a picture',
    ['账单', '海底捞火锅|海 -326.50|1月2日19:20', '兰州拉面|-22.00|1月2日12:08'],
    ['2027-01-02 19:20 -32650 海底捞火锅', '2027-01-02 12:08 -2200 兰州拉面'],
  ],
  [
    'a word in place of the sign, beside the name or below',
    ['12月28日|支出 35.50', '肯德基 支出 35.50|消费 12-28', '云帆科技有限公司|收入 9,800.00|工资 12-25'],
    ['2026-12-28 00:00 -3550 肯德基', '2026-12-25 00:00 980000 云帆科技有限公司'],
  ],
  [
    'the day beside each, the last one without its month, which the edge has cut off',
    ['01 12月 美团 -46.80|消费', '01 12月 吴晓东 1,800.00|转账存入 房租', '30 元初食品 -53.71|消费'],
    ['2026-12-01 00:00 -4680 美团', '2026-12-01 00:00 180000 吴晓东 房租', '2026-11-30 00:00 -5371 元初食品'],
  ],
  [
    'the same with two payments on its day',
    ['16 12月 美团 -46.80|消费', '16 元初食品 -53.71|消费'],
    ['2026-12-16 00:00 -4680 美团', '2026-12-16 00:00 -5371 元初食品'],
  ],
  [
    'days as heads, and what is left in the account',
    [
      ...['收支明细', '2027年01月02日周六', '工资收入 8,500.00|09:00 余额 9,012.30', '房租 -¥3,200.00|08:15'],
      ...[
        '12.30 周三',
        '超市 -46.81|尾号1234',
        '12.26',
        '书店 -68|尾号1234',
        '信用卡还款 -2,000.00|储蓄卡1234',
      ],
    ],
    [
      '2027-01-02 09:00 850000 工资收入',
      '2027-01-02 08:15 -320000 房租',
      '2026-12-30 00:00 -4681 超市',
      '2026-12-26 00:00 -6800 书店',
      '2026-12-26 00:00 -200000 信用卡还款 moved',
    ],
  ],
  [
    'notes of refunds, and a last row without its time',
    [
      ...['京东商城 -1,299.00|12月28日10:00 已退款￥80.00', '滴滴 -24.00|12月27日10:00 已全额退款'],
      ...['地铁 -4.00|12月26日08:00', '物美超市 -23.78'],
    ],
    [
      '2026-12-28 10:00 -129900 京东商城',
      '2026-12-27 10:00 -2400 滴滴',
      '2026-12-26 08:00 -400 地铁',
      '2027-01-03 00:00 -2378 物美超市 日期不明 cut',
      '2026-12-28 10:00 8000 京东商城 noted',
      '2026-12-27 10:00 2400 滴滴 noted',
    ],
  ],
  [
    'English words, and other currencies',
    [
      ...['December 2026|Spent ¥4,532.10 Received ¥266.00', 'Luckin Coffee -16.90|Dec 30 18:42'],
      ...[
        'Ben +HK$300.00|Yesterday 6:15 PM',
        'Credit Card Repayment 2,000.00|Dec 29, 6:15 AM',
        '拉面 -¥1,200|Dec 28 12:15',
      ],
    ],
    [
      '2026-12-30 18:42 -1690 Luckin Coffee',
      '2027-01-02 18:15 30000 Ben foreign',
      '2026-12-29 06:15 -200000 Credit Card Repayment moved',
      '2026-12-28 12:15 -120000 拉面',
    ],
  ],
  [
    'a minus only before what a credit card was paid',
    ['2026年12月账单 ￥1,653.05', '12/30', '优衣库 ¥128.00|尾号5678', '还款 -¥3,000.00|尾号5678'],
    ['2026-12-30 00:00 -12800 优衣库', '2026-12-30 00:00 300000 还款 moved'],
  ],
  [
    'a long name that ends in dots before its amount, and a day in a name',
    [
      ...['Withdraw Balance-To CMB(60...600.00|Dec 20 10:00', '盒马鲜生 -120.00|Dec 12 18:05'],
      ...['余额宝-2026.12.30-收益发放 0.37|投资理财|今天04:12'],
    ],
    [
      '2026-12-20 10:00 -60000 Withdraw Balance-To CMB(60... moved',
      '2026-12-12 18:05 -12000 盒马鲜生',
      '2027-01-03 04:12 37 余额宝-2026.12.30-收益发放 moved',
    ],
  ],
  [
    'orders and what became of them, below a bar of filters',
    [
      '我的订单|全部 待付款 待收货|麦当劳(中山路店) 已完成|鸡腿堡套餐 ￥36.8|下单时间：2026-12-2012:11 共2件',
      ...[
        '相似商家 再来一单',
        '一点点> 已取消|奶茶 ¥15|2026-12-1915:20',
        '蜀大侠> 已退款|套餐 ¥198|2026-12-1317:00',
      ],
    ],
    [
      '2026-12-20 12:11 -3680 麦当劳(中山路店)',
      '2026-12-19 15:20 -1500 一点点 unpaid',
      '2026-12-13 17:00 -19800 蜀大侠',
      '2026-12-13 17:00 19800 蜀大侠 noted',
    ],
  ],
  [
    'incomes without a sign, which the head of their day tells',
    [
      ...['2026年 收入 支出|12月→ 9500.00 3216.50', '12月28日星期一 收入：800支出：41.2'],
      ...['车厘子 -41.2', '家教 800', '还伞 5', '12.25周五 出￥0.00/入￥66.00', '卖旧书 66'],
    ],
    [
      '2026-12-28 00:00 -4120 车厘子',
      '2026-12-28 00:00 80000 家教',
      '2026-12-28 00:00 -500 还伞 收支不明',
      '2026-12-25 00:00 6600 卖旧书',
    ],
  ],
  [
    'the day only beside its first payment, and no times',
    ['2026年11月·日常|2911月 苹果派|¥68.00', '电影 ¥79.80', '8 11月 红薯|¥12.00'],
    ['2026-11-29 00:00 -6800 苹果派', '2026-11-29 00:00 -7980 电影', '2026-11-08 00:00 -1200 红薯'],
  ],
  [
    'a title and a year above the month, and another month beside an account',
    [
      ...['小日子|2025年 收入 支出|10月→ 8,000.00 12.00|10月28日|蛋糕 -12.00', '2026年3月·共2笔'],
      ...['储蓄卡（尾号1234）2025年11月', '11月24日|快捷支付 -286.00|19:21财付通-海底捞 余额5,543.57'],
    ],
    ['2025-10-28 00:00 -1200 蛋糕', '2025-11-24 19:21 -28600 海底捞'],
  ],
  [
    'the sum of each day in its head, and a letter below the name',
    [
      '小账本|12月29日周二 支￥83.00',
      ...['晚饭 -65.00|牛蛙·19:42', '打车 -18.00|21:30', '12月25日周五', '护肤|护 -219.00|防晒'],
    ],
    ['2026-12-29 19:42 -6500 牛蛙', '2026-12-29 21:30 -1800 打车', '2026-12-25 00:00 -21900 护肤 cut'],
  ],
  [
    'somebody’s own notes, or the rows of a spreadsheet',
    ['备忘录', '11.21 买菜 45', '11.25电影票80', '2 2026/11/26 房租 3200 小美', '合计 3325'],
    ['2026-11-21 00:00 -4500 买菜', '2026-11-25 00:00 -8000 电影票', '2026-11-26 00:00 -320000 房租'],
  ],
  [
    'an account and its month, what was spent in all, and what a card asks for',
    [
      '一卡通(1234)→2026.11',
      '2026年11月 共消费￥35.00',
      '本期应还(元)|1,627.68|还款日01月05日',
      '支付宝-肯德基 -35.00|11-28 20:00',
    ],
    ['2026-01-05 00:00 -162768 本期应还(元) sum', '2026-11-28 20:00 -3500 肯德基'],
  ],
  [
    'a number and its month beside the first payment of a day',
    [
      '28 12月 美团 -46.80|快捷支付19:02',
      '杭州地铁 -5.00|快捷支付08:15',
      '25 12月 工资 +98.00|代发工资10:00',
    ],
    ['2026-12-28 19:02 -4680 美团', '2026-12-28 08:15 -500 杭州地铁', '2026-12-25 10:00 9800 工资'],
  ],
  [
    'the sums of a month above all, and a Monday whose name ends in a dash',
    ['2026年12月支出|￥54.50|收入 ￥8.00 结余￥3.50', '12/28周-', '三餐 -54.5|火锅 微信'],
    ['2027-01-03 00:00 -5450 2026年12月支出 sum cut', '2026-12-28 00:00 -5450 火锅'],
  ],
  [
    'days whose weekdays are those of the year before',
    ['12月28日星期日', '午饭 -25.00', '12月27日星期日', '晚饭 -30.00'],
    ['2025-12-28 00:00 -2500 午饭', '2026-12-27 00:00 -3000 晚饭'],
  ],
  [
    'orders below a bar of filters without gaps, and what became of them',
    [
      '全部待付款 待发货 退款/售后',
      '家家好（城西店）） 卖家已发货|衣架 ¥39.80|2026-12-16 09:12 实付款￥35.80',
      '蕉下> 退款成功|防晒衣 ￥219.00|2026-12-12 23:18 实付款￥199.00',
    ],
    [
      '2026-12-16 09:12 -3580 家家好（城西店）',
      '2026-12-12 23:18 -19900 蕉下 防晒衣',
      '2026-12-12 23:18 19900 蕉下 防晒衣 noted',
    ],
  ],
  [
    'what is left of an account by its kind, a shop that names nothing, and money withdrawn in English',
    [
      ...[
        '消费财付通-盒马 支出45.80元|12-20 19:02 活期8,211.20',
        '京东自营 等待收货|电池 -¥39.90|11-30 20:11',
      ],
      ...['先用后付-数据线 -15.00|数码电器|11-26 09:00', 'Withdraw Balance ￥800.00|Nov 24, 09:00'],
    ],
    [
      '2026-12-20 19:02 -4580 盒马',
      '2026-11-30 20:11 -3990 电池',
      '2026-11-26 09:00 -1500 数据线',
      '2026-11-24 09:00 -80000 Withdraw Balance moved',
    ],
  ],
  [
    'only a category as a name, the note and the account below, and less than nothing left',
    [
      '支出 273.00 收入 88.00 结余 -185.00',
      '12.28 周一 支 93.00|三餐 · 午餐|-19.00|午饭和同事·微信|三餐|-74.00|微信|宠物|-180.00|打疫苗 招商银行',
      ...['12.27周', '工资|+5,200.00|12月', '餐饮|-19.00|和阿杰', '红包|+200.00|舅舅给的 微信'],
    ],
    [
      ...[
        '2026-12-28 00:00 -1900 午饭和同事',
        '2026-12-28 00:00 -7400 三餐',
        '2026-12-28 00:00 -18000 打疫苗',
      ],
      ...['2026-12-27 00:00 520000 工资', '2026-12-27 00:00 -1900 和阿杰'],
      '2026-12-27 00:00 20000 舅舅给的',
    ],
  ],
  [
    'what the edges of a phone have cut: a name and its amount above, the minutes below',
    [
      ...['日用百货|12-26 18:33', '扫二维码付款-给阿婆 -6.50|12-20 08:02', '余额宝收益 0.87|12-20 04:12'],
      '退款-铁路 132.50|退款成功|12-19 09',
    ],
    [
      ...['2026-12-26 18:33 2026-12-26 18:33 cut cut', '2026-12-20 08:02 -650 阿婆'],
      ...['2026-12-20 04:12 87 余额宝收益 moved', '2026-12-19 00:00 13250 退款-铁路 cut'],
    ],
  ],
  [
    'how much the account holds above all, and own money that a bank or a shared purse moves',
    [
      ...['储蓄卡尾号1234|15,733.10', '2026年12月', '支付宝-余额宝 -1,000.00|转账|12-12 08:00'],
      ...[
        '我们的小荷包-转入 500.00|转账红包|12-11 08:00',
        '生活缴费 -50.00|充值缴费|12-10 08:00',
        '转账支取 白静雯(本人) -400.00|12-09 08:00',
      ],
    ],
    [
      '2027-01-03 00:00 -1573310 储蓄卡尾号1234 sum cut',
      '2026-12-12 08:00 -100000 余额宝 moved',
      '2026-12-11 08:00 50000 我们的小荷包-转入 moved',
      '2026-12-10 08:00 -5000 生活缴费',
      '2026-12-09 08:00 -40000 白静雯(本人) moved',
    ],
  ],
  ['no bills', ['我们去散步吧', '2027年1月|支出￥0.00', '2月31日10:00'], []],
  [
    'days of the year before below the month, and what a bank calls any payment',
    ['1月', '代缴费 -86.77|港华燃气|12-30 11:25', '快捷退款 +500.00|支付宝-天猫|12-29 15:20'],
    ['2026-12-30 11:25 -8677 港华燃气', '2026-12-29 15:20 50000 天猫'],
  ],
  [
    'what a card asks for above its payments, and discounts beside them',
    [
      ...['2026年12月账单|￥3,208.40|还款日12月26日已还清', '12月消费明细|超市|76.30|12-28 19:37'],
      '加油 260.00|12-27 17:05·招商银行（1186）优惠￥20.00',
    ],
    [
      '2026-12-26 00:00 -320840 还款日 sum',
      ...['2026-12-28 19:37 -7630 超市', '2026-12-27 17:05 -26000 加油'],
    ],
  ],
  [
    'what a card was paid with a plus, and no sign before purchases',
    [
      ...['账单明细', '本期账单(元) 还款日|01/10', '12/06 影院 79.80|尾号6620人民币'],
      ...['12/03 还款-跨行他行转入 +2,306.18|尾号6620人民币', '11/23 退货-得物 +469.00|尾号6620人民币'],
    ],
    [
      ...['2026-12-06 00:00 -7980 影院', '2026-12-03 00:00 230618 还款-跨行他行转入 moved'],
      '2026-11-23 00:00 46900 得物',
    ],
  ],
  [
    'what stands above its first payment: how the list is filtered, and when a card is to be paid',
    [
      '全部订单 待评价退款|中9 塔斯汀 已完成|双人餐 ¥37.90|下单时间：2026-12-27 18:44',
      ...[
        '账单日12月18日 还款日1月6日',
        '古茗 -15.00|12-16 18:40',
        '京东商城平台商户-退款 +20.00|12-15 09:12',
      ],
      ...['2026年12月账单账单日12月18日|￥1,412.07'],
    ],
    [
      ...['2026-12-27 18:44 -3790 塔斯汀 收支不明', '2026-12-16 18:40 -1500 古茗'],
      ...[
        '2026-12-15 09:12 2000 京东商城平台商户-退款',
        '2026-12-18 00:00 -141207 2026年12月账单账单日 sum cut',
      ],
    ],
  ],
  [
    'minus signs too thin to be read, where the sum of the day tells them',
    [
      ...[
        '月支出 月收入|¥2,981.50 ¥8,600.00',
        '12.30周三 支623.50|人情|500.00|表弟结婚·现金',
        '购物|89.00|支架·白条',
      ],
      ...['餐饮|-34.50|微信', '12.29周二 支20.00|交通|15.00|打车', '工资|+8,600.00|工商银行'],
    ],
    [
      ...['2027-01-03 00:00 860000 月支出 月收入 sum cut', '2026-12-30 00:00 -50000 表弟结婚'],
      ...['2026-12-30 00:00 -8900 支架', '2026-12-30 00:00 -3450 餐饮'],
      ...['2026-12-29 00:00 -1500 交通 收支不明', '2026-12-29 00:00 860000 工资'],
    ],
  ],
  [
    'own money of an account, and names behind what a bank calls any payment',
    [
      ...['转出至招商银行(3321) -2,000.00|12-29 21:01', '微信充值 +50.00|12-28 22:00'],
      ...[
        '证券买入 长江电力 -2,350.50|12-27 10:01',
        '转账 -90.00|12-27 09:00 不计收支',
        '消费老乡鸡 -18.50|12-26 12:10',
        '消费美团-好利来 -89.00|12-24 18:03',
        '转账支取周屿 -36.00|12-02 09:30',
        '王*丽 转出 -300.00|12-25 08:00',
      ],
      '账户支出提醒|交易金额：-14.00元|交易时间 12-24 20:50|交易商户：兰州牛肉面',
    ],
    [
      ...['2026-12-29 21:01 -200000 转出至招商银行(3321) moved', '2026-12-28 22:00 5000 微信充值 moved'],
      ...[
        '2026-12-27 10:01 -235050 证券买入 长江电力 moved',
        '2026-12-27 09:00 -9000 转账 moved',
        '2026-12-26 12:10 -1850 老乡鸡',
        '2026-12-24 18:03 -8900 美团-好利来',
        '2026-12-02 09:30 -3600 周屿',
      ],
      ...['2026-12-25 08:00 -30000 王*丽', '2026-12-24 20:50 -1400 兰州牛肉面'],
    ],
  ],
  [
    'what a card has booked, what a bank writes, and what was left at the end of a day',
    [
      ...['2026.12.28 日终余额7,330.30', '中国石化 购物|-327.00', '12.27交易12.28记账|喜茶 -19.50 CNY'],
      '交易成功提醒|-¥1,653.05|商户名称京东商城|12-26 20:01',
      ...['12月25日（支出15.00元）', '扫码支付福记烧饼 -15.00', '申购手续费 -3.00|12.24 20:07'],
    ],
    [
      '2026-12-28 00:00 -32700 中国石化',
      '2026-12-27 00:00 -1950 喜茶',
      '2026-12-26 20:01 -165305 京东商城',
      ...['2026-12-25 00:00 -1500 福记烧饼', '2026-12-24 20:07 -300 申购手续费'],
    ],
  ],
  [
    'payments that have only a number, below their title and what is left to pay',
    [
      '贷款还款明细',
      '剩余本金 682,310.55',
      '第38期 已还 4,286.50|2026-12-20',
      '第37期 已还 4,286.50|2026-11-20',
    ],
    [
      '2027-01-03 00:00 -68231055 剩余本金 sum cut',
      ...['2026-12-20 00:00 -428650 贷款还款', '2026-11-20 00:00 -428650 贷款还款'],
    ],
  ],
  [
    'what somebody gets without a sign, a currency behind a stroke, and when a card has booked a payment',
    ['养老金发放 3,256.40|2026-12-15', '红利扣税 0.90|2026-12-14', '12-13 12-14 5120 星巴克 42.10/RMB'],
    ['2026-12-15 00:00 325640 养老金发放', '2026-12-14 00:00 -90 红利扣税', '2026-12-13 00:00 -4210 星巴克'],
  ],
  [
    'weekdays beside or below, and the day of a ticket beside that of its payment',
    [
      '周二 +120.00|12-29 收款-刘洋',
      '地铁站|上海地铁 ¥3.00|星期三',
      '杭州-上海 已出行|二等座 12月14日 09:26开|预订日期：2026-12-12 ¥73',
    ],
    ['2026-12-29 00:00 12000 收款-刘洋', '2026-12-30 00:00 -300 地铁站', '2026-12-12 00:00 -7300 杭州-上海'],
  ],
  [
    'the payee behind its label, and what was sold or may be sent back',
    [
      '昨天18:20|支付凭证|付款金额|¥0.50|收款方 丰巢|支付方式 零钱通|交易状态 对方已收款',
      '卖给 豆豆妈 交易成功|婴儿车|2026-12-11|¥180',
      '小米旗舰店 卖家已发货|7天无理由退货|12-10 ¥149',
      '转账|¥2,000.00|12-09 工行卡→招行卡',
      '房租 2,400.00|12-08 10:02 · 零钱通',
    ],
    [
      ...['2027-01-02 18:20 -50 丰巢', '2026-12-11 00:00 18000 婴儿车', '2026-12-10 00:00 -14900 小米旗舰店'],
      '2026-12-09 00:00 -200000 转账 moved',
      '2026-12-08 10:02 -240000 房租',
    ],
  ],
  [
    'money that somebody has taken',
    ['你已收款，资金已存入零钱', '￥ 666.00', '转账说明 压岁钱|转账时间 2026年12月5日20:01:07'],
    ['2026-12-05 20:01 66600 压岁钱'],
  ],
  ['what its title says was sold', ['我卖出的', '床帘 ¥18.00|12-09 13:40'], ['2026-12-09 13:40 1800 床帘']],
  [
    'days behind the number of a card, behind what was paid for, and beside their weekday',
    [
      '瑞幸咖啡 ¥13.90|尾号602112月18日09:02',
      '车位费 ¥150.00|账期：2026年11月2026-12-03 缴费',
      '17(四) 餐饮 45.50|火锅',
      '外卖 ¥25.80|金象大药房|下单时间：2026-12-15',
    ],
    [
      ...['2026-12-18 09:02 -1390 瑞幸咖啡', '2026-12-03 00:00 -15000 车位费'],
      ...['2026-12-17 00:00 -4550 火锅', '2026-12-15 00:00 -2580 金象大药房'],
    ],
  ],
  [
    'only payments to one shop, which the title tells',
    ['往来记录|老李煎饼果子|累计交易 23 笔', '付款成功 -8.00|12-18 07:45', '付款成功 -9.50|12-16 07:51'],
    ['2026-12-18 07:45 -800 老李煎饼果子', '2026-12-16 07:51 -950 老李煎饼果子'],
  ],
  [
    'a name that has only digits, an arrow behind one, only who has carried the money, and the company behind an app',
    [
      ...['12306 -553.00|12月4日20:20', '1234 -8.00|12月3日07:45'],
      ...['茶馆（西溪店）： -14.00|12月2日15:20', '消费 -35.60|美团支付|12月1日12:20'],
      '上海壹佰米网络科技有限公司 -67.80|11月30日18:11',
    ],
    [
      ...['2026-12-04 20:20 -55300 12306', '2026-12-03 07:45 -800'],
      ...['2026-12-02 15:20 -1400 茶馆（西溪店）', '2026-12-01 12:20 -3560 美团支付'],
      '2026-11-30 18:11 -6780 叮咚买菜',
    ],
  ],
  [
    'what was bought in brackets behind the way of paying',
    ['微信支付（平安果礼盒） +158.00|12-24 18:47', '微信支付 (圣诞花环） +189.00|12-24 11:40'],
    ['2026-12-24 18:47 15800 平安果礼盒', '2026-12-24 11:40 18900 圣诞花环'],
  ],
  [
    'of a card, with what a shop has taken back, whose minus is too thin to be read',
    [
      '书店 ¥189.00|12-22 消费',
      '还款 -¥980.00|12-21 还款',
      '书店 ¥40.00|12-20 退货',
      '茶馆 ¥72.00|12-19 消费',
    ],
    [
      ...['2026-12-22 00:00 -18900 书店', '2026-12-21 00:00 98000 还款 moved'],
      ...['2026-12-20 00:00 4000 书店', '2026-12-19 00:00 -7200 茶馆'],
    ],
  ],
  [
    'what is left below each amount, the bank’s kinds above the names, and own money in its words',
    [
      ...[
        '交易明细',
        '餐饮美食 -35.00|11:11 美团 12-28|余额：人民币元 15,320.11',
        '人情往来 +88.00|转账-来自马丽 12-27',
      ],
      ...[
        '资金划转 -2,000.00|零钱宝-转入 12-26',
        '余额宝-转出到余额 600.00|12-26',
        '基金定投 -500.00|理财 12-25',
        '朝阳门店 已完成|冰美式 -12.00|12-24',
      ],
    ],
    [
      ...['2026-12-28 11:11 -3500 美团', '2026-12-27 00:00 8800 来自马丽'],
      ...[
        '2026-12-26 00:00 -200000 零钱宝-转入 moved',
        '2026-12-26 00:00 -60000 余额宝-转出到余额 moved',
        '2026-12-25 00:00 -50000 基金定投 moved',
      ],
      '2026-12-24 00:00 -1200 冰美式',
    ],
  ],
  [
    'the end of a name that is no currency, nothing that was paid, and a day that the edge has made another one',
    [
      ...['12月27日 星期日', '武商MALL -529.00|20:15', '余额查询 0.00|09:41', '自动攒-笔笔攒 8.80|09:40'],
      ...['12月25日 星期二', '高翔向您转账 +150.00|17:30'],
    ],
    [
      ...['2026-12-27 20:15 -52900 武商MALL', '2026-12-27 09:41 余额查询 nothing'],
      ...['2026-12-27 09:40 -880 自动攒-笔笔攒 moved', '2027-01-03 17:30 15000 高翔 日期不明 cut'],
    ],
  ],
  [
    'days such as “28 周一 12月”, and what is still to be paid',
    ['28周—12月', '水果零食 -35.60|砂糖橘 19:00', '26 周六 12月', '水费账单提醒 -68.20元|10:00|去缴费'],
    ['2026-12-28 19:00 -3560 砂糖橘', '2026-12-26 10:00 -6820 水费账单提醒 unpaid'],
  ],
  [
    'a single payment below its moment, and how many there are',
    ['今天08:15', '账单明细 共1笔|美团骑行 -¥3.00|付款方式 零钱通'],
    ['2027-01-03 08:15 -300 美团骑行'],
  ],
  [
    'a ride that was cancelled without an amount below one that was paid, and a time below its day',
    [
      '湖滨银泰|快车12月26日22:10 已完成|38.05元|快车12月25日09:05 已取消|西溪诚园',
      '城西银泰|15.20元|2026年12月23日|18:30:20',
    ],
    ['2026-12-26 22:10 -3805 湖滨银泰', '2026-12-23 18:30 -1520 城西银泰'],
  ],
  [
    'which way money went in front of the names, and what became of a transfer',
    [
      ...['收 二手书 45.00|12-27', '支 永旺超市 126.40|12-26', '转账给嘉嘉 99.00|12-25 已退还'],
      ...['收 理财到期 5,000.00|12-24', '收 金条借款 3,000.00|12-23'],
    ],
    [
      ...['2026-12-27 00:00 4500 二手书', '2026-12-26 00:00 -12640 永旺超市'],
      ...['2026-12-25 00:00 -9900 嘉嘉 收支不明', '2026-12-24 00:00 500000 理财到期 moved'],
      ...['2026-12-23 00:00 300000 金条借款 moved', '2026-12-25 00:00 9900 嘉嘉 noted 收支不明'],
    ],
  ],
  [
    'money from another account of its owner, whose name stands behind the number of the card',
    ['储蓄卡(3307) 李小明', '汇入汇款-李小明 +4,000.00|12-27 09:30', '转账汇款-陈静 +80.00|12-26 20:17'],
    ['2026-12-27 09:30 400000 李小明 moved', '2026-12-26 20:17 8000 陈静'],
  ],
  [
    'interest that a credit card asks for',
    ['利息 12.35元|交易日12月21日 记账日12月21日', '退货-唯品会 -129.00元|交易日12月20日 记账日12月22日'],
    ['2026-12-21 00:00 -1235 利息', '2026-12-20 00:00 12900 唯品会'],
  ],
  [
    'two amounts below each other',
    ['午饭 -25.00|-30.00|12-30 11:25'],
    ['2027-01-03 00:00 -2500 午饭 日期不明 cut', '2026-12-30 11:25 -3000'],
  ],
]

test.each(lists)('a list with %s', (_, blocks, bills) => {
  const read = readBills(
    blocks.map((block) => block.split('|')),
    '2027-01-03',
    yuan,
  )
  const textOf = ({ datetime, amount, name, what, doubt, isCut }: ReadBill) =>
    [datetime.slice(0, 16), amount, name, what !== 'bill' && what, doubt, isCut && 'cut']
      .filter(Boolean)
      .join(' ')
  expect(read.map(textOf)).toEqual(bills)
})

test('“¥” in a book of yen', () => {
  const yen = currencies.find(({ code }) => code.includes('JPY'))
  expect(readBills([['拉面 -¥1,200', '12-28 12:15']], '2027-01-03', yen ?? yuan)).toMatchObject([
    { what: 'bill' },
  ])
})

test('lines that stand close together are one payment, and two lists side by side are read one after the other', () => {
  const row = (left: number, top: number, name: string, amount: string, time: string): Word[] => [
    { text: name, left, right: left + 80, top, bottom: top + 20 },
    { text: amount, left: left + 200, right: left + 250, top: top + 1, bottom: top + 21 },
    { text: time, left, right: left + 90, top: top + 24, bottom: top + 38 },
  ]
  const words = [
    ...row(10, 50, '美团', '-35.80', '12-30 18:05'),
    ...row(300, 60, '滴滴', '-24.00', '12-28 18:05'),
    ...row(10, 120, '地铁', '-4.00', '12-29 18:05'),
    ...row(300, 130, '书店', '-68.00', '12-27 18:05'),
  ]
  expect(blocksOf(words)).toEqual([
    ['美团 -35.80', '12-30 18:05'],
    ['地铁 -4.00', '12-29 18:05'],
    ['滴滴 -24.00', '12-28 18:05'],
    ['书店 -68.00', '12-27 18:05'],
  ])
})

test.each<[list: string, lines: [left: number, text: string, size?: number][][], bills: string[]]>([
  [
    'a column for what came, one for what went, and one for what was left',
    [
      [
        [20, '日期'],
        [240, '收入'],
        [350, '支出'],
        [470, '余额'],
      ],
      [
        [20, '12-29 罗森'],
        [350, '7.00'],
        [470, '893.00'],
      ],
      [
        [20, '12-28 工资'],
        [240, '900.00'],
        [470, '900.00'],
      ],
      [
        [20, '12-27 书店'],
        [350, '68.00'],
        [470, '0.00'],
      ],
    ],
    ['2026-12-29 -700 罗森', '2026-12-28 90000 工资', '2026-12-27 -6800 书店'],
  ],
  [
    'amounts before the names, a sum above, and old prices below',
    [
      [
        [20, '花店 8%'],
        [460, '128.00'],
      ],
      [
        [20, '-28.00', 24],
        [300, '花店'],
      ],
      [
        [20, '￥32.00', 14],
        [300, '12-29 08:31'],
      ],
      [
        [20, '-16.00', 24],
        [300, '茶馆'],
      ],
      [
        [20, '￥20.00', 14],
        [300, '12-28 08:31'],
      ],
    ],
    ['2026-12-29 -2800 花店', '2026-12-28 -1600 茶馆'],
  ],
  [
    'one of a single digit',
    [
      [
        [20, '12-29 豆浆'],
        [442, '-18.50'],
      ],
      [
        [20, '12-28 地铁'],
        [483, '-4', 14],
      ],
      [
        [20, '12-27 书店'],
        [442, '-68.00'],
      ],
    ],
    ['2026-12-29 -1850 豆浆', '2026-12-28 -400 地铁', '2026-12-27 -6800 书店'],
  ],
  [
    'one that was read together with a long name',
    [
      [[4, '12-29 国家税务总局武汉市税务局-退税··+326.78', 22.2]],
      [
        [20, '12-28 豆浆'],
        [347, '-18.50'],
      ],
      [
        [20, '12-27 书店'],
        [347, '-68.00'],
      ],
    ],
    ['2026-12-29 32678 国家税务总局武汉市税务局-退税', '2026-12-28 -1850 豆浆', '2026-12-27 -6800 书店'],
  ],
  [
    'one at the top, right behind a long name, whose box begins there',
    [
      [
        [20, '12-29 绿联氮化镓充电器六十五瓦适用于苹果华为小米笔记本手机平板通用快充头一个'],
        [416, '-99.00', 23.3],
      ],
      [
        [20, '12-28 豆浆'],
        [442, '-18.50'],
      ],
      [
        [20, '12-27 书店'],
        [442, '-68.00'],
      ],
    ],
    [
      '2026-12-29 -9900 绿联氮化镓充电器六十五瓦适用于苹果华为小米笔记本手机平板通用快充头一个',
      '2026-12-28 -1850 豆浆',
      '2026-12-27 -6800 书店',
    ],
  ],
  [
    'one before which a sign stood that can’t be read, where the others have "¥", is of another currency',
    [
      [
        [20, '12-29 沃尔玛'],
        [430, '¥213.70'],
      ],
      [
        [20, '12-28 UNIQLO LONDON'],
        [439, '39.90', 19.2],
      ],
      [
        [20, '12-27 书店'],
        [439, '¥68.00'],
      ],
    ],
    ['2026-12-29 -21370 沃尔玛', '2026-12-27 -6800 书店'],
  ],
])('amounts below each other are payments: %s', (_, lines, bills) => {
  const words = lines.flatMap((line, index) =>
    line.map(([left, text, size = 16]): Word => {
      const top = 100 + index * 40
      return { text, left, right: left + Math.round(text.length * size * 0.6), top, bottom: top + size }
    }),
  )
  const read = billsIn(readBills(blocksOf(words), '2027-01-03', yuan))
  expect(read.map(({ datetime, amount, name }) => [datetime.slice(0, 10), amount, name].join(' '))).toEqual(
    bills,
  )
})

test.each<[list: string, lines: string[], bills: string[]]>([
  [
    'below the head of a month, which may stand close to the payment above, below buttons and the phone’s own time',
    [
      ...[
        '20 30@08:26 400@0.3K/s 480@100',
        '90 400@收支分析',
        '122 20@奶茶 460@-16.00',
        '146 20@12-29 08:31',
      ],
      ...['164 20@2026年11月', '200 20@面馆 460@-25.00', '224 20@11-28 12:10'],
      ...['270 20@书店 460@-68.00', '294 20@11-27 16:00'],
    ],
    ['2026-12-29 -1600 奶茶', '2026-11-28 -2500 面馆', '2026-11-27 -6800 书店'],
  ],
  [
    'with what they are worth, beside what was paid',
    [
      ...['100 20@话费充值100元 430@实付￥99.80', '126 20@12-29 08:31 470@充值成功'],
      ...['180 20@话费充值50元 430@实付￥49.95', '206 20@12-28 08:31 470@充值成功'],
    ],
    ['2026-12-29 -9980 话费充值', '2026-12-28 -4995 话费充值'],
  ],
  [
    'above what was left in the account, in one column with it, and what was got has no sign',
    [
      ...['60 20@日期 100@摘要 400@金额/余额(元)', '100 20@12-29 100@财付通一小西门面馆 440@-16.00'],
      ...[
        '126 100@消费 452:12@2,811.40',
        '170 20@12-28 100@陈静 440@600.00',
        '196 100@转账汇入 452:12@2,827.40',
      ],
      ...['240 20@12-27 100@书店 440@-68.00', '266 100@消费 452:12@2,227.40'],
    ],
    ['2026-12-29 -1600 小西门面馆', '2026-12-28 60000 陈静', '2026-12-27 -6800 书店'],
  ],
  [
    'with their branch, above the name in larger letters',
    [
      ...['100 20@朝阳门店', '124 20@12-29 08:31', '160 80@生椰拿铁 460@¥9.90'],
      ...['220 20@朝阳门店', '244 20@12-28 09:02', '280 80@冰美式 460@¥12.00'],
    ],
    ['2026-12-29 -990 生椰拿铁', '2026-12-28 -1200 冰美式'],
  ],
  [
    'below what a part of the list is called',
    [
      ...[
        '100 20@奶茶 460@¥16.00',
        '124 20@12-29',
        '160 20@已入账交易',
        '196 20@面馆 460@¥25.00',
        '220 20@12-28',
      ],
      ...['256 20@书店 460@¥68.00', '280 20@12-27', '316 20@花店 460@¥28.00', '340 20@12-26'],
    ],
    ['2026-12-29 -1600 奶茶', '2026-12-28 -2500 面馆', '2026-12-27 -6800 书店', '2026-12-26 -2800 花店'],
  ],
  [
    'in the columns of incomes and of expenses, also where each day has a head',
    [
      ...[
        '60 20@项目 300@收入 450@支出',
        '100 20@12月29日',
        '140 20@奶茶 450@16.00',
        '180 20@面馆 450@125.00',
      ],
      ...['220 20@12月28日', '260 20@旧键盘 300@430.00', '300 20@书店 450@68.00'],
    ],
    [
      ...['2026-12-29 -1600 奶茶', '2026-12-29 -12500 面馆'],
      ...['2026-12-28 43000 旧键盘', '2026-12-28 -6800 书店'],
    ],
  ],
  [
    'below the month’s sums, which stand under “收入” and “支出”',
    [
      ...['60 20@2026年 300@收入 450@支出', '90 20@12月 300@8,120.00 450@167.00', '140 20@12月5日'],
      ...['180 20@工资 450@8120', '220 20@面膜 450@-127', '260 20@花店 450@-40'],
    ],
    ['2026-12-05 812000 工资', '2026-12-05 -12700 面膜', '2026-12-05 -4000 花店'],
  ],
  [
    'beside what became of them, with small sums and a larger one above',
    [
      ...['60 20@155.90', '100 20@山姆 440@已完成', '130 460@12.10', '156 440@12-29 08:31'],
      ...['210 20@盒马 440@已完成', '240 460@9.08', '266 440@12-28 09:02', '320 20@永辉 440@已完成'],
      ...['350 460@25.60', '376 440@12-27 19:20'],
    ],
    ['2026-12-29 -1210 山姆', '2026-12-28 -908 盒马', '2026-12-27 -2560 永辉'],
  ],
  [
    'below the sum of their category',
    [
      ...['100 20@餐饮(2笔) 460@156.00', '150 40@食堂 460@18.00', '176 40@12月17日'],
      ...['230 40@烤鱼 460@138.00', '256 40@12月14日', '310 20@交通(1笔) 460@300.00'],
      ...['360 40@加油 460@300.00', '386 40@12月13日'],
    ],
    ['2026-12-17 -1800 食堂', '2026-12-14 -13800 烤鱼', '2026-12-13 -30000 加油'],
  ],
  [
    'above the day beside which their amount stands',
    [
      ...['100 20@草莓蛋糕', '150 20@12月18日 星期五 460@-128'],
      ...['220 20@露营炉子', '270 20@12月16日 星期三 460@-159'],
    ],
    ['2026-12-18 -12800 草莓蛋糕', '2026-12-16 -15900 露营炉子'],
  ],
  [
    'on cards side by side, each above its day',
    [
      ...['100 20@咖啡 300@晚餐', '130 20@-19.00 300@-68.00', '156 20@12月18日 300@12月18日'],
      ...['220 20@玩具 300@洗车', '250 20@-99.00 300@-40.00', '276 20@12月17日 300@12月16日'],
    ],
    [...['2026-12-18 -1900 咖啡', '2026-12-17 -9900 玩具', '2026-12-18 -6800 晚餐'], '2026-12-16 -4000 洗车'],
  ],
  [
    'between their name and a note, with amounts that are whole or nearly so',
    [
      ...['100 20@12月18日', '130 60@烤鱼', '142 460@146', '160 60@下单时间 08:31'],
      ...['210 60@打印', '222 460@3.5', '240 60@下单时间 09:02', '290 60@退还押金', '302 440@+1500.00'],
    ],
    ['2026-12-18 -14600 烤鱼', '2026-12-18 -350 打印', '2026-12-18 150000 退还押金'],
  ],
  [
    'below the day of the one before, which stands below its picture',
    [
      ...[
        '100 20@拉面 460@-46.00',
        '126 20@今天很香',
        '148 20@12月17日',
        '180 20@绿萝 460@-35.50',
        '330 20@12月16日',
      ],
      ...['380 20@蛋糕 460@-99.00', '530 20@12月14日'],
    ],
    ['2026-12-17 -4600 拉面', '2026-12-16 -3550 绿萝', '2026-12-14 -9900 蛋糕'],
  ],
  [
    'with a name above a picture, right below the head of a day',
    [
      ...['60 20@12月27日 星期日', '100 60@水果 460@-28.50', '176 60@打车 460@-20.00'],
      ...['220 20@12月26日 星期六', '266 60@公园野餐', '303 460@-86.00', '403 60@洗衣液 460@-26.00'],
    ],
    [
      ...['2026-12-27 -2850 水果', '2026-12-27 -2000 打车'],
      ...['2026-12-26 -8600 公园野餐', '2026-12-26 -2600 洗衣液'],
    ],
  ],
  [
    'on both sides of a line down the middle',
    [
      ...['60 60@12月收入 450@12月支出', '84 60@600.00 450@28.00'],
      ...['130 260@29日', '160 320@午饭 22.00', '200 320@零食 6.00', '250 260@28日', '280 130@兼职 600.00'],
    ],
    ['2026-12-29 -2200 午饭', '2026-12-29 -600 零食', '2026-12-28 60000 兼职'],
  ],
])('payments begin %s', (_, lines, bills) => {
  const words = lines.flatMap((line) => {
    const top = Number.parseInt(line, 10)
    return Array.from(
      line.matchAll(/(\d+)(?::(\d+))?@(.*?)(?= [\d:]+@|$)/g),
      ([, start, own, text = '']): Word => {
        const [left, size] = [Number(start), Number(own) || (/店|:|月|^\d+日/.test(text) ? 12 : 18)]
        const letters = Array.from(text, (letter) => (/\p{Script=Han}/u.test(letter) ? 1 : 0.55))
        const width = letters.reduce((all, letter) => all + letter, 0) * size
        return { text, left, right: left + width + 4, top, bottom: top + size + 4 }
      },
    )
  })
  const read = billsIn(readBills(blocksOf(words), '2027-01-03', yuan))
  expect(read.map(({ datetime, amount, name }) => [datetime.slice(0, 10), amount, name].join(' '))).toEqual(
    bills,
  )
})

test('below the title, a large number and the month or the weekday under it are the day of all payments beside them', () => {
  const word = (text: string, left: number, top: number, size: number): Word => ({
    ...{ text, left, right: left + text.length * size, top, bottom: top + size },
  })
  const row = (top: number, name: string, amount: string, [date, below]: string[] = []) => [
    ...[word(name, 90, top, 20), word(amount, 440, top, 16), word('财付通', 90, top + 26, 14)],
    ...(date && below ? [word(date, 20, top - 4, 24), word(below, 20, top + 26, 14)] : []),
  ]
  const words = [
    ...[word('9:41', 40, 10, 16), word('账户明细', 240, 60, 20), word('100%', 480, 10, 16)],
    ...row(130, '花店', '-28.00', ['28', '12月']),
    ...[...row(210, '茶馆', '-16.00'), ...row(290, '书店', '-68.00', ['27', '周日'])],
  ]
  const bills = billsIn(readBills(blocksOf(words), '2027-01-03', yuan))
  expect(bills.map(({ name, datetime }) => `${name} ${datetime.slice(0, 10)}`)).toEqual([
    ...['花店 2026-12-28', '茶馆 2026-12-28', '书店 2026-12-27'],
  ])
})

test('a name goes on below where its line is full, and a moment between two messages belongs to the next one', () => {
  const word = (text: string, left: number, top: number, right = left + text.length * 20): Word => ({
    ...{ text, left, right, top, bottom: top + 20 },
  })
  const message = (top: number, day: string, name: string, amount: string) => [
    word(`12月${day}日 20:50`, 200, top, 340),
    ...[word('支出提醒', 40, top + 44), word(`交易金额：${amount}元`, 40, top + 68, 240)],
    word(`交易商户：${name}`, 40, top + 92),
  ]
  const messages = [...message(60, '29', '花店', '14.00'), ...message(216, '27', '茶馆', '21.00')]
  const names = [
    ...[word('杭州小城故事餐饮管理（湖滨', 40, 100), word('路店）', 40, 126), word('-86.00', 330, 112, 400)],
    ...[word('12-29 18:20', 40, 152, 140), word('花店', 40, 210), word('-28.00', 330, 212, 400)],
    word('12-28 18:20', 40, 236, 140),
  ]
  const namesIn = (words: Word[]) =>
    billsIn(readBills(blocksOf(words), '2027-01-03', yuan)).map(
      ({ name, datetime }) => `${name} ${datetime.slice(5, 10)}`,
    )
  expect(namesIn(messages)).toEqual(['花店 12-29', '茶馆 12-27'])
  expect(namesIn(names)).toEqual(['杭州小城故事餐饮管理（湖滨路店） 12-29', '花店 12-28'])
})

test.each([
  ['春晖供热', '收费单位 春晖供热', '春晖供热'],
  ['手机银行转账', '收款人 黄秀珍', '黄秀珍'],
  ['永辉超市', '商户全称 江苏永辉超市有限公司', '永辉超市'],
  ['小南门米线', '商户全称 五华区南门餐饮店', '小南门米线'],
  ['永辉超市(长泰店)', '收款方全称 永辉超市股份有限公司上海分公司', '永辉超市(长泰店)'],
  ['大麦网', '商户全称 北京大麦文化传播有限公司', '大麦网'],
  ['转账-转给张可', '转账说明 火锅钱', '转给张可'],
  ['猫眼电影', '商户全称 北京猫眼文化传媒有限公司', '猫眼电影'],
  ['财付通-小西门面馆', '交易类型 快捷支付', '小西门面馆'],
  ['淘宝', '商品说明 护腰侧睡枕', '护腰侧睡枕'],
])('of a page about one payment for “%s” only its large amount is paid', (title, payee, name) => {
  const word = (text: string, left: number, top: number, size = 20): Word => ({
    ...{ text, left, right: left + text.length * size * 0.6, top, bottom: top + size },
  })
  const parts = [
    '缴费金额 2,196.40',
    '红包立减 -10.00',
    '户号 7041877',
    payee,
    '创建时间 2026-12-30|08:11:03',
  ]
  const rows = parts.flatMap((part, index) => {
    const [label = '', text = ''] = part.split(' ')
    const top = 200 + index * 50
    return [word(label, 50, top), word(text.replace('|', ' '), 527 - text.length * 12, top)]
  })
  const phone = [word('12:20', 30, 5), word('三口-', 470, 5)]
  const words = [
    ...phone,
    word('全部账单', 430, 35),
    word(title, 200, 60),
    word('2,186.40', 170, 100, 50),
    ...rows,
  ]
  expect(billsIn(readBills(blocksOf(words), '2027-01-03', yuan))).toMatchObject([
    { name, amount: -218640, datetime: '2026-12-30 08:11:03', doubt: '' },
  ])
})

test('an order with parts is one bill of its sum, and what a bank writes about a card is read from its sentences', () => {
  const readIn = (lines: string[]) => {
    const words = lines.flatMap((line, index) =>
      line.split('|').map((text, place): Word => {
        const [left, top] = [30 + place * 300, 60 + index * 40]
        return { text, left, right: left + text.length * 12, top, bottom: top + 20 }
      }),
    )
    return billsIn(readBills(blocksOf(words), '2027-01-03', yuan)).map(
      ({ datetime, amount, name }) => `${datetime.slice(0, 16)} ${amount} ${name}`,
    )
  }
  const order = ['南宁东→桂林北', '二等座|¥118.00', '二等座|¥118.00', '下单时间|2026-11-22 15:37']
  expect(readIn(['账单详情|全部账单', ...order, '订单总额|¥236.00'])).toEqual([
    '2026-11-22 15:37 -23600 南宁东→桂林北',
  ])
  // One of its parts has a price too, and its number none.
  const parcel = ['订单已完成', '特仑苏纯牛奶|¥69.90', '订单编号|302817264519', '下单时间|2026-11-23 09:15']
  expect(readIn([...parcel, '商品总额|¥69.90', '优惠券|-¥5.00', '实付款：|¥64.90'])).toEqual([
    '2026-11-23 09:15 -6490 特仑苏纯牛奶',
  ])
  const notices = [
    ...['12月30日11:35', '您尾号3307卡12月30日11:34支出（消', '费财付通-邕江医院)5,000.00元，余额'],
    ...[
      '18,706.31元。【工商银行】',
      '12月8日10:10',
      '陆文斌12月8日10时9分向您尾号6218的储',
      '蓄卡电子汇入收入人民币1200.00元。',
    ],
    ...[
      '您尾号0926的账户12月5',
      '日12:47支付支出23.00元，对方户名：酸嘢，余额15121.42元。',
      '您的验证码为382910。',
    ],
    ...['【招商银行】您账户6630于12月04日16:30收到代发工资人民币8120.00，余额9023.65', '昨天 19:22'],
    '【招商银行】您尾号0917的信用卡12月3日19:22消费149.00元，商户：优衣库。',
    ...['您账户5521于12月2日15:30收到李静转账人民币350.00元，余额8782.11。', '您尾号8876卡12月1日09:30'],
    ...[
      '手机银行支出(跨行汇款王秀兰)500元，余额1,850.77元。',
      '账户*8890于11月30日19:21支出￥66.30元，支付宝-叮咚',
    ],
    '买菜，余额￥3,012.44。您的借记卡账户4471，于11月29日手机银行转账支出人民币300.00元。',
    '你有一笔25.80元的支出，点击查看详情',
  ]
  expect(readIn(notices)).toEqual([
    '2027-01-03 00:00 -2580 支付宝',
    ...['2026-12-30 11:34 -500000 邕江医院', '2026-12-08 10:09 120000 陆文斌'],
    ...['2026-12-05 12:47 -2300 酸嘢', '2026-12-04 16:30 812000 代发工资', '2026-12-03 19:22 -14900 优衣库'],
    ...['2026-12-02 15:30 35000 李静', '2026-12-01 09:30 -50000 王秀兰'],
    ...['2026-11-30 19:21 -6630 叮咚买菜', '2026-11-29 00:00 -30000 手机银行转账'],
  ])
})

test('what a card holds, at the left above all payments, begins no second list', () => {
  const line = (top: number, left: number, text: string): Word => ({
    ...{ text, left, right: left + 100, top, bottom: top + 20 },
  })
  const rows = ['滴滴', '盒马'].flatMap((name, index) => [
    ...[line(200 + index * 80, 20, name), line(200 + index * 80, 440, '-28.60')],
    line(226 + index * 80, 20, `12-2${index} 08:31`),
  ])
  const words = [
    line(40, 20, '工资卡 6222 **** 7788'),
    line(70, 20, '可用余额(元)'),
    line(100, 20, '12,808.88'),
  ]
  const read = readBills(blocksOf([...words, ...rows]), '2027-01-03', yuan)
  expect(billsIn(read)).toMatchObject([
    { name: '滴滴', amount: -2860, doubt: '' },
    { name: '盒马', amount: -2860, doubt: '' },
  ])
})

test('the letters in the picture of a shop are no part of its name, but a day beside it stays', () => {
  const row = (top: number, beside: string, name: string): Word[] => [
    { text: beside, left: 20, right: 60, top: top + 4, bottom: top + 16 },
    { text: name, left: 80, right: 160, top, bottom: top + 20 },
    { text: '-19.00', left: 400, right: 460, top, bottom: top + 20 },
    { text: '快捷支付 08:05', left: 81, right: 180, top: top + 26, bottom: top + 40 },
  ]
  const words = [
    ...row(100, 'luckin', '瑞幸咖啡'),
    ...row(200, '昨天', '书店'),
    ...row(300, '周一', '面馆'),
    ...row(400, '49', '粥铺'),
  ]
  expect(blocksOf(words)).toEqual([
    ['瑞幸咖啡 -19.00', '快捷支付 08:05'],
    ['昨天 书店 -19.00', '快捷支付 08:05'],
    ['周一 面馆 -19.00', '快捷支付 08:05'],
    ['粥铺 -19.00', '快捷支付 08:05'],
  ])
})

test.each([
  ['-?86', -8600],
  ['+*60', 6000],
])('“哗哩哗哩” was misread, and the “¥” of “%s”', (text, amount) => {
  const row = { top: 100, bottom: 120 }
  const words = [
    { text: '哗哩哗哩', left: 20, right: 80, ...row },
    { text, left: 400, right: 460, ...row },
  ]
  expect(readBills(blocksOf(words), '2027-01-03', yuan)).toMatchObject([{ name: '哔哩哔哩', amount }])
})

test('what a calendar shows of each day is no payment, nor is a button or a day in English', () => {
  const line = (top: number, ...texts: string[]): Word[] =>
    texts.map((text, place) => ({ text, left: place * 50, right: place * 50 + 30, top, bottom: top + 20 }))
  const days = (first: number) => Array.from({ length: 7 }, (_, index) => String(first + index))
  const calendar = [1, 8, 15, 22].flatMap((first) => [
    ...line(first * 10, ...days(first)),
    ...line(first * 10 + 25, '-12.5', '21.5'),
  ])
  const words = [
    ...[...calendar, ...line(300, '29', '30'), ...line(400, '晚饭', '-45.00'), ...line(425, '再来一单')],
    ...[...line(500, '20 Nov 2026'), ...line(560, '奶茶', '-16.00')],
  ]
  expect(blocksOf(words)).toEqual([['晚饭 -45.00'], ['20 Nov 2026'], ['奶茶 -16.00']])
})

test('an order ends with what was paid for all, below the picture of what was bought', () => {
  const order = (top: number, shop: string, paid: string): Word[] =>
    [
      { text: shop, top },
      { text: '猫砂 ￥24.00', top: top + 30 },
      { text: '2026-12-18', top: top + 60 },
      { text: `实付：￥${paid} (免运费)`, top: top + 160 },
    ].map((line) => ({ ...line, left: 40, right: 40 + line.text.length * 20, bottom: line.top + 20 }))
  const blocks = blocksOf([...order(100, '喵喵生活馆', '91.00'), ...order(330, '小鱼干铺', '48.00')])
  expect(readBills(blocks, '2027-01-03', yuan)).toMatchObject([
    { name: '喵喵生活馆', amount: -9100 },
    { name: '小鱼干铺', amount: -4800 },
  ])
})

test('what two screenshots show counts once, two alike on one screenshot count twice', () => {
  const ride = {
    name: '地铁',
    amount: -400,
    datetime: '2027-01-02 08:05:00',
    what: 'bill',
    doubt: '',
    isCut: false,
  } as const
  const coffee = { ...ride, name: '咖啡', amount: -1600 }
  expect(mergePictures([[coffee, ride, ride], [ride, ride, coffee], []])).toEqual([coffee, ride, ride])
  const cut = { ...coffee, datetime: '2027-01-03 00:00:00', doubt: '日期不明', isCut: true }
  expect(mergePictures([[ride, cut], [coffee]])).toEqual([ride, coffee])
  expect(mergePictures([[ride, cut], [ride]])).toEqual([ride, cut])
  // What stands below its kind names it in the other picture.
  const named = { ...coffee, lines: '消费 咖啡' }
  expect(mergePictures([[ride, { ...cut, name: '消费' }], [named]])).toEqual([ride, named])
  // A refund with a row of its own needs no note.
  const [noted, refund] = [
    { ...ride, what: 'noted' as const, amount: 400 },
    { ...ride, amount: 400 },
  ]
  expect(mergePictures([[ride, noted], [refund]])).toEqual([ride, refund])
  expect(mergePictures([[ride, noted]])).toEqual([ride, noted])
  expect(billsIn([ride, noted, { ...coffee, name: '咖啡' }])).toEqual([{ ...ride, doubt: '有退款' }, coffee])
})

test('a payment that the lower edge cuts through is named, unless another picture shows it', () => {
  const word = (text: string, left: number, right: number, top: number, bottom = top + 25): Word => ({
    ...{ text, left, right, top, bottom },
    isCut: bottom > 380,
  })
  const row = (top: number, name: string, amount: string, time: string) => [
    ...[word(name, 100, 190, top), word(amount, 480, 546, top), word(time, 100, 240, top + 35, top + 55)],
  ]
  const ride = row(100, '滴滴出行', '-23.60', '12月28日10:10')
  const above = [...ride, ...row(200, '永辉超市', '-86.32', '12月27日19:02')]
  const read = (...words: Word[]) => readBills(blocksOf([...above, ...words]), '2027-01-03', yuan)
  const cutIn = (bills: ReadBill[]) => bills.flatMap(({ what, name }) => (what === 'cut' ? [name] : []))
  const amount = word('-88.80', 480, 546, 358, 383)
  const cut = read(word('盒马鲜生', 100, 190, 357, 382), amount)
  expect(cutIn(cut)).toEqual(['盒马鲜生'])
  // Of this name only the upper half shows.
  const half = read(word('哈暖出行', 100, 190, 369, 383), amount)
  expect(cutIn(half)).toEqual([''])
  const right = read(word('维码付款-给阿芳', 147, 360, 369, 383), amount)
  expect(cutIn(right)).toEqual([''])
  const tabs = ['首页', '账单', '我的'].map((text, index) =>
    word(text, 70 + index * 190, 110 + index * 190, 360),
  )
  expect(cutIn(read(...tabs))).toEqual([])
  const whole = read(...row(300, '盒马鲜生', '-88.80', '12月26日17:12'))
  expect(cutIn(mergePictures([half, whole]))).toEqual([])
  expect(cutIn(mergePictures([cut, whole.slice(2)]))).toEqual([])
  expect(cutIn(mergePictures([cut, read(), half]))).toEqual(['盒马鲜生', ''])
  // The day of the last one is cut, no more.
  const [, last] = readBills(
    blocksOf([...ride, ...row(330, '永辉超市', '-86.32', '12月7日')]),
    '2027-01-03',
    yuan,
  )
  expect(last).toMatchObject({ what: 'bill', name: '永辉超市', doubt: '日期不明' })
})

test('a line with a long gap takes no longer than others', () => {
  const gap = ' '.repeat(500)
  const words = [`打车${gap}他`, `午饭${gap}-25.00`].map((text, index) => {
    const top = index * 30
    return { text, left: 0, right: 500, top, bottom: top + 20 }
  })
  const [bill] = readBills(blocksOf(words), '2027-01-03', yuan)
  expect(bill).toMatchObject({ amount: -2500 })
  expect(moneyAtEnd(words[0]?.text ?? '')).toBeNull()
})

test('an amount of narrow digits is as large as others', () => {
  const row = (name: string, amount: string, left: number, top: number): Word[] => [
    { text: name, left: 23, right: 97, top, bottom: top + 29 },
    { text: amount, left, right: 554, top, bottom: top + 31 },
    { text: '1月2日 00:45', left: 24, right: 156, top: top + 34, bottom: top + 55 },
  ]
  const rows = [
    row('沈阳面馆', '-88.92', 467, 250),
    row('便利蜂', '-21.11', 483, 348),
    row('倪芸', '-82.00', 463, 446),
  ]
  const read = billsIn(readBills(blocksOf(rows.flat()), '2027-01-03', yuan))
  expect(read.map(({ amount }) => amount)).toEqual([-8892, -2111, -8200])
})
