import { readFileSync } from 'node:fs'
import { setTimeout as pause, setImmediate } from 'node:timers/promises'
import { CFB, utils, write } from '@e965/xlsx'
import { expect, test, vi } from 'vitest'
import { addDays } from '../../../../shared/dates'
import type { MonthSummaryModel } from '../../../../shared/records/bill'
import { aBill } from '../../../testing'
import { currencyOf } from '../../match/currencies'
import { billsOfSheets } from './billsOfSheets'
import type { Importer } from './filePayment'
import { sheetsOf } from './sheets'
import { anna, ben, csv, read, server } from './testing'

const sample = (name: string) => readFileSync(new URL(`../../../../samples/bills/${name}`, import.meta.url))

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
    { datetime: '2026-12-07 19:42:10', amount: 46_00, flow_type: 'expense', remark: '巷口小面馆 牛肉面两份' },
    {
      remark: '晨光咖啡 热拿铁，大杯',
      amount_type: '咖啡',
      amount_type_icon: `${server.address}/icons/coffee.svg`,
    },
  ])
  expect(data.list[1]?.flows[0]).toMatchObject({ amount_type: '红包', remark: '小本 电影票钱' })
  // What children need belongs to them, however it moves.
  const ofTwins = await read('日期,类型,金额,分类,子分类,备注\n2026-12-01,支出,399,育儿,出行,双人推车')
  expect(ofTwins.data.list[0]?.flows[0]?.amount_type).toBe('孩子')
  const month = await ben.send<MonthSummaryModel>('GET', '/api/flows?year=2026&month=12')
  expect(month.data.list).toEqual([])
})

const unpacksToTooMuch = () => {
  const zip = CFB.utils.cfb_new()
  CFB.utils.cfb_add(zip, '/xl/workbook.xml', Buffer.alloc(80 * 1024 * 1024))
  return CFB.write(zip, { type: 'buffer', fileType: 'zip', compression: true }) as Buffer
}

const packed = () => {
  const zip = CFB.utils.cfb_new()
  CFB.utils.cfb_add(zip, '/bills.csv', Buffer.from('x'))
  return CFB.write(zip, { type: 'buffer', fileType: 'zip' }) as Buffer
}

const locked = () => {
  const book = CFB.utils.cfb_new()
  CFB.utils.cfb_add(book, '/EncryptedPackage', Buffer.from('x'))
  return CFB.write(book, { type: 'buffer' }) as Buffer
}

/** Small, but a reader needs seconds for it. */
const slowSheet = () => {
  const rows = '<row><c><v>1</v></c></row>'.repeat(330_000)
  const book = utils.book_new(utils.aoa_to_sheet([['日期']]))
  const zip = CFB.read(write(book, { type: 'buffer', bookType: 'xlsx' }), { type: 'buffer' })
  const sheet = CFB.find(zip, '/xl/worksheets/sheet1.xml')
  if (sheet) sheet.content = Buffer.from(`<worksheet><sheetData>${rows}</sheetData></worksheet>`)
  return CFB.write(zip, { type: 'buffer', fileType: 'zip', compression: true }) as Buffer
}

test('a pictogram may be written as a number', async () => {
  const rows = [
    ['日期', '类型', '金额', '备注'],
    ['2026-01-05', '支出', 18, '米线🍜'],
  ]
  const zip = CFB.read(write(utils.book_new(utils.aoa_to_sheet(rows)), { type: 'buffer' }), {
    type: 'buffer',
  })
  const sheet = CFB.find(zip, '/xl/worksheets/sheet1.xml')
  if (sheet) sheet.content = Buffer.from(sheet.content.toString().replace('🍜', '&#127836;'))
  const file = CFB.write(zip, { type: 'buffer', fileType: 'zip' }) as Buffer
  expect((await read(file, 'bills.xlsx')).data.list[0]?.flows).toMatchObject([{ remark: '米线🍜' }])
})

test('a time of which a spreadsheet has few digits is that of the nearest second', async () => {
  const time = { t: 'n' as const, v: 46_361.70833333, z: 'yyyy-mm-dd hh:mm' }
  const sheet = utils.aoa_to_sheet([
    ['日期', '支出'],
    [time, 25],
  ])
  const { data } = await read(write(utils.book_new(sheet), { type: 'buffer' }))
  expect(data.list[0]?.flows).toMatchObject([{ datetime: '2026-12-05 17:00:00' }])
})

