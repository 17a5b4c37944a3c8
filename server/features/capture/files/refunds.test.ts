import { expect, test } from 'vitest'
import { aBill } from '../../../testing'
import { read, server } from './testing'

const alipay = (...rows: string[]) =>
  ['交易时间,交易分类,交易对方,商品说明,收/支,金额,交易状态,交易订单号', ...rows].join('\n')

const coat = '羊毛大衣,支出,599.00,交易成功,11'

const refund = (name = '羊毛大衣', order = '11_1') =>
  `2026-11-20 10:00:00,退款,木棉旗舰店,退款-${name},不计收支,80.00,退款成功,${order}`

const own = '2026-11-21 08:00:00,投资理财,余额宝,单次转入,不计收支,1000.00,交易成功,12'

test.each<[what: string, rows: string[], bills: number[], leftOut: string[]]>([
  [
    'counts',
    [refund(), `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat}`, own],
    [80_00, -599_00],
    ['1笔不是收支（单次转入）'],
  ],
  [
    'was called off',
    [refund(), `2026-11-18 10:00:00,服饰,淘宝,${coat.replace('成功', '关闭')}`, own.replace('12', '13')],
    [],
    ['2笔没有成交（退款-羊毛大衣、羊毛大衣）', '1笔不是收支（单次转入）'],
  ],
  [
    'counts, by its name',
    [refund('羊毛大衣', '7'), `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat}`],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as one of several things',
    [refund('羊毛大衣', '7'), `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat.replace('大衣', '大衣 等多件')}`],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as a part of its price',
    [refund('价保-羊毛大衣', '7'), `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat}`],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as a ticket that was given back',
    [
      refund('G7青木-杭州', '7').replace('退款-', '退票-'),
      `2026-11-18 10:00:00,交通,木棉旗舰店,${coat.replace('羊毛大衣', '火车票-G7青木-杭州')}`,
    ],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as part of a ticket whose title has the same places in other words',
    [
      refund('青木-杭州', '7').replace('退款-', '机票改签退差-'),
      `2026-11-18 10:00:00,交通,木棉旗舰店,${coat.replace('羊毛大衣', '青木-杭州 机票 2人')}`,
    ],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as what a shop didn’t have of an order of that day',
    [
      refund('香菜', '7').replace('退款-', '缺货退款-'),
      `2026-11-19 10:00:00,餐饮,木棉旗舰店,${coat.replace('羊毛大衣', '优鲜订单')}`,
    ],
    [80_00, -599_00],
    [],
  ],
  [
    'counts, as what a shop gives for less than was bought there last',
    [
      refund('缺斤少两补偿', '7'),
      `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat}`,
      `2026-11-16 10:00:00,服饰,木棉旗舰店,${coat.replace('大衣', '围巾').replace('11', '12')}`,
    ],
    [80_00, -599_00, -599_00],
    [],
  ],
  [
    'counts, where a spreadsheet program has rounded all numbers of orders',
    [
      refund('羊毛大衣', '2.02611E+27'),
      '2026-11-19 10:00:00,餐饮,火锅店,火锅,支出,90.00,交易关闭,2.02611E+27',
      `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat.replace('11', '2.02611E+27')}`,
    ],
    [80_00, -599_00],
    ['1笔没有成交（火锅店）'],
  ],
  ['stands in the book', [refund('手工羊毛大衣加长加厚款')], [80_00], []],
  [
    'is nowhere',
    [refund('围巾', '7'), `2026-11-18 10:00:00,服饰,木棉旗舰店,${coat}`],
    [-599_00],
    ['1笔退款没有找到原来的支出（围巾）'],
  ],
])('money comes back as an income if its purchase counts: it %s', async (_, rows, bills, leftOut) => {
  const pair = await server.aPair()
  const bought = { date: '2026-10-30', amount: 599_00, remark: '手工羊毛大衣加长加厚' }
  await pair.anna.send('POST', '/api/flows', aBill(bought))
  const { data, msg } = await read(alipay(...rows), 'alipay.csv', pair.anna)
  const found = data?.list.flatMap(({ flows }) => flows) ?? []
  expect(found.map(({ flow_type, amount }) => (flow_type === 'income' ? 1 : -1) * Number(amount))).toEqual(
    bills,
  )
  if (data) expect(data).toMatchObject({ left_out: leftOut })
  else expect(msg).toContain(leftOut.join('、'))
})

test.each([
  ['退款,支付宝-书亦烧仙草', '消费,支付宝-书亦烧仙草'],
  ['交易,退货－支付宝－钓鱼马甲', '交易,支付宝－钓鱼马甲'],
  ['交易,(退款)携程旅行网', '交易,(消费)携程旅行网'],
  ['退款,舞蹈裤太长退掉', '支出,舞蹈裤'],
  ['退了瑜伽垫', '买瑜伽垫'],
  ['主卡年费返还', '主卡年费'],
  ['(退款)12306', '(消费)12306'],
  ['美团-海底捞火锅退款', '海底捞火锅代金券'],
])('“%s” is what “%s” has cost', async (back, bought) => {
  const { data } = await read(
    `交易日期,支出,收入,摘要,对方户名\n2026-12-05,,39,${back}\n2026-12-03,39,,${bought}\n2026-12-02,5,,消费,花店`,
  )
  expect(data).toMatchObject({ expense: 500, income: 0, left_out: [expect.stringMatching(/^1笔已全额退款/)] })
})

