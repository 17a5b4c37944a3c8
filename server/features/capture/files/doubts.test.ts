import { expect, test } from 'vitest'
import { aBill, type Person } from '../../../testing'
import { anna, ben, csv, read, server } from './testing'

test('a note on money that came asks where it stands beside a thing that people buy', async () => {
  const { data } = await read(
    '日期,项目,金额,备注\n2026-12-04,小床,300,卖给邻居\n2026-12-03,红包,500,舅舅给的\n2026-12-02,尿不湿,129,\n2026-12-01,奶粉,298,奶奶给的钱',
  )
  const doubts = data.list.flatMap(({ flows }) => flows.map(({ flow_type, doubt }) => `${flow_type}${doubt}`))
  expect(doubts).toEqual(['income', 'income', 'expense', 'income收支不明'])
})

test('what comes to a credit card from nobody who was paid by it may be a payment of its owner', async () => {
  const { data } = await read(
    `信用卡账单\n交易日,交易描述,存入,支出\n2026-01-05,陈静,361,\n2026-01-04,年费减免,300,\n2026-01-04,退货 周大福,99,\n2026-01-04,淘宝平台,9,\n2026-01-03,淘宝平台,,39`,
  )
  const doubts = data.list.flatMap(({ flows }) => flows.map(({ doubt }) => doubt))
  expect(doubts).toEqual(['收支不明', '', '', '', ''])
})

