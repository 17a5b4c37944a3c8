import { readFileSync } from 'node:fs'
import { CFB } from '@e965/xlsx'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays } from '../../../../shared/dates'
import type { MonthSummaryModel } from '../../../../shared/records/bill'
import { aBill, type Person, startTestServer, type TestServer } from '../../../testing'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ anna, ben } = await server.aPair())
})
afterAll(() => server.stop())

type Flow = Record<string, unknown>
interface Reply {
  code: number
  msg: string
  data: { list: { date: string; flows: Flow[] }[] }
}

async function read(file: Blob | Buffer | string, name = 'bills.csv', person = anna): Promise<Reply> {
  const body = new FormData()
  body.set('app', 'wechat')
  body.set('file', new File([file as Blob], name))
  const headers = { Authorization: `Bearer ${person.token}` }
  return (await fetch(`${server.address}/api/flows/import`, { method: 'POST', headers, body })).json()
}
const sample = (name: string) => readFileSync(new URL(`../../../../samples/bills/${name}`, import.meta.url))
const csv = (...rows: string[]) => ['日期,类型,金额,分类,备注', ...rows].join('\n')

test.each([
  ['wechat.xlsx', 6, 231_30, 2, 288_88],
  ['alipay.csv', 5, 459_90, 1, 36_20],
  // Of its web page, with an order that nobody has paid.
  ['alipay-web.csv', 2, 417_60, 1, 50_00],
  ['shark.csv', 4, 3426_40, 1, 600_00],
  ['miaomiao.xlsx', 3, 69_50, 1, 66_66],
  ['suishouji.xls', 3, 292_90, 2, 12_812_34],
  ['tumo.csv', 3, 145_30, 1, 1000_00],
])(
  '%s has %i expenses of %i and %i incomes of %i',
  async (name, expense_count, expense, income_count, income) => {
    const { data } = await read(sample(name))
    expect(data).toMatchObject({ expense_count, expense, income_count, income })
    const bills = data.list.flatMap(({ flows }) => flows)
    expect(new Set(bills.map(({ id }) => id)).size).toBe(expense_count + income_count)
    const moments = bills.map(({ datetime }) => datetime)
    expect(moments).toEqual(moments.toSorted().toReversed())
  },
)

test('each bill has its moment, its words and a category of the book; nothing is saved yet', async () => {
  const { data } = await read(sample('wechat.xlsx'))
  expect(data.list.map(({ date }) => date.slice(8))).toEqual(['07', '06', '05', '04', '03', '02', '01'])
  expect(data.list[0]?.flows).toMatchObject([
    { datetime: '2026-12-07 19:42:10', amount: 46_00, flow_type: 'expense', remark: '牛肉面两份' },
    { remark: '热拿铁，大杯', amount_type: '咖啡', amount_type_icon: `${server.address}/icons/coffee.svg` },
  ])
  expect(data.list[1]?.flows[0]).toMatchObject({ amount_type: '红包', remark: '电影票钱' })
  const month = await ben.send<MonthSummaryModel>('GET', '/api/flows?year=2026&month=12')
  expect(month.data.list).toEqual([])
})

const unpacksToTooMuch = () => {
  const zip = CFB.utils.cfb_new()
  CFB.utils.cfb_add(zip, '/xl/workbook.xml', Buffer.alloc(80 * 1024 * 1024))
  return CFB.write(zip, { type: 'buffer', fileType: 'zip', compression: true }) as Buffer
}