test.each([
  [
    'beside a shop that was paid as much',
    '交易日期,摘要,交易场所,收入,支出,对方户名',
    ['2026-12-05,退款,网上银行,39,,支付宝-书亦烧仙草', '2026-12-03,消费,网上银行,,39,支付宝-书亦烧仙草'],
    '2026-12-02,消费,网上银行,,39,支付宝-花店',
  ],
  [
    'in two parts, of a card',
    '交易日,记账日,交易摘要,人民币金额',
    [
      '2026-12-05,2026-12-05,支付宝-书亦烧仙草,-13',
      '2026-12-04,2026-12-04,支付宝-书亦烧仙草,-26',
      '2026-12-03,2026-12-03,支付宝-书亦烧仙草,39',
      '2026-12-02,2026-12-02,支付宝-麦当劳,20',
    ],
    '2026-12-02,2026-12-02,支付宝-花店,19',
  ],
  [
    'as the deposit of a hotel, whose name is too long to be shown with it',
    '交易日,记账日,交易摘要,人民币金额',
    [
      '2026-12-05,2026-12-05,青木市环岛路亚朵酒店 押金退回,-50',
      '2026-12-03,2026-12-03,青木市环岛路亚朵酒店 押金,50',
    ],
    '2026-12-02,2026-12-02,支付宝-花店,39',
  ],
  [
    'in two parts that name only the shop',
    '交易时间,交易类型,交易对方,商品,收/支,金额(元),当前状态',
    [
      '2026-12-05 10:00:00,退款,途虎养车,/,收入,13,已到账',
      '2026-12-04 10:00:00,退款,途虎养车,/,收入,26,已到账',
      '2026-12-03 10:00:00,商户消费,途虎养车,小保养套餐,支出,39,支付成功',
    ],
    '2026-12-02 10:00:00,商户消费,花店,玫瑰,支出,39,支付成功',
  ],
  [
    'of one of two alike on a day without hours',
    '交易日期,摘要,交易金额,账户余额,对方户名',
    ['20261214,消费,-39,61,柳记糊汤粉', '20261214,冲正,39,100,柳记糊汤粉'],
    '20261214,消费,-39,61,柳记糊汤粉',
  ],
  [
    'which a bank has taken back a minute later and calls otherwise',
    '交易时间,借贷标志,交易金额,余额,对方户名,附言,交易类型',
    [
      '2026-12-18 08:31:00,借,-39,61,财付通-美团外卖,撤销,冲正',
      '2026-12-18 08:30:12,借,39,22,财付通-美团外卖,订餐,快捷支付',
    ],
    '2026-12-18 07:00:00,借,39,61,财付通-老村面馆,早饭,快捷支付',
  ],
  [
    'before it was bought again at the same price',
    '交易日期,摘要,交易场所,收入金额,支出金额,余额',
    ['2026-11-28,消费,飞猪-机票,,39,61', '2026-12-02,退款,飞猪-机票,39,,100'],
    '2026-12-09,消费,飞猪-机票,,39,61',
  ],
  [
    'of one that was charged twice within a minute',
    '交易时间,交易类型,商户/对方,付款卡,交易金额(元),交易状态',
    [
      '2026-12-05 18:20:11,消费,全家便利店,建设银行(1122),-39,交易成功',
      '2026-12-05 18:24:30,退货,全家便利店,建设银行(1122),39,交易成功',
    ],
    '2026-12-05 18:20:49,消费,全家便利店,建设银行(1122),-39,交易成功',
  ],
])('what has come back whole, %s', async (_, head, rows, other) => {
  const { data } = await read([head, ...rows, other].join('\n'))
  expect(data).toMatchObject({
    expense: 3900,
    income: 0,
    left_out: [expect.stringMatching(/^1笔已全额退款/)],
  })
})