test.each([
  [
    'what is paid for a whole order beside each thing',
    '订单编号,下单时间,宝贝标题,实付款\n7,2026-01-05,洗衣液,71.6\n7,2026-01-05,卷纸,71.6\n8,2026-01-05,猫粮,71.6',
    ['', '同一订单同额', ''],
  ],
  [
    'what an app lists as paid back whole, where its next file has the refund',
    '交易时间,交易类型,交易对方,商品,收/支,金额(元),支付方式,当前状态\n2026-01-05 08:00:00,转账,马小兰,转账备注:微信转账,支出,45,零钱,已全额退款\n2026-01-04 08:00:00,商户消费,面馆,面,支出,20,零钱,支付成功',
    ['已全额退款', ''],
  ],
  [
    'a ticket that was changed, and two of one order',
    '订单号,乘车日期,区间,票价,状态\n7,2026-01-05,苏州—芜湖,99,已改签\n8,2026-01-04,苏州—杭州,99,已出站\n8,2026-01-04,苏州—杭州,99,已出站',
    ['已改签', '', ''],
  ],
  [
    'what friends have lent to each other',
    '日期,类型,分类,金额,备注\n2026-01-05,支出,其他,500,借给老郑\n2026-01-04,收入,其他,800,跟发小借的\n2026-01-03,支出,餐饮,20,面',
    ['可能是借还款', '可能是借还款', ''],
  ],
  [
    'a payment without a day, where the days of others aren’t in turn, and what comes back by its category',
    '项目,金额,哪天,收支,分类\n婚宴定金,5000,2025-11-08,支出,\n婚宴二期,3000,2025-12-30,支出,\n对戒,1680,2025-12-19,支出,\n婚宴尾款,9000,,支出,\n小杰,300,2025-12-01,收入,还款',
    ['', '', '日期不明', '可能是借还款', ''],
  ],
  [
    'what is to come back soon, or does so now, but not what a borrowed thing or a shared dinner costs',
    '日期,类型,分类,金额,备注\n2026-01-07,支出,其他,800,买车差一点，月底还\n2026-01-06,收入,其他,500,还你上次的钱\n2026-01-05,支出,其他,90,还昨天的饭钱\n2026-01-04,支出,其他,20,周转箱',
    ['可能是借还款', '可能是借还款', '', ''],
  ],
  [
    'what a friend is to pay their rent with, but not a part of one’s own',
    '日期,类型,分类,金额,备注\n2026-01-07,支出,其他,3000,先拿去交房租\n2026-01-06,支出,其他,500,先付一半房租',
    ['可能是借还款', ''],
  ],
  [
    'what went to somebody of whom its note says that they borrow it, but not a borrowed thing',
    '交易日期,摘要,支取,存入,余额,对方户名,附言\n2026-01-07,转账,800,,5000,陈浩,借陈浩\n2026-01-06,转账,600,,3400,王*,还王蕾\n2026-01-05,转账,50,,3850,孙杰,借书押金\n2026-01-04,消费,20,,1830,街电,借充电宝',
    ['可能是借还款', '可能是借还款', '', ''],
  ],
  [
    'what customers are still to pay, however that is told',
    '日期,客户,拍什么,收入,怎么收的\n2026-01-07,林小姐,婚礼跟拍,1800,微信\n2026-01-06,阿May,写真,600,欠着\n2026-01-05,何先生,产品图,900,下月给',
    ['', '欠着', '下月给'],
  ],
  [
    'what a friend pays back',
    '交易日期,交易摘要,交易金额,对方户名,附言\n2026-01-05,他行来账,500,马小兰,还款\n2026-01-05,他行来账,300,马小兰,还你的300\n2026-01-04,消费,-20,面馆,\n2026-01-03,转账,-5000,苏建明,借款买货车\n2026-01-02,贷款扣款,-2860,个人住房贷款,第43期还款',
    ['可能是借还款', '可能是借还款', '', '可能是借还款', ''],
  ],
  [
    'what was lent in the words of friends, but no ticket or taxi that one has paid for another, and no rate',
    `日期,类型,分类,金额,备注\n${[
      ...['支出,其他,500,还款第一期', '收入,其他,200,阿珍还我钱', '支出,其他,900,堂弟借去交学费'],
      ...['支出,其他,600,三姐先拿去用', '支出,其他,50,欠老李'],
      ...['收入,其他,300,学潜水借款归还', '收入,其他,800,大哥还买房的钱', '收入,其他,700,上次借的700'],
      ...['收入,其他,1000,先还嫂子1000', '支出,其他,2000,阿伟还欠', '收入,其他,900,还你一半～剩下的下月'],
      ...['支出,其他,700,堂妹开店先拿去用', '支出,其他,600,老秦急用', '收入,其他,500,哥，还你们的500，多谢'],
      ...[
        ...['支出,交通,356,租车 汕头站取还', '支出,服饰,80,租西装 周一还'],
        '支出,其他,90,还你买车票的钱',
        '收入,其他,30,打车费还你',
        '支出,住房,2000,贷款还款',
        ...['支出,其他,9,味道还行', '支出,日用,39,应急手电', '支出,数码,99,旧手机先用着'],
      ],
    ]
      .map((row) => `2026-01-05,${row}`)
      .join('\n')}`,
    [...Array(14).fill('可能是借还款'), ...Array(8).fill('')],
  ],
  [
    'what a book has kinds of its own for, where it went to a friend and not to a card,',
    '时间,类型,分类,金额,备注\n2026-01-06,借出,,500,老农\n2026-01-05,收款,,500,老农\n2026-01-04,支出,借出,90,阿凯\n2026-01-03,还款,,900,招行信用卡\n2026-01-02,支出,餐饮,30,早茶',
    ['可能是借还款', '可能是借还款', '可能是借还款', ''],
  ],
  [
    'what a deposit has paid for, but not what is left of it',
    '日期,内容,金额,备注\n2026-01-05,出院结算,7400,押金抵扣，退2600\n2026-01-04,住院押金,10000,',
    ['押金抵扣', '', ''],
  ],
  [
    'what others have given, unless it is their share of the sum beside it',
    '日期,项目,金额,备注\n2026-01-05,聚餐,386,表姐给了218\n2026-01-04,烤鱼,216,小周给了108',
    ['', '可能已扣除', '', ''],
  ],
  ['what a list of debts holds', '欠款\n日期,谁,金额,状态\n2026-01-05,老郑,500,未还', ['可能是借还款']],
  [
    'what goes to somebody who may be the owner, of whose name half is told,',
    '用户：*静\n交易日期,交易类型,交易金额,余额,对方户名\n2026-01-05,转账,-200,800,陈静\n2026-01-04,转账,-50,1000,陈明\n2026-01-03,消费,-20,1050,陈静',
    ['可能是本人转账', '', ''],
  ],
  [
    'what comes from whoever has a credit card paid by an account that names nobody',
    '账户别名: 工行卡\n交易日期,摘要,交易金额,余额,对方户名\n2026-01-05,他行汇入,+200,930,陈静\n2026-01-04,他行汇入,+50,730,陈明\n2026-01-03,信用卡还款,-20,680,陈静',
    ['可能是本人转账', ''],
  ],
  [
    'a transfer that may have come or gone',
    '交易时间,交易类型,商户名称,交易金额\n2026-01-05,转账,何婧,55\n2026-01-04,消费,永旺,42',
    ['收支不明', ''],
  ],
  [
    'no transfer beside the card that has paid it',
    '交易时间,交易类型,商户名称,交易金额,付款卡\n2026-01-05,转账汇款,何婧,55,借记卡[3307]\n2026-01-04,消费,永旺,42,借记卡[3307]',
    ['', ''],
  ],
  [
    'no transfer of what was paid after a discount',
    '交易时间,交易类型,商户名称,订单金额,实付金额\n2026-01-05,转账,何婧,55,55\n2026-01-04,消费,永旺,42,40',
    ['', ''],
  ],
  [
    'nor beside the way in which it was paid',
    '交易时间,交易类型,商户名称/对方,交易金额(元),付款方式\n2026-01-05,转账,何婧,55,借记卡(3307)\n2026-01-04,消费,永旺,42,借记卡(3307)',
    ['', ''],
  ],
  [
    'nor beside who has paid or got it',
    '交易时间,交易类型,商户名称,交易金额\n2026-01-05,转账,收款人：何婧,55\n2026-01-04,转账,付款人：吴昊,60\n2026-01-03,消费,永旺,42',
    ['', '', ''],
  ],
  [
    'nor what a bank has a sign for, also where an employer pays something back',
    '交易日期,交易金额,余额,对方户名,交易类型,交易用途\n20260105,-500,1200,青木幼儿园,转账,伙食费\n20260104,+900,1700,青木公司,报销,差旅报销\n20260103,+50,800,吴昊,转入,团建费\n20260102,-30,750,面馆,消费,',
    ['', '', '', ''],
  ],
  [
    'what went to a card that nobody is named beside',
    '交易时间,交易类型,商户名称,交易金额,收支类型,付款卡\n2026-01-05,转账,招商银行(8812),2000,支出,工商银行(0021)\n2026-01-04,转账,何婧,55,支出,工商银行(0021)',
    ['可能是本人转账', ''],
  ],
  [
    'what may still fail',
    '日期,金额,商品,交易状态\n2026-01-05,99,台灯,处理中\n2026-01-04,20,牙刷,已发货\n2026-01-03,30,毛巾,交易成功\n2026-01-02,88,红包,对方已领取\n2026-01-01,9,纸,交易成功',
    ['处理中', '', '', '', ''],
  ],
  [
    'what may come back, or has done so without a charge that nobody tells',
    '日期,金额,商品,订单状态,备注\n2026-01-06,59,书包,退款中,\n2026-01-05,553,机票,已退票,收取手续费\n2026-01-04,20,牙刷,已发货,\n2026-01-03,30,毛巾,交易成功,',
    ['退款中', '手续费不明', '', ''],
  ],
  [
    'what waits for the rest of its price',
    '日期,内容,稿费,状态\n2026-01-05,封面,3000,已付定金\n2026-01-04,海报,750,已付，定金是上月给的\n2026-01-03,头像,120,已结清',
    ['已付定金', '', ''],
  ],
  [
    'nothing that flatmates share before they settle it',
    '日期,项目,金额,谁付的,还了没\n2026-01-05,网费,68,我,√\n2026-01-04,灯泡,75,小周,',
    ['', ''],
  ],
  [
    'what relatives have paid, unless they got it back',
    '日期,项目,金额,谁垫的,备注\n2026-01-05,押金,5000,大哥,\n2026-01-04,护工,520,二姐,转给她了\n2026-01-03,挂号,50,我,\n2026-01-02,体检,300,妈,\n2026-01-01,药,20,小满,',
    ['别人付的', '', '', '别人付的', ''],
  ],
  [
    'nothing that a child’s parents have paid',
    '日期,买什么,多少钱,谁付的\n2026-01-05,奶粉,289,妈妈\n2026-01-04,推车,899,外婆\n2026-01-03,疫苗,688,爸爸',
    ['', '别人付的', ''],
  ],
  [
    'nothing that both of them have paid, but what theirs have',
    '日期,买什么,多少钱,谁付的\n2026-01-05,滑梯,289,爸爸妈妈\n2026-01-04,围嘴,29,妈妈\n2026-01-03,雨靴,68,爷爷奶奶',
    ['', '', '别人付的'],
  ],
  [
    'what parents of both have paid',
    '日期,项目,金额,谁付的\n2026-01-02,地板,900,爸妈\n2026-01-01,门锁,700,公婆',
    ['别人付的', '别人付的'],
  ],
  [
    'no sale whose goods aren’t sent, unless nobody has paid',
    '日期,客户,金额,付款,发货\n2026-01-05,许姐,68,已付,未发\n2026-01-04,老郭,34,微信已付,待发\n2026-01-03,小邱,34,已付,已发',
    ['', '', ''],
  ],
  [
    'what a note calls unpaid or returned',
    '日期,东西,买/卖,多少钱,说明\n2026-01-05,电饭煲,买,68,坏的 已退\n2026-01-04,滑板,卖,75,还没收到钱\n2026-01-03,台灯,卖,12,没换灯泡',
    ['已退', '还没收到钱', ''],
  ],
  [
    'what was paid on a journey, of which nobody has noted the days',
    '花了啥,谁付,多少\n索道,阿杰,160\n烤鱼,我,188',
    ['日期不明', '日期不明'],
  ],
  [
    'what is still to come, unless it was paid ahead,',
    '日期,类型,分类,金额,备注\n2099-01-05,支出,保险,6430,还没到\n2099-01-04,支出,住房,2600,\n2099-01-03,支出,通讯,59,提前交了\n2026-01-02,支出,餐饮,20,面',
    ['日期未到', '日期未到', '', ''],
  ],
  [
    'what was paid back, whatever is noted beside it',
    '日期,还谁,还了多少,还剩,备注\n2026-01-05,阿峰,2000,0,清！请哥吃饭\n2026-01-04,二姐,1000,500,省了点利息',
    ['可能是借还款', '可能是借还款'],
  ],
  [
    'money of which nothing tells whether a driver has got or paid it',
    '日期,现金,加油,吃饭\n2026-01-05,80,30,15\n2026-01-04,65,,12',
    ['收支不明', '', '', '收支不明', ''],
  ],
  ['what stands in notes without any day', '买菜 32\n打车 18\n奶茶 15', ['日期不明', '日期不明', '日期不明']],
])('%s is in doubt', async (_, file, doubts) => {
  const { data } = await read(file)
  expect(data.list.flatMap(({ flows }) => flows.map(({ doubt }) => doubt))).toEqual(doubts)
})