test.each([
  ['a broken amount', csv('2026-12-01,支出,1.5', '2026-12-02,支出,1-5'), '第3行的金额无法识别，请修改后重试'],
  ['an impossible day', csv('2026-02-30,支出,1.5'), '第2行的日期无法识别，请修改后重试'],
  ['an amount without a day', csv(',支出,1.5'), '第2行的日期无法识别，请修改后重试'],
  ['nothing in it', '', '文件是空的'],
  ['no bill', csv('2026-12-01,转账,1.5', ',支出,'), '文件里没有找到账单，请检查文件'],
  [
    'a picture',
    readFileSync(new URL('../../../../docs/two-phones.png', import.meta.url)),
    '只支持Excel或CSV格式的账单文件',
  ],
  ['10 MB', Buffer.alloc(10 * 1024 * 1024, 'a'), '账单文件不能超过2MB'],
  ['much in little', unpacksToTooMuch(), '文件已损坏或内容过大，无法读取'],
  ['too many bills', csv(...Array(10_001).fill('2026-12-01,支出,1')), '一次最多导入10000笔账单，请拆分文件'],
])('a file with %s is refused, and told why', async (_, file, msg) => {
  expect(await read(file)).toMatchObject({ code: expect.any(Number), data: null, msg })
})

test('a cell may hold commas, line breaks and quotes', async () => {
  const { data } = await read(
    csv('2026/1/5 9:07,支出,"¥1,234.50",餐饮,"a,\n""b"""', '2026年1月4日,收入,-3,,"c" d'),
  )
  expect(data.list.flatMap(({ flows }) => flows)).toMatchObject([
    { datetime: '2026-01-05 09:07:00', amount: 1234_50, remark: 'a,\n"b"' },
    { datetime: '2026-01-04 00:00:00', amount: 3_00, remark: '"c" d' },
  ])
})

test.each([
  ['收款方备注:二维码收款', '阿婆水果摊'],
  ['美团订单-23033111100400001304', '阿婆水果摊'],
  ['转账备注:还你的饭钱', '还你的饭钱'],
  ['牛肉面两份', '牛肉面两份'],
  ['手工牛肉面两份加一碟小菜', '手工牛肉面两份加一碟'],
])('a payment for “%s” is called %s', async (goods, remark) => {
  const { data } = await read(`交易时间,交易对方,商品,收/支,金额\n2026-12-01,阿婆水果摊,${goods},支出,1`)
  expect(data.list[0]?.flows).toMatchObject([{ remark }])
})

test('what was checked is booked once, however often the call comes', async () => {
  const headers = { 'X-Request-ID': 'file-1' }
  const save = (...list: object[]) => anna.send('POST', '/api/flows/import/batch', { list }, headers)
  const amounts = async () => {
    const { data } = await ben.send<MonthSummaryModel>('GET', '/api/flows?year=2026&month=12')
    return (data.list ?? []).flatMap(({ list }) => (list ?? []).map(({ amount }) => amount)).toSorted()
  }
  await Promise.all([
    save(aBill({ amount: 100 }), aBill({ amount: 200 })),
    save(aBill({ amount: 100 }), aBill({ amount: 200 })),
  ])
  expect(await amounts()).toEqual([100, 200])
  await save(aBill({ amount: 150 }), aBill({ amount: 200 }), aBill({ amount: 300 }))
  expect(await amounts()).toEqual([150, 200, 300])
})

test('a long list is saved step by step: the last one that was sent counts, and a wrong bill saves none', async () => {
  const pair = await server.aPair()
  const save = async (count: number, last = {}) => {
    const list = Array.from({ length: count }, (_, index) =>
      aBill({ date: addDays('2026-01-01', index % 300) }),
    )
    const body = { list: [...list, aBill(last)] }
    const { code } = await pair.anna.send('POST', '/api/flows/import/batch', body, { 'X-Request-ID': 'long' })
    return [code, (await pair.ben.send('GET', '/api/flows/count')).data.count]
  }
  expect(await save(3200, { amount_type: '没有' })).toEqual([400, 0])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(1100)).toEqual([200, 1101])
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
})

test('whoever has no partner imports nothing', async () => {
  const carl = await server.aPerson()
  expect(await read(sample('shark.csv'), 'shark.csv', carl)).toMatchObject({
    code: 400,
    msg: '匹配搭子后才能导入账单哦~',
  })
  expect((await carl.send('POST', '/api/flows/import/batch', { list: [aBill()] })).code).toBe(400)
})