test.each<[what: string, entered: object, bills: string[]]>([
  ['nothing of it', { date: '2026-11-01' }, ['expense 19']],
  [
    'what was paid',
    { date: '2026-11-18', flow_time: '2026-11-18 10:00' },
    ['income 20', 'expense 19', 'expense 18 账本已有'],
  ],
  [
    'what came back',
    { date: '2026-11-20', flow_time: '2026-11-20 10:00', flow_type: 'income', amount_type: '工资' },
    ['income 20 账本已有', 'expense 19', 'expense 18'],
  ],
  // It was typed for the one that was kept.
  [
    'as much on that day',
    { date: '2026-11-19', flow_time: '2026-11-19 21:00' },
    ['expense 19 当天有同额账单'],
  ],
])('of a purchase that came back whole the book has %s', async (_, entered, bills) => {
  const { anna } = await server.aPair()
  await anna.send('POST', '/api/flows', aBill({ amount: 80_00, ...entered }))
  const bought = '2026-11-18 10:00:00,服饰,木棉旗舰店,羊毛大衣,支出,80.00,交易成功,11'
  const again = bought.replace('-18', '-19').replace(',11', ',12')
  const isSameDay = bills.some((bill) => bill.includes('当天'))
  const undone = bought.replace('成功', '关闭').replace('-18 10', isSameDay ? '-19 12' : '-18 10')
  const { data } = await read(alipay(refund(), undone, again), 'alipay.csv', anna)
  const found = data.list.flatMap(({ flows }) => flows)
  expect(
    found.map(({ flow_type, in_book, maybe_in_book, datetime }) =>
      [flow_type, String(datetime).slice(8, 10), in_book ? '账本已有' : maybe_in_book]
        .filter(Boolean)
        .join(' '),
    ),
  ).toEqual(bills)
})

test('what came back whole of a purchase in another file counts only if the book has that', async () => {
  const { anna } = await server.aPair()
  await anna.send('POST', '/api/flows', aBill({ date: '2026-10-30', amount: 21_50, remark: '外卖' }))
  const { data } = await read(
    `交易时间,交易类型,交易对方,商品,收/支,金额(元),当前状态
2026-11-03 10:00:00,美团-退款,美团,美团订单-26103011,收入,21.5,已全额退款
2026-11-02 10:00:00,美团-退款,美团,美团订单-26102912,收入,36,已全额退款`,
    'wechat.csv',
    anna,
  )
  const told = data.list.flatMap(({ flows }) => flows.map(({ amount, doubt }) => [amount, doubt]))
  expect(told).toEqual([
    [21_50, ''],
    [36_00, '已全额退款'],
  ])
})

test('what a group has left of a red packet lowers what it has cost', async () => {
  const { data } = await read(
    `交易时间,交易类型,交易对方,商品,收/支,金额(元),支付方式,当前状态
2026-10-04 18:36:08,微信红包-退款,/,/,收入,12.40,零钱,已退款
2026-10-03 18:36:33,微信红包,羽毛球群,/,支出,50.00,零钱,已退款(￥12.40)
2026-10-02 11:00:00,亲属卡交易,奶奶,/,/,30.00,零钱通,支付成功
2026-10-01 11:00:00,亲属卡交易,药店,/,/,40.00,亲属卡,支付成功`,
  )
  const flows = data.list.flatMap(({ flows }) => flows)
  expect(flows.map(({ flow_type, amount, remark, doubt }) => [flow_type, amount, remark, doubt])).toEqual([
    ['income', 12_40, '羽毛球群', ''],
    ['expense', 50_00, '羽毛球群', ''],
    // Whoever has given a card to relatives pays for it.
    ['expense', 30_00, '奶奶', ''],
  ])
  expect(data.left_out).toEqual(['1笔是别人付的（药店）'])
})

test.each([
  ['已退款', '12.40', ['income 12.4 羽毛球群', 'expense 50 羽毛球群', 'expense 20 阿强'], []],
  ['已全额退款', '20.00', ['expense 50 羽毛球群'], ['1笔已全额退款（阿强）']],
  // Its packet stands in the file of the month before.
  ['已退款', '88.00', ['income 88 微信红包-退款', 'expense 50 羽毛球群', 'expense 20 阿强'], []],
])(
  'what comes back as %s, %s, is of the last red packet that had as much, whatever that says',
  async (state, sum, bills, leftOut) => {
    const { data } = await read(
      `交易时间,交易类型,交易对方,商品,收/支,金额(元),支付方式,当前状态
2026-10-04 18:36:08,微信红包-退款,/,/,收入,${sum},零钱,${state}
2026-10-03 18:36:33,微信红包,羽毛球群,/,支出,50.00,零钱,支付成功
2026-10-03 11:00:00,微信红包,阿强,/,支出,20.00,零钱,支付成功`,
    )
    const flows = data.list.flatMap(({ flows }) => flows)
    expect(flows.map(({ doubt }) => doubt).join('')).toBe('')
    expect(
      flows.map(({ flow_type, amount, remark }) => `${flow_type} ${Number(amount) / 100} ${remark}`),
    ).toEqual(bills)
    expect(data.left_out).toEqual(leftOut)
  },
)

test('what nobody has taken, all of it or not yet, counts for nothing', async () => {
  const { data } = await read(
    `交易时间,交易类型,交易对方,商品,收/支,金额(元),支付方式,当前状态
2026-10-03 18:36:33,微信红包,羽毛球群,/,支出,50.00,零钱,已退款(￥50.00)
2026-10-02 11:00:00,转账,奶奶,转账备注:微信转账,收入,2000.00,/,待接收`,
  )
  expect(data.list.flatMap(({ flows }) => flows)).toMatchObject([{ amount: 50_00, doubt: '已全额退款' }])
  expect(data.left_out).toEqual(['1笔没有成交（奶奶）'])
})