test('a list without any known column comes unsure, where only one may hold its days and one its amounts', async () => {
  const { data } = await read(
    '我们俩的小本\n何时,干了点啥,几块,备注\n1/5,吃面,25,\n1/6,打车,18.5,下雨\n合计,,43.5,',
  )
  expect(data).toMatchObject({ expense: 43_50, left_out: ['1笔是合计'] })
  expect(data.list[0]?.flows).toMatchObject([{ remark: '打车 下雨', doubt: '不一定是账单' }])
  const rows = [1, 2, 3, 4, 5].map((day) => `1/${day},吃面,25`).join('\n')
  expect((await read(`小本,桂花\n何时,干了点啥,几块\n${rows}`)).data).toMatchObject({ expense: 125_00 })
  expect(await read('何时,身高,体重\n1/5,180,70\n1/6,180,71')).toMatchObject({ data: null })
})

test('what the same person has entered before is marked, as often as the book has it', async () => {
  const pair = await server.aPair()
  const entered = { date: '2026-11-03', flow_time: '2026-11-03 08:30', amount: 12_00 }
  const twice = { list: [aBill({ ...entered, amount_user: pair.ben.id }), aBill(entered)] }
  await pair.anna.send('POST', '/api/flows/import/batch', twice)
  const file = csv(
    ...Array(3).fill('2026-11-03 08:30:59,支出,12'),
    '2026-11-03 08:31:00,支出,12',
    '2026-11-03 08:30:00,收入,12',
    '2026-11-03 08:30:00,支出,12.01',
  )
  const marks = async (person: Person) => {
    const { data } = await read(file, 'bills.csv', person)
    return data.list.flatMap(({ flows }) => flows).filter(({ in_book }) => in_book)
  }
  const same = { datetime: '2026-11-03 08:30:59', flow_type: 'expense', amount: 12_00 }
  expect(await marks(pair.anna)).toMatchObject([same, same])
  expect(await marks(pair.ben)).toEqual([])
  // Most of a file: it is hers.
  const { data } = await read(csv('2026-11-03 08:30:59,支出,12'), 'bills.csv', pair.ben)
  expect(data.list[0]?.flows).toMatchObject([{ in_book: true }])
})