test('notes of a phone, or lines with commas, may be pasted into one column of a sheet', async () => {
  const expenses = [
    '11月\n3号 买菜46.5\n3号 狗粮 198',
    '日期,用途,金额\n2026-11-03,买菜,46.5\n2026-11-03,狗粮,198',
  ].map(async (text) => {
    const sheet = utils.aoa_to_sheet(text.split('\n').map((line) => [line]))
    return (await read(write(utils.book_new(sheet), { type: 'buffer' }))).data.list[0]?.flows
  })
  const bills = [{ remark: '买菜' }, { remark: '狗粮' }]
  expect(await Promise.all(expenses)).toMatchObject([bills, bills])
})

test('of a packed file counts what it holds, not how large it says that is', async () => {
  const book = utils.book_new(
    utils.aoa_to_sheet([
      ['日期', '支出'],
      ['2026-12-01', 25],
    ]),
  )
  const file: Buffer = write(book, { type: 'buffer', bookType: 'xlsx', compression: true })
  for (const [mark, place] of [['PK\x03\x04', 22] as const, ['PK\x01\x02', 24] as const])
    for (let at = file.indexOf(mark); at >= 0; at = file.indexOf(mark, at + 4))
      file.writeUInt32LE(10, at + place)
  expect((await read(file, 'bills.xlsx')).data).toMatchObject({ expense: 25_00 })
})

test('a usual file waits for no slow ones of others', async () => {
  const strangers = [ben, ...Object.values(await server.aPair())]
  const answered: string[] = []
  const slow = slowSheet()
  const all = strangers.map((one) => read(slow, 'slow.xlsx', one).then(() => answered.push('stranger')))
  await new Promise((begun) => setTimeout(begun, 100))
  await read(csv('2026-12-01,支出,1')).then(() => answered.push('anna'))
  await Promise.all(all)
  expect(answered).toEqual(['anna', 'stranger', 'stranger', 'stranger'])
  // Each of them is read until it has taken too long.
}, 300_000)

test('a sheet whose texts are long is read as quickly as others', async () => {
  const [goods, party] = ['商品', '商家'].map((name) => name.repeat(15_000))
  const refund = (row: number) => [
    '2026-12-01 10:00',
    '商户退款',
    party,
    goods,
    '收入',
    `¥${row + 1}`,
    '已全额退款',
  ]
  const head = ['交易时间', '交易类型', '交易对方', '商品', '收/支', '金额(元)', '当前状态']
  const book = utils.book_new(
    utils.aoa_to_sheet([head, ...Array.from({ length: 2000 }, (_, row) => refund(row))]),
  )
  const file = write(book, { type: 'buffer', bookType: 'xlsx', bookSST: true, compression: true })
  expect((await read(file, 'long.xlsx')).code).toBe(200)
})

test('a file full of words that tell of categories keeps no others waiting', async () => {
  const words = '团购洗剪头'.repeat(200)
  const head = ['交易时间', '交易类型', '交易对方', '商品', '收/支', '金额(元)', '当前状态']
  const row = ['2026-12-01 10:00:11', '商户消费', words, words, '支出', '¥1', '支付成功']
  const book = utils.book_new(utils.aoa_to_sheet([head, ...Array.from({ length: 9900 }, () => row)]))
  const file = write(book, { type: 'buffer', bookType: 'xlsx', bookSST: true, compression: true })
  const others = Object.values(await server.aPair()).slice(0, 2)
  const long = Promise.all(others.map((person) => read(file, 'long.xlsx', person)))
  await pause(1000)
  const begun = performance.now()
  expect((await read(csv('2026-12-01,支出,1'))).code).toBe(200)
  expect(performance.now() - begun).toBeLessThan(10_000)
  await long
})

test('what is no day takes no time, however long it is', () => {
  const importer: Importer = {
    userId: 1,
    partnerId: null,
    names: ['', ''],
    currency: currencyOf('CNY'),
    today: '2026-12-08',
    fileName: '',
  }
  const readHere = (day: string) => () =>
    billsOfSheets(sheetsOf(Buffer.from(csv(`${day},支出,1`)), 1_000_000) ?? [], importer)
  expect(readHere('ab')).toThrow('第2行的日期无法识别，请修改后重试')
  const begun = process.cpuUsage()
  for (const sign of [' ', '1'])
    expect(readHere(`a${sign.repeat(30_000)}b`)).toThrow('第2行的日期无法识别，请修改后重试')
  expect(process.cpuUsage(begun).user / 1000).toBeLessThan(2000)
})