test('what differs only in its hour from a bill of that day is in doubt, once for each', async () => {
  const pair = await server.aPair()
  const entered = { date: '2026-11-03', amount: 12_00 }
  for (const time of ['08:30', '20:00'])
    await pair.anna.send('POST', '/api/flows', aBill({ ...entered, flow_time: `2026-11-03 ${time}` }))
  const rows = ['03 19:40', '03 19:45', '03 08:30', '04 20:00'].map((time) => `2026-11-${time}:00,支出,12`)
  const { data } = await read(csv(...rows), 'bills.csv', pair.anna)
  const flows = data.list.flatMap(({ flows }) => flows)
  expect(
    flows.map(({ datetime, in_book, maybe_in_book }) => [
      String(datetime).slice(8, 16),
      in_book,
      maybe_in_book,
    ]),
  ).toEqual([
    ['04 20:00', false, ''],
    ['03 19:45', false, ''],
    ['03 19:40', false, '当天有同额账单'],
    ['03 08:30', true, ''],
  ])
})

test('what was entered by hand a day late, or by the partner for both, is in doubt', async () => {
  const { anna, ben } = await server.aPair()
  const enter = (person: Person, day: string, amount: number, amount_user: number | null) =>
    person.send('POST', '/api/flows', aBill({ date: day, flow_time: `${day} 09:00`, amount, amount_user }))
  await enter(anna, '2026-11-04', 60_00, anna.id)
  await enter(ben, '2026-11-03', 80_00, null)
  await enter(ben, '2026-11-03', 90_00, ben.id)
  const rows = ['04 20:00:00,支出,15', ...[60, 80, 90].map((yuan) => `03 20:00:00,支出,${yuan}`)]
  const { data } = await read(csv(...rows.map((row) => `2026-11-${row}`)), 'bills.csv', anna)
  const marks = data.list.flatMap(({ flows }) => flows).map((bill) => [bill.amount, bill.maybe_in_book])
  expect(Object.fromEntries(marks)).toEqual({
    1500: '',
    6000: '次日有同额账单',
    8000: '当天有同额账单',
    9000: '',
  })
  const list = [60, 15].map((yuan) => ({
    flow_type: 'expense',
    amount: yuan * 100,
    datetime: '2026-11-04 12:00',
  }))
  expect((await anna.send('POST', '/api/flows/import/check', { list })).data).toEqual({
    list: [
      { in_book: false, maybe_in_book: '当天有同额账单' },
      { in_book: false, maybe_in_book: '' },
    ],
  })
})

test('money between the two is in doubt', async () => {
  const rename = (id: number, nickname: string) =>
    server.services.db.updateTable('user').set({ nickname }).where('id', '=', id).execute()
  await rename(ben.id, '小本')
  const rows = ['王小本', '转账给小本', '*小本', '小本子'].map(
    (name, index) => `2026-10-0${index + 1},支出,77,,${name}`,
  )
  const { data } = await read(csv(...rows))
  expect(data.list.flatMap(({ flows }) => flows).map(({ doubt }) => doubt)).toEqual([
    '',
    ...Array(3).fill('你们之间的转账'),
  ])
  const noted = await read(
    '交易时间,交易对方,商品,收/支,金额\n2026-10-01,小本,转账备注:猫粮一人一半,收入,94\n2026-10-01,发给小本,/,支出,52',
  )
  expect(noted.data.list[0]?.flows).toMatchObject(Array(2).fill({ doubt: '你们之间的转账' }))
  const contacts = await read(
    '交易时间,交易对方,商品,收/支,金额\n2026-10-01,老婆大人,转账备注:这周菜钱,支出,800\n2026-10-01,亲爱的老婆❤️,/,支出,52\n2026-10-01,何静怡,转账备注:老婆520快乐,支出,520\n2026-10-01,老婆饼专卖,/,支出,20',
  )
  expect(contacts.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual([
    ...Array(3).fill('你们之间的转账'),
    '',
  ])
  const called = await read(
    '日期,收支类型,类别,金额,备注\n2026-10-01,收入,生活费,3000,老公转来的\n2026-10-01,收入,其他,800,老公交3月家用\n2026-10-01,支出,服饰,99,老婆\n2026-10-01,收入,工资,9000,老公\n2026-10-01,收入,其他,700,老公拿回来\n2026-10-01,收入,老公,3500,11月家用\n2026-10-01,收入,其他,750,小本给房租\n2026-10-01,支出,住房,1500,小本房租',
  )
  expect(called.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual([
    ...Array(2).fill('你们之间的转账'),
    '',
    '',
    ...Array(3).fill('你们之间的转账'),
    '',
  ])
  // A bank may list whom money went to among notes, and the partner's one has what came from here.
  await server.services.db.updateTable('user').set({ nickname: '晓棠' }).where('id', '=', anna.id).execute()
  const bank = await read(
    `交易日期,摘要,交易金额,余额,附言\n2026-10-05,转账,-200,500,王小本 装修阳台\n2026-10-04,转账,-30,700,王小本买菜
2026-10-04,转账,-60,760,王小本 客厅窗帘的尾款，师傅的工钱也在里面
2026-10-03,转账,50,730,林晓棠 纱窗\n2026-10-02,转账,-88,680,阮小萍 年货\n2026-10-01,消费,-9,768,小本子文具`,
  )
  expect(bank.data.list.flatMap(({ flows }) => flows).map(({ doubt }) => doubt)).toEqual([
    ...Array(3).fill('你们之间的转账'),
    '可能是本人转账',
    '',
    '',
  ])
  const passbook = await read(
    '交易日期,收入,支出,余额,交易类型,交易备注\n2026-10-02,,500,30,网联付款交易,云闪付 林晓棠 北京银行\n2026-10-01,,48,530,网联付款交易,云闪付 书店',
  )
  expect(passbook.data.list.flatMap(({ flows }) => flows).map(({ doubt }) => doubt)).toEqual([
    '可能是本人转账',
    '',
  ])
  const partners = await read(
    '户名：小本\n交易日期,交易类型,收入,支出,余额,对方户名,摘要\n2026-10-01,转账,3000,,12000,晓棠,房贷\n2026-10-01,代发,9000,,9000,小本,工资\n2026-10-01,转账,20,,20,晓棠-工商银行(3316),\n2026-10-01,转支,,1865,0,小本,住房贷款还款',
  )
  expect(partners.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual([
    '你们之间的转账',
    '',
    '你们之间的转账',
    '',
  ])
  const packets = await read(
    '交易时间,交易类型,交易对方,商品,收/支,金额\n2026-10-01,微信红包,晓棠,/,收入,52\n2026-10-01,微信红包,阮小萍,/,收入,20',
  )
  expect(packets.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual(['你们之间的转账', ''])
  const files = [
    '账户名称：王小本 账号：6230****5518\n交易时间,借贷标志,发生额,余额,对方名称,附言,渠道\n2026-10-02,贷,800,1190,晓棠,进货,手机银行\n2026-10-02,借,45,390,小米,布料,手机银行',
    '交易日期,摘要,交易场所,收入,支出,余额,对方户名\n2026-10-02,买菜,手机银行,,100,230,王小本\n2026-10-02,养老金,批量业务,3120,,330,晓棠',
    '寄件时间,运单号,收件人,托寄物,运费,状态\n2026-10-02,SF1,小本,特产,23,已签收\n2026-10-02,SF2,小米,特产,18,已签收',
  ]
  const doubts = []
  for (const file of files)
    doubts.push((await read(file)).data.list[0]?.flows.map(({ doubt }) => doubt).join('|'))
  expect(doubts).toEqual([...Array(2).fill('你们之间的转账|'), '|'])
  await rename(anna.id, '林晓棠')
  const own = await read(
    `交易日期,摘要,交易说明,支出,收入,余额\n${[
      ...['05,转账,向王小本转账,90,,200', '05,转账,收到小本的转账,,80,290', '05,转账,林晓棠→王小本,70,,210'],
      ...['04,转账,转账汇出林晓棠,60,,280', '03,转账,阮小萍,50,,340', '02,代发,林晓棠,,900,390'],
    ]
      .map((row) => `2026-10-${row}`)
      .join('\n')}`,
  )
  expect(own.data.list.flatMap(({ flows }) => flows).map(({ doubt }) => doubt)).toEqual([
    ...Array(3).fill('你们之间的转账'),
    ...['', ''],
  ])
  expect(own.data.left_out).toEqual(['1笔不是收支（转账汇出林晓棠）'])
  const saved = await read(
    '记账日,交易描述,金额,余额,交易对手,用途\n2026-10-05,转账存入,900,1900,林晓棠,留着过年\n2026-10-04,二维码支付,-9,1000,面馆,早饭',
  )
  expect(saved.data).toMatchObject({
    list: [{ flows: [{ remark: '面馆' }] }],
    left_out: [expect.stringContaining('林晓棠')],
  })
  await rename(ben.id, '王景川')
  const friends = await read(
    `交易时间,交易类型,交易对方,商品,收/支,金额\n${[
      ...['转账,老王,转账备注:瓷砖尾款,收入,90', '转账,王景川,转账备注:瓷砖尾款,收入,80'],
      ...['商户消费,老王烧饼,烧饼,支出,7', '亲属卡交易,景川,滴滴出行,支出,18'],
    ]
      .map((row) => `2026-10-01,${row}`)
      .join('\n')}`,
  )
  expect(
    friends.data.list[0]?.flows.map(({ doubt, amount_type }) => doubt && `${doubt} ${amount_type}`),
  ).toEqual(['可能是你们之间的转账 兼职', '你们之间的转账 其他', '', ''])
  const shared = await read(
    '日期,项目,金额,备注\n2026-10-02,喜糖,832,一人一半，景川给了416\n2026-10-01,请柬,90,景川给了20',
  )
  expect(shared.data.list.map(({ flows }) => flows.map(({ doubt }) => doubt))).toEqual(
    Array(2).fill(['', '你们之间的转账']),
  )
  await rename(ben.id, '小本')
  await rename(anna.id, '安娜')
  const both = await read('日期,项目,金额\n2026-10-01,小本→安娜 9月差额,64\n2026-10-01,小本→房东 9月房租,900')
  expect(both.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual(['你们之间的转账', ''])
  const petNames = await read(
    csv(
      ...['支出,900,,给本本家用', '收入,800,,本哥给我的生活费', '支出,700,,给本零花钱'],
      ...['支出,99,,给本本买鞋', '支出,600,,给姐姐生活费'],
    ).replaceAll(/^(?=[支收])/gm, '2026-10-01,'),
  )
  expect(petNames.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual([
    ...Array(3).fill('你们之间的转账'),
    '',
    '',
  ])
})

const ofWallet = '交易时间,交易类型,交易对方,商品,收/支,金额'
const ofBank = '交易日期,摘要,交易场所,支出,余额,对方户名'
const [between, toSelf] = ['可能是你们之间的转账', '可能是本人转账']
test.each<[what: string, names: [own: string, partner: string], file: string, doubts: string[]]>([
  [
    'to the partner under their whole name, but not to a shop or to parents',
    ['小满', '雯雯'],
    `${ofWallet}\n${[
      '转账,何雯,饭钱',
      '转账,*雯,/',
      '微信红包,发给雯雯爱吃辣,/',
      '转账,雯雯妈妈,/',
      '转账,何静,/',
      '商户消费,何雯,花束',
    ]
      .map((row) => `2026-10-01,${row},支出,77`)
      .join('\n')}`,
    ['', '', '', '你们之间的转账', '你们之间的转账', between],
  ],
  [
    'to either of the two under a longer nickname, but not to kin, within a group or for a ride',
    ['晓棠', '许路'],
    `微信昵称：[许路在路上]\n${ofWallet}\n${[
      '转账,晓棠爱画画🎨,转账备注:房租',
      '微信红包,发给晓棠爱画画🎨,/',
      '转账,晓棠家大嫂,/',
      '微信红包（群红包）,许路家族群-大哥,/',
      '商户消费,芜湖公交,乘车码-3路',
      '商户消费,市二院,晓棠',
    ]
      .map((row) => `2026-10-01,${row},支出,77`)
      .join('\n')}`,
    ['', '', '', '', '你们之间的转账', '你们之间的转账'],
  ],
  [
    'to either of the two, and not what was spent with or for them',
    ['晓棠', '阿川'],
    '日期,收支类型,类别,金额,商家,备注\n2026-10-03,支出,餐饮,143,面馆,和阿川\n2026-10-02,支出,服饰,139,,阿川\n2026-10-01,支出,其他,500,,阿川',
    ['', '', '你们之间的转账'],
  ],
  [
    'to whoever reads a list of somebody whose name is hidden',
    ['周姐', '老郑'],
    '姓名：**强\n交易时间,交易类型,商户名称,实付金额,付款卡,交易状态\n2026-10-02,转账,周秀兰,77,邮储银行(3316),交易成功\n2026-10-01,消费,周记面馆,9,邮储银行(3316),交易成功',
    ['', between],
  ],
  [
    'to whoever is only called by their surname',
    ['周阿姨', '老郑'],
    `${ofWallet}\n2026-10-01,转账,郑国强,/,支出,77\n2026-10-01,转账,郑姐,/,支出,77\n2026-10-01,转账,周玉,/,支出,77\n2026-10-01,转账,郑丽,给你们买水果,收入,77\n2026-10-01,转账,郑国富,爸爸体检费,支出,77`,
    ['', '', '', '', between],
  ],
  [
    'to the partner, but not to somebody who only has the same title, or to a cousin in loving words',
    ['詹老师', '汪姐'],
    `${ofWallet}\n${[
      '微信红包,傅老师,满月',
      '转账,大姐,/',
      '转账,表妹小苗,转账备注:生日快乐宝贝',
      '微信红包,汪姐,/',
    ]
      .map((row) => `2026-10-01,${row},支出,77`)
      .join('\n')}`,
    ['', '', '', '你们之间的转账'],
  ],
  [
    'from the partner’s wallet, as its head says',
    ['周阿姨', '老郑'],
    `微信昵称：[老郑头]\n${ofWallet}\n2026-10-01,转账,郑国强,/,支出,77\n2026-10-01,转账,周玉,/,支出,77`,
    ['', between],
  ],
  [
    'from the partner, or to whoever reads it, as the book of either tells',
    ['小满', '阿峰'],
    '交易类型,日期,类别,金额,商家,备注\n收入,2026-10-03,老公,3000,,\n支出,2026-10-02,房租,4400,小满,我那一半\n支出,2026-10-01,老公,299,,生日衬衫',
    ['', '你们之间的转账', '你们之间的转账'],
  ],
  [
    'from a bank to oneself',
    ['阿峰', '雯雯'],
    `${ofBank}\n2026-10-03,跨行汇款,转招行,50,900,陆志峰\n2026-10-02,跨行汇款,手机银行,50,950,陆志峰\n2026-10-01,跨行汇款,转建行,50,1000,唐宁\n2026-10-01,跨行汇款,尾款,50,1000,唐宁`,
    ['', toSelf, toSelf],
  ],
  [
    'into a purse that somebody else keeps, from either of the two',
    ['小满', '阿峰'],
    '日期,项目,支出,收入,余\n2026-10-03,小满给,,500,950\n2026-10-02,阿峰转来,,500,450\n2026-10-01,买菜,50,,-50',
    ['', '你们之间的转账', '你们之间的转账'],
  ],
  [
    'to the partner, whatever card it is for',
    ['小满', '阿峰'],
    '交易时间,交易分类,交易对方,商品说明,收/支,金额,交易状态\n2026-10-03,转账红包,阿峰,亲情卡额度-转账,支出,300,交易成功',
    ['你们之间的转账'],
  ],
])('money that goes %s is in doubt', async (_, names, file, doubts) => {
  const pair = await server.aPair()
  for (const [place, { id }] of [pair.anna, pair.ben].entries())
    await server.services.db
      .updateTable('user')
      .set({ nickname: names[place] })
      .where('id', '=', id)
      .execute()
  const { data } = await read(file, 'bills.csv', pair.anna)
  const told = data.list.flatMap(({ flows }) => flows.map(({ doubt }) => String(doubt)))
  expect(told.toSorted()).toEqual(doubts.toSorted())
})