const sheetsWith = (count: number, rows: string) =>
  `<?xml version="1.0"?>${`<Worksheet ss:name="表">${rows}</Worksheet>`.repeat(count)}`

const faultyList = '<Row><Cell>日期</Cell><Cell>金额</Cell></Row><Row><Cell>5.32</Cell><Cell>1</Cell></Row>'

test.each([
  ['a broken amount', csv('2026-12-01,支出,1.5', '2026-12-02,支出,1-5'), '第3行的金额无法识别，请修改后重试'],
  [
    'several faults',
    csv('5.32,支出,1', '2026-12-02,支出,x', '13.7,支出,1'),
    '第2、4行的日期、第3行的金额无法识别，请修改后重试',
  ],
  [
    'no head',
    '姓名,电话\n安娜,1',
    '没有找到账单：表格里要有“日期”和“金额”两列，最好还有“类型”（收入或支出）',
  ],
  ['an impossible day', csv('2026-02-30,支出,1.5'), '第2行的日期无法识别，请修改后重试'],
  ['two of them in a row', '日期,收入,支出\n5.32,1,2', '第2行的日期无法识别，请修改后重试'],
  ['nothing in it', '', '文件是空的'],
  ['no bill', csv('2026-12-01,转账,1.5', ',支出,'), '文件里没有可以导入的账单：1笔不是收支（转账）'],
  [
    'a picture',
    readFileSync(new URL('../../../../docs/two-phones.png', import.meta.url)),
    '只支持Excel或CSV格式的账单文件',
  ],
  ['statements packed in it', packed(), '请先解压文件，再选择里面的账单'],
  ['a password', locked(), '文件有密码，请取消密码后重试'],
  ['pages', '%PDF-1.7\n1 0 obj', '只支持Excel或CSV格式的账单文件'],
  ['10 MB', Buffer.alloc(10 * 1024 * 1024, 'a'), '账单文件不能超过2MB'],
  ['much in little', unpacksToTooMuch(), '文件内容过大，无法读取'],
  [
    'ever so many sheets',
    sheetsWith(1001, '<Row><Cell>x</Cell></Row>'),
    '一次最多读取1000个工作表，请拆分文件',
  ],
  [
    'faults in very many lists',
    sheetsWith(60, faultyList),
    `${Array(50).fill('“表”第2行的日期').join('、')}等无法识别，请修改后重试`,
  ],
  ['too many bills', csv(...Array(10_001).fill('2026-12-01,支出,1')), '一次最多导入10000笔账单，请拆分文件'],
])('a file with %s is refused, and told why', async (_, file, msg) => {
  expect(await read(file)).toMatchObject({ code: expect.any(Number), data: null, msg })
})

test('what stands between commas may end with numbers, as notes do', async () => {
  const rows = ['星巴克2,拿铁大杯16', '便利店3,饭团12'].map(
    (what, day) => `2026-12-0${day + 1},${what},支出,9.10,M1`,
  )
  const { data } = await read(['日期,交易对方,商品,收/支,金额,订单号', ...rows].join('\n'))
  expect(data).toMatchObject({ expense: 1820, expense_count: 2 })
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
  ['25年流水账.csv', '2025-03-15'],
  ['账单导出_20260110.csv', '2025-03-15'],
  ['17350202534123.csv', '2026-03-15'],
])('%s tells the year of its days', async (name, date) => {
  vi.useFakeTimers({ now: new Date('2026-12-08T12:00:00'), toFake: ['Date'] })
  const { data } = await read('日期,项目,金额\n3月15日,买菜,20', name)
  vi.useRealTimers()
  expect(data.list).toMatchObject([{ date }])
})

test('a list without a head is one of bills where most things in it cost something', async () => {
  const doubtsIn = async (file: string) => {
    const { data } = await read(file)
    return data.list.flatMap(({ flows }) => flows.map(({ remark, doubt }) => [remark, doubt]))
  }
  expect(await doubtsIn('1/5,买菜,45\n1/4,打车,18\n1/3,奶茶,16\n,合计,79')).toEqual([
    ['买菜', ''],
    ['打车', ''],
    ['奶茶', ''],
  ])
  expect(await doubtsIn('1/5,早,65.5\n1/4,空腹,65.2')).toEqual([
    ['早', '不一定是账单'],
    ['空腹', '不一定是账单'],
  ])
  expect(await read('1/5,买菜,45\n1/4,打车,18\n13/40,奶茶,16\n1/2,奶茶,16\n1/1,奶茶,16')).toMatchObject({
    msg: '第3行的日期无法识别，请修改后重试',
  })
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
  expect(await save(3200, { amount_user: 987 })).toEqual([400, 0])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(1100)).toEqual([200, 1101])
  // Whoever goes on with the list, as the answer got lost, isn't told that the book has its bills.
  const last = { flow_type: 'expense', amount: 1250, datetime: '2026-07-18 09:07' }
  const isThere = async (id: string) => {
    const headers = { 'X-Request-ID': id }
    const { data } = await pair.anna.send('POST', '/api/flows/import/check', { list: [last] }, headers)
    return data.list
  }
  expect([await isThere('long'), await isThere('lon')]).toMatchObject([
    [{ in_book: false }],
    [{ in_book: true }],
  ])
})

test('a match in the middle of a long list brings none of it before the new partner', async () => {
  const [alone, ben] = [await server.aPerson(), await server.aPerson()]
  await alone.send('POST', '/api/match/virtual')
  const { code } = (await alone.send('GET', '/api/match/code')).data
  const list = Array.from({ length: 9000 }, (_, index) => aBill({ date: addDays('2026-01-01', index % 300) }))
  const saving = alone.send('POST', '/api/flows/import/batch', { list })
  const saved = server.services.db.selectFrom('bill').select('id').where('author_id', '=', alone.id)
  while (!(await saved.limit(1).executeTakeFirst())) await setImmediate()
  expect((await ben.send('POST', '/api/match', { code })).code).toBe(200)
  expect((await saving).msg).toBe('匹配关系有变化，没有全部导入')
  expect((await ben.send('GET', '/api/flows/count')).data.count).toBe(0)
})

test('whoever has no partner imports nothing', async () => {
  const carl = await server.aPerson()
  expect(await read(sample('shark.csv'), 'shark.csv', carl)).toMatchObject({
    code: 400,
    msg: '匹配搭子后才能导入账单哦~',
  })
  expect((await carl.send('POST', '/api/flows/import/batch', { list: [aBill()] })).code).toBe(400)
})

test('sheets may be called by the numbers of their months', async () => {
  const book = utils.book_new()
  for (const month of ['11', '12'])
    utils.book_append_sheet(
      book,
      utils.aoa_to_sheet([
        ['日期', '项目', '金额'],
        ['5日', '面', month],
      ]),
      month,
    )
  const { data } = await read(write(book, { type: 'buffer' }), '家里2025年.xlsx')
  expect(data.list.map(({ date }) => date)).toEqual(['2025-12-05', '2025-11-05'])
})

test('what a sheet is called tells more of its payments than the name of the file', async () => {
  const book = utils.book_new()
  const add = (name: string, ...rows: string[][]) =>
    utils.book_append_sheet(book, utils.aoa_to_sheet(rows), name)
  add('礼金', ['日期', '姓名', '礼金'], ['2026-01-05', '赵海波', '500'])
  add('花销', ['日期', '项目', '金额'], ['2026-01-04', '酒席定金', '1000'])
  const { data } = await read(write(book, { type: 'buffer' }), '满月酒礼单.xlsx')
  expect(data).toMatchObject({ income: 500_00, expense: 1000_00 })
})

test('a sheet without a head that can be read is named', async () => {
  const book = utils.book_new()
  const sheet = (...rows: string[][]) => utils.aoa_to_sheet(rows)
  utils.book_append_sheet(book, sheet(['日期', '类型', '金额'], ['2026-01-05', '支出', '1']), '1月')
  utils.book_append_sheet(book, sheet(['几时', '类型', '金额'], ['2026-03-05', '支出', '1']), '3月')
  // Its bills stand in the others.
  utils.book_append_sheet(book, sheet(['月份', '收入', '支出'], ['1月', '', '1']), '汇总')
  utils.book_append_sheet(book, sheet([]), 'Sheet3')
  const { data } = await read(write(book, { type: 'buffer' }))
  expect(data).toMatchObject({ expense_count: 1, left_out: ['工作表“3月”', '工作表“汇总”'] })
})
