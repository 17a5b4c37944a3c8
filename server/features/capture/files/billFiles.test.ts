import { readFileSync } from 'node:fs'
import { setTimeout as pause, setImmediate } from 'node:timers/promises'
import { CFB, utils, write } from '@e965/xlsx'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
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
    { datetime: '2026-12-07 19:42:10', amount: 46_00, flow_type: 'expense', remark: '巷口小面馆' },
    { remark: '晨光咖啡', amount_type: '咖啡', amount_type_icon: `${server.address}/icons/coffee.svg` },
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
}, 60_000)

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
}, 30_000)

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
}, 60_000)

test('what is no day takes no time, however long it is', async () => {
  const begun = performance.now()
  for (const sign of [' ', '1']) {
    const { msg } = await read(csv(`a${sign.repeat(100_000)}b,支出,1`))
    expect(msg).toBe('第2行的日期无法识别，请修改后重试')
  }
  expect(performance.now() - begun).toBeLessThan(10_000)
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
  ['an amount without a day', csv(',支出,1.5'), '第2行的日期无法识别，请修改后重试'],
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
  ['扫码付款', '阿婆水果摊'],
  ['扫码点餐', '阿婆水果摊'],
  ['先乘车后付款', '阿婆水果摊'],
  ['亲属卡消费', '阿婆水果摊'],
  ['成人票x2', '阿婆水果摊'],
  ['门票2张', '阿婆水果摊'],
  ['微信收款商业版', '阿婆水果摊'],
  ['付款码支付', '阿婆水果摊'],
  ['生活缴费', '阿婆水果摊'],
  ['付费会员卡连续包月', '阿婆水果摊'],
  ['微信支付订单', '阿婆水果摊'],
  ['超市购物', '阿婆水果摊'],
  ['日用百货', '阿婆水果摊'],
  ['门诊收费', '阿婆水果摊'],
  ['收到一笔转账', '阿婆水果摊'],
  ['处方药费', '阿婆水果摊'],
  ['天天低价', '阿婆水果摊'],
  ['转账备注:加油', '阿婆水果摊'],
  ['转账备注:房租', '王阿婆 房租', '王阿婆'],
  ['转账到银行卡', '阿婆水果摊'],
  ['转账备注:还你的饭钱', '阿杰 还你的饭钱', '阿杰'],
  ['转账备注:生日快乐', '阿婆水果摊'],
  ['转账备注:考试顺利', '阿婆水果摊'],
  ['转账备注:新婚快乐 百年好合', '阿婆水果摊'],
  ['转账备注:女神节红包', '阿婆水果摊'],
  ['黑胶VIP连续包月', '网易云音乐', '网易云音乐'],
  ['扫码点单-弄堂里', '弄堂里', '口碑'],
  ['维修基金', '维修基金', '青木市房产交易中心'],
  ['转账备注:4节课', '阿婆水果摊'],
  ['收款方备注:二维码收款付款方留言:两个烧饼加蛋', '*强 两个烧饼加蛋', '*强'],
  ['牛肉面两份', '老马 牛肉面两份', '老马'],
  ['付款方备注:修鞋', '老马 修鞋', '老马'],
  ['付款方备注:沙滩玩具两套', '沙滩玩具两套', '椰子姐姐'],
  ['木质纽扣 儿童开衫扣 50粒', '木质纽扣', '京东平台商户'],
  ['漳州龙舌鱼 现捞 冰鲜发货 3斤装', '漳州龙舌鱼 现捞', '京东平台商户'],
  ['转账备注:随礼 孩子升学', '随礼 孩子升学', '陈护士长'],
  ['2026秋冬新款加绒加厚卫衣女宽松慵懒风连帽外套', '加绒加厚卫衣', '京东平台商户'],
  ['手工牛肉面两份加一碟小菜', '手工牛肉面', '青木商贸有限公司'],
  // What a marketplace has sold is called by itself.
  ['先用后付-收纳盒', '收纳盒', '京东平台商户'],
  ['加油卡充值-后付款', '中国石化 加油卡充值', '中国石化'],
  ['大会员-2026年12月账单', '大会员', '京东平台商户'],
  ['骑行卡-30天', '骑行卡', '美团单车'],
  ['美团打车-实时单', '美团打车', ''],
  ['为138****2211充值话费', '充值话费', '京东平台商户'],
  ['电费-户号33****1290', '电费', '京东平台商户'],
  ['云A***62停车缴费-文林街', '停车缴费-文林街', '京东平台商户'],
  ['饿了么外卖订单-老盛昌汤包', '老盛昌汤包', '京东平台商户'],
  ['【工作日】单人自助午餐', '单人自助午餐', '京东平台商户'],
  ['哈尔滨香坊区老街饺子馆', '老街饺子馆', '京东平台商户'],
  ['丹巴县甲居镇二村藏寨民居', '甲居镇二村藏寨民居', '京东平台商户'],
  ['广州市天河区石牌街道社区卫生服务中心', '社区卫生服务中心', '京东平台商户'],
  ['安徽省图书馆读者服务中心', '安徽省图书馆', '京东平台商户'],
  ['【吼堂老火锅】3-4人餐', '吼堂老火锅 3-4人餐', '京东平台商户'],
  ['【吼堂老火锅】双人团购券', '吼堂老火锅', '京东平台商户'],
  ['地铁乘车码-青木路', '地铁乘车码-青木路', '青木轨道交通集团'],
  ['公益捐款-高原孩子的冬衣', '捐款-高原孩子的冬衣', '京东平台商户'],
  ['青木科技有限公司1月工资', '青木科技1月工资', '京东平台商户'],
  ['寿光老味道炖菜馆 双人餐', '寿光老味道炖菜馆', '京东平台商户'],
  ['滇小牛黄牛肉火锅双人餐', '滇小牛黄牛肉火锅', '京东平台商户'],
  ['比瑞吉 中大型犬成犬粮 鸭肉梨配方10kg', '比瑞吉中大型犬成犬粮', '京东平台商户'],
  ['惠普打印机M126a硒鼓 易加粉', '惠普打印机硒鼓', '京东平台商户'],
  ['摩托车加热手把冬季通用款改装配件', '摩托车加热手把', '骑士装备专营店'],
  ['西门子洗碗机延保服务三年', '西门子洗碗机延保服务', '京东平台商户'],
  ['洗碗机橱柜改造安装服务', '洗碗机橱柜改造安装', '京东平台商户'],
  ['Python医学数据分析课程', 'Python医学数据分析课', '青木云课堂'],
  ['夏洛的网 E.B.怀特 小学生课外书', '夏洛的网', '京东平台商户'],
  ['不锈钢自攻螺丝M4*25 沉头 100颗', '不锈钢自攻螺丝', '京东平台商户'],
  ['亚朵酒店南京新街口店高级大床房', '亚朵酒店', '京东平台商户'],
  ['【巴奴毛肚火锅】经典双人餐', '巴奴毛肚火锅', '京东平台商户'],
  ['麦富迪 羊奶肉条 狗狗训练零食 400g', '麦富迪 羊奶肉条', '京东平台商户'],
  ['手工红烧牛肉拌面 12桶', '手工红烧牛肉拌面', '京东平台商户'],
  ['宿舍空调分期(第2/12期)', '宿舍空调分期', '京东平台商户'],
  ['小天才儿童电话手表表带', '儿童电话手表表带', '京东平台商户'],
  ['科沃斯扫地机器人滤网边刷套装', '扫地机器人滤网边刷', '京东平台商户'],
  ['鼓浪屿轮渡票', '鼓浪屿轮渡票', '厦门航空旅游'],
  ['平潭坛南湾沙滩赶海工具套餐', '赶海工具套餐', '京东平台商户'],
  ['苏州物业缴费-东沙湖小公寓', '苏州物业缴费', '京东平台商户'],
  ['手冲咖啡滤纸V60锥形100张', '手冲咖啡滤纸', '京东平台商户'],
  ['看戏(若梅请客我买饮料)', '看戏', '京东平台商户'],
  ['九寨沟景区门票+观光车', '九寨沟景区门票', '京东平台商户'],
  ['电动自行车第三者责任险', '第三者责任险', '京东平台商户'],
  ['2026仙林半程马拉松报名费', '仙林半程马拉松报名费', '京东平台商户'],
  ['得力红外线激光测距仪50米', '得力红外线激光测距仪', '京东平台商户'],
  ['花呗分期手续费', '花呗分期手续费', '青木消费金融有限公司'],
  ['城乡居民养老保险费', '城乡居民养老保险费', '国家税务总局青木市税务局'],
  ['宿舍电费充值-南舍', '宿舍电费充值-南舍', '青木大学'],
  ['2025-2026学年住宿费', '青木大学 住宿费', '青木大学'],
  ['校园缴费', '青木大学', '青木大学'],
  ['报名费', '保安员证考试', '保安员证考试'],
  ['免打孔浴室置物架', '免打孔浴室置物架', '小户型收纳控'],
  ['小个子碎花吊带连衣裙夏季2026新款', '小个子碎花吊带连衣裙', '兮梦女装'],
  ['医用弹力袜二级静脉曲张护士久站小腿袜薄款', '医用弹力袜'],
  ['斩骨刀砍骨刀商用加厚重型屠夫专用剁骨头刀锻打锋利', '斩骨刀', '得力旗舰店'],
  ['手扶拖拉机三角带B型1900橡胶皮带', '手扶拖拉机三角带'],
  ['二手中提琴琴盒 轻便碳纤维 走顺丰到付', '二手中提琴琴盒'],
  ['适马150-600镜头脚架环 拆机', '镜头脚架环'],
  ['去洛阳看牡丹的油费和过路费，三个人', '油费和过路费'],
  ['小鹿衣橱复古格子背带裙秋季学院风', '复古格子背带裙', '小鹿衣橱'],
  ['2026银河左岸音乐节-开封站 单日票', '银河左岸音乐节', '大麦网'],
])('a payment for “%s” is called %s', async (goods, remark, party = '阿婆水果摊') => {
  const { data } = await read(`交易时间,交易对方,商品,收/支,金额\n2026-12-01,${party},${goods},支出,1`)
  expect(data.list[0]?.flows).toMatchObject([{ remark }])
})

test.each([
  ['唱片', 'Blue Train', '娱乐'],
  ['书名', '火车进站', '书籍'],
  ['景点', '乌镇', '旅行'],
  ['景点', '乌镇定胜糕', '零食'],
])('below “%s” a bill for %s belongs to %s', async (head, goods, amount_type) => {
  const { data } = await read(`日期,${head},价钱\n2026-12-01,${goods},46`)
  expect(data.list[0]?.flows).toMatchObject([{ amount_type }])
})

test('a refund is called as its purchase is, and what was bought tells more than the rest of a title', async () => {
  const { data } = await read(`交易时间,交易类型,交易对方,商品,收/支,金额(元),当前状态
2026-12-01 12:00:00,铁路12306-退款,铁路12306,候补订单,收入,326,已全额退款
2026-12-01 11:00:00,商户消费,铁路12306,候补订单,支出,326,已全额退款
2026-12-01 10:00:00,商户消费,苏宁易购,美的电磁炉家用火锅2200W大功率,支出,199,支付成功`)
  expect(data.list[0]?.flows).toMatchObject([
    { remark: '铁路12306', amount_type: '退款' },
    { remark: '铁路12306', amount_type: '交通' },
    { remark: '美的电磁炉', amount_type: '数码' },
  ])
})

test.each([
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,深圳市小桔科技有限公司,青桔单车,支出,2', '滴滴 青桔单车'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,北京三快在线科技有限公司,美团收银909700210000010,支出,2',
    '美团',
  ],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,小象超市,小象超市-订单24120123456,支出,2', '小象超市'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,美团,美团打车-惊喜特价,支出,24', '美团打车'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,晨跑健身,周期卡-自动扣款,支出,259', '晨跑健身'],
  ['交易时间,交易对方,商品,收/支,金额,备注\n2026-12-01,拼多多平台商户,/,支出,60,已退款(￥12.00)', '拼多多'],
  [
    '交易时间,交易对方,商品,收/支,金额,备注\n2026-12-01,*强,二维码收款,收入,60,收款方备注:二手头盔',
    '*强 二手头盔',
  ],
  ['日期,项目,金额\n2026-12-01,抓娃娃的店 一个没抓到,28', '抓娃娃的店'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,周生生珠寶,"HKD 1,280.00",支出,1177.6', '周生生珠寶'],
  ['日期,类型,分类,子分类,金额,备注\n2026-12-01,支出,居家,水电煤,204,三个人的，已收她俩', '水电煤'],
  [
    '日期,类型,分类,子分类,金额,备注\n2026-12-01,支出,人情,孝敬,500,重阳节 两边奶奶各250',
    '重阳节 两边奶奶各250',
  ],
  ['日期,大类,小类,支出,备注\n2026-12-01,运动,场地,320,先垫的', '场地'],
  ['日期,类型,分类,子分类,金额,备注\n2026-12-01,支出,购物,鞋子,899,New Balance 2002R', 'New Balance 2002R'],
  ['交易日期,支出,对方户名\n2026-12-01,80,国网江苏省电力有限公司苏州供电分公司', '国网江苏省电力'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,杭州青禾餐饮管理有限公司,兰州拉面(西溪店),支出,21',
    '兰州拉面(西溪店)',
  ],
  ['交易日期,摘要,交易金额,对方户名\n20261201,快捷支付,-45,支付宝-上海拉扎斯信息科技有限公司', '饿了么'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,快团团,快团团订单-阳光玫瑰葡萄,支出,59', '阳光玫瑰葡萄'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,大众点评,泥炉烤肉双人餐,支出,178', '泥炉烤肉双人餐'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,同程旅行,乌镇西栅景区门票,支出,300', '乌镇西栅景区门票'],
  ['日期,花在哪,多少钱,说明\n2026-12-01,豆包疫苗,90,狂犬', '豆包疫苗'],
  ['日期,买了啥,花了,备注\n2026-12-01,火锅,80,阿杰请客', '火锅'],
  // The column names a bill that tells most different things.
  [
    '部门,消费日期,时段,菜品,实扣\n装配部,2026-12-01,中餐,酸菜鱼,18\n装配部,2026-11-02,晚餐,水饺,12\n装配部,2026-11-01,中餐,排骨饭,15',
    '酸菜鱼',
  ],
  [
    '日期,星期,类别,金额,标签\n2026-12-01,星期二,房租,3700,固定\n2026-11-02,星期一,交通,3,上班\n2026-11-01,星期日,餐饮,30,周末',
    '房租',
  ],
  [
    '日期,子分类,账户1,金额,商家,项目,备注\n2026-12-01,停车,微信,8,,出差,\n2026-11-02,电影,微信,39,,五一旅行,\n2026-11-01,早餐,微信,6,,装修,',
    '停车',
  ],
  [
    '日期,交易类型,类目,标签,项目,金额,留言\n2026-12-01,支出,购物,必要,装修,59,锅铲\n2026-11-03,支出,购物,,装修,9,碗碟\n2026-11-02,支出,购物,,装修,9,盘子',
    '锅铲',
  ],
  ['日期,金额,类别,备注\n2026-12-01,20,娱乐,买彩票20元', '买彩票'],
  ['加油日期,里程,单价,总价\n2026-12-01,18000,7.6,300', '加油'],
  ['她的日期|她花在|她的金额|他的日期|他花在|他的金额\n11-01|面膜|99|12-01|键帽|129', '键帽'],
  ['付款日期,大项,小项,定金,尾款\n2026-12-01,婚纱,主纱租赁,,2600\n2026-11-01,摄影,跟拍,1000,', '主纱租赁'],
  ['日期,早餐,午餐,其他,备注\n2026-12-01,,,39,垃圾袋\n2026-11-01,5,18,,', '垃圾袋'],
  [
    '日期,姓名,事由,送出,收到\n2026-12-01,大姨,春节红包,,600\n2026-11-01,小杰,春节红包,200,\n2026-11-01,高晓东,结婚,800,',
    '大姨 春节红包',
  ],
  [
    '日期,谁家,什么事,随出去,收到\n2026-12-01,麦尔丹,婚礼,800,\n2026-11-02,小梅,婚礼,600,\n2026-11-01,我家,乔迁,,2600',
    '麦尔丹 婚礼',
  ],
  [
    '日期,谁,什么事,送出,收到,备注\n2026-12-01,小棠,生日,188,,请吃饭另算\n2026-11-02,外婆,大寿,900,,\n2026-11-01,阿可,结婚,600,,',
    '小棠 生日 请吃饭另算',
  ],
  [
    '日期,谁,什么事,送/收,金额\n2026-12-01,刘洋,结婚,送,800\n2026-11-02,舅舅,压岁钱,收,200\n2026-11-01,彭磊,乔迁,送,666',
    '刘洋 结婚',
  ],
  [
    '转账时间,收款人,金额,附言\n2026-12-01,王秀英,1000,生活费\n2026-11-02,王建国,500,\n2026-11-01,周阿姨,2400,房租',
    '王秀英 生活费',
  ],
  [
    '乘车日期,车次,区间,席别,票价\n2026-12-01,D7,苏州—芜湖,二等座,108\n2026-11-02,D8,芜湖—苏州,无座,108\n2026-11-01,G7,苏州—杭州,一等座,179',
    '苏州—芜湖',
  ],
  ['乘车日期,进站站点,出站站点,实付金额\n2026-12-01,新庄,三香广场,2.4', '新庄-三香广场'],
  ['交易日期,收入,支出,交易类型,交易备注\n20261201,268,,快捷退款,美团支付退款', '美团支付退款'],
  ['交易日期,摘要,交易金额\n20261201,转账至林静,-20', '林静'],
  ['日期,早饭,金额,午饭,金额\n2026-12-01,,,米线,16\n2026-11-01,包子,5,盖饭,18', '米线'],
  ['日期,花费项目,费用\n2026-12-01,肉夹馍,15', '肉夹馍'],
  ['日期,类别,金额,备注\n2026-12-01,密室逃脱,138,部门小伙伴', '部门小伙伴 密室逃脱'],
  ['日期,类别,金额,备注\n2026-12-01,箱子,499,28寸', '28寸 箱子'],
  ['上车时间,起点,终点,金额\n2026-12-01,翠苑四区,萧山国际机场,118', '萧山国际机场'],
  ['日期,项目,支出,备注\n2026-12-01,吃饭,18,鸭腿饭', '鸭腿饭'],
  ['日期,项目,日元,人民币\n2026-12-01,拉面,2400,115.2', '拉面'],
  ['什么时候,在哪,买的东西,价钱\n12月1号晚上,影院,电影票,96', '影院 电影票'],
  ['日期,花了什么,多少钱\n2026-12-01,火锅,80', '火锅'],
  // What each was for may tell less than what stands beside it.
  ['日期,金额,项目,说明\n2026-12-01,249,衣,小禾大衣', '小禾大衣'],
  ['日期,用途,金额,店名\n2026-12-01,晚饭,88,西贝', '西贝'],
  ['日期,店名,金额,备注\n2026-12-01,西贝,88,周六晚饭', '西贝'],
  ['日期,店,买啥,价格\n2026-12-01,海底捞,,286', '海底捞'],
  ['日期,项目,地点,支出\n2026-12-01,吃饭,沧州,38', '沧州 吃饭'],
  ['日期,类型,大类,小类,金额,说明\n2026-12-01,收入,店里,早餐收入,2310,这周的', '早餐收入'],
  ['日期,项目,我付,他付,备注\n2026-12-01,网购,99,,被套\n2026-11-01,房租,,1800,', '网购 被套'],
  ['交易日期,收入,支出,交易类型,交易备注\n20261201,9800,,代发工资,星野科技有限公司', '代发工资'],
  ['交易日期,摘要,交易金额,附言\n20261201,消费,-42,拉扎斯网络科技（上海）有限公司', '饿了么'],
  ['交易日期,摘要,交易金额,附言\n20261201,消费,-47,拉扎斯网络科技（上海）有限公司－饿了么', '饿了么'],
  ['交易日期,摘要,交易金额,附言\n20261201,消费,-380,福建医科大学附属协和医院', '协和医院'],
  ['日期,姓名,金额,备注\n2026-12-01,王建国,800,', '王建国'],
  ['日期,分类,金额,备注\n2026-12-01,住房-房租,-2900,2月', '房租'],
  ['日期,商品说明,收/支,金额,备注\n2026-12-01,洗衣机,支出,2299,双11', '洗衣机'],
  ['日期,商品说明,收/支,金额,备注\n2026-12-01,商品,支出,99,生日蛋糕', '生日蛋糕'],
  ['日期,商品说明,收/支,金额\n2026-12-01,米家小米直流变频落地扇,支出,299', '米家变频落地扇'],
  ['日期,分类,金额\n2026-12-01,加油,300', '加油'],
  ['交易日期,记账类型,账单类别,交易金额,账单描述\n2026-12-01,日常消费,食品,-56,烤肉拌饭', '烤肉拌饭'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,交通,打车,24,下大雨', '下大雨 打车'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,居家,电费,88,空调开太猛', '空调开太猛 电费'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,吃喝,零食饮料,12,给学员带的水', '给学员带的水'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,娱乐,剧本杀,76,拼车成功退了点', '剧本杀'],
  ['日期,收支,分类,金额,备注\n2026-12-01,支出,工资,1500,阿桂半月', '阿桂半月 工资'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,交通,打车,24,赶火车', '赶火车 打车'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,居家,水费,60,楼上漏的也算我头上', '水费'],
  ['日期,类型,一级类目,二级类目,金额,备注\n2026-12-01,支出,餐饮,午餐,26,牛肉粉加蛋', '牛肉粉加蛋'],
  ['日期,收支,分类,金额,备注\n2026-12-01,收入,生活费,1500,爸爸打的', '爸爸打的 生活费'],
  ['日期,事项,金额,备注\n2026-12-01,买菜,85,叔叔来吃饭', '买菜 叔叔来吃饭'],
  [
    '交易日期,交易类型,支出,余额,对方户名,摘要,备注\n2026-12-01,转账,300,9700,王秀兰,手机转账,妈的药',
    '王秀兰 妈的药',
  ],
  ['日期,收支,分类,金额,备注\n2026-12-01,收入,房费,1128,3间', '3间 房费'],
  ['交易类型,日期,分类,子分类,金额,商家,备注\n收入,2026-12-01,收入,平台结算,4412.5,携程,9月下半月', '携程'],
  ['日期,项目,总额,人数,人均\n2026-12-01,门票,240,2,120', '门票'],
  ['交易日期,交易说明,交易币种/金额,清算币种/金额\n2026-12-01,肯德基,USD 5,CNY 35', '肯德基'],
  ['交易日期,交易说明,交易币种,交易金额,清算币种,清算金额\n2026-12-01,MUJI,JPY,800,CNY,35', 'MUJI'],
  ['账单时间,账目分类,金额,账单备注\n2026-12-01,购物-日用品,66.9,洗发水', '洗发水'],
  ['交易日期,交易金额,交易摘要,对手信息\n2026-12-01,-88.6,代扣,国网电费', '国网电费'],
  ['下单时间,店铺名称,宝贝标题,实付款\n2026-12-01,绿源花卉,绿萝,50', '绿萝'],
  ['交易日期,摘要,支出金额,对方户名\n2026-12-01,微信支付,88,财付通-大众点评', '大众点评'],
  ['交易日,交易摘要,金额\n2026-12-01,银联云闪付 全聚德烤鸭,88', '全聚德烤鸭'],
  ['交易日期,交易金额,对手信息,交易摘要\n2026-12-01,-45,绿茶餐厅21555555,快捷支付', '绿茶餐厅'],
  ['交易日期,摘要,支出,对方户名\n2026-12-01,电子汇出,1800,陈房东', '陈房东'],
  ['交易日期,交易金额,交易对手信息,交易说明\n2026-12-01,-236,财付通-秦妈火锅,消费', '秦妈火锅'],
  ['交易日,交易描述,支出\n2026-12-01,银联在线支付 滴滴出行,34', '滴滴出行'],
  ['交易日,交易描述,支出\n2026-12-01,苏宁易购 飞利浦电吹风,199', '飞利浦电吹风'],
  ['交易日,交易描述,支出\n2026-12-01,饿了么 大秦小宴油泼面,34', '大秦小宴油泼面'],
  ['交易日,交易描述,支出\n2026-12-01,YOGA JOURNAL NEW YORK,86', 'YOGA JOURNAL'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,飞猪,重庆北-成都东 G8601 二等座,支出,154', '重庆北-成都东'],
  ['日期,收支类型,类别,金额,备注\n2026-12-01,支出,聚餐,188,', '聚餐'],
  ['交易日期,摘要,交易金额,对方户名\n2026-12-01,贷款还本付息,-8200,刘芳', '贷款还本付息'],
  ['交易日期,摘要,收入,对方户名\n2026-12-01,他行汇入,600,周敏', '周敏'],
  ['交易日期,摘要,交易金额,对方户名\n2026-12-01,转账支出,-1500,刘芳', '刘芳'],
  ['交易日期,摘要,交易金额,对方户名\n2026-12-01,转账取款,-1500,刘芳', '刘芳'],
  ['交易日期,摘要,交易金额,对方户名\n2026-12-01,互联汇出,-1500,刘芳', '刘芳'],
  ['Name,Amount,Category,Date\nCoconut,CN¥12.00,Food,"December 1, 2026"', 'Coconut'],
  ['支出大类,支出小类,账户,项目,消费日期,消费金额,备注\n餐饮,午餐,现金,日常,2026-12-01,28,', '午餐'],
  ['交易日期,交易金额,对方户名,交易用途\n2026-12-01,-45,杭州大厦,POS消费', '杭州大厦'],
  ['交易日期,借贷,交易金额,对方户名,交易地点\n2026-12-01,借,45,迪卡侬,上海', '迪卡侬'],
  ['交易日,交易描述,支出\n2026-12-01,（消费）支付宝-杨记面馆CHN,45', '杨记面馆'],
  ['交易日,交易描述,支出\n2026-12-01,（利息）循环利息,6.42', '循环利息'],
  ['交易日期,交易金额,对方账号名称,摘要\n2026-12-01,-45,韩梅,跨行转账', '韩梅'],
  ['交易日,交易描述,金额\n2026-12-01,支付宝，淘宝平台商户-东北大米,45/人民币(支出)', '东北大米'],
  ['交易日期,交易金额,摘要,对方户名,附言\n2026-12-01,-888,转账,蒋浩然,百年好合', '蒋浩然 百年好合'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,支付宝商家服务,收钱码收款-12月1日汇总,收入,204',
    '收钱码收款',
  ],
  ['交易日期,摘要,支出,对方户名\n2026-12-01,转账 八月房租,1350,童蔓', '童蔓 八月房租'],
  ['交易日期,交易金额,摘要,对方户名,附言\n2026-12-01,-300,转账,古丽·肉孜,买药', '古丽·肉孜 买药'],
  ['交易日期,交易金额,摘要,对方户名,附言\n2026-12-01,520,转账,何子轩,老婆我爱你', '何子轩 老婆我爱你'],
  ['交易日期,交易金额,摘要,对方户名,附言\n2026-12-01,500,转账,王秀英,给宝宝买糖吃', '王秀英 给宝宝买糖吃'],
  ['交易日期,交易金额,交易用途,对方户名\n2026-12-01,-45,网上消费,杭州网易严选贸易有限公司', '网易严选'],
  ['交易日,交易描述,支出\n2026-12-01,支付宝-携程旅行网-火车票 昆明,45', '火车票 昆明'],
  ['交易时间,交易金额,交易方,交易类型,备注\n2026-12-01,-45,市人民医院,消费,门诊收费', '市人民医院'],
  ['日期,收支类型,类别,金额,备注\n2026-12-01,收入,工资,6500,11月', ''],
  ['日期,收支类型,类别,金额,备注\n2026-12-01,收入,租金,2300,小公寓11月', '小公寓11月 租金'],
  ['日期,收支类型,类别,金额,备注\n2026-12-01,收入,报销,316,高铁票', '高铁票 报销'],
  ['日期,收支类型,类别,金额,备注\n2026-12-01,收入,生活费,1300,', '生活费'],
  ['类别,内容,金额,日期,备注\n装修,浴霸,660,2026-12-01,京东', '浴霸'],
  ['时间,支出,事由,说明\n2026-12-01,80,油费,', '油费'],
  ['交易日期,收入,支出,交易类型,交易备注\n2026-12-01,3.21,,账户结息,', '账户结息'],
  ['交易日期,收入,支出,交易类型,交易备注\n2026-12-01,9000,,代发,深圳青木云帆科技有限公司 4月工资', '4月工资'],
  [
    '交易日期,收入,交易摘要,对方户名\n2026-12-01,88,退款 京东商城,网银在线（北京）科技有限公司',
    '退款 京东商城',
  ],
  ['日期,项目,金额\n2026-12-01,蓝月亮洗衣液薰衣草3kg,45', '蓝月亮洗衣液'],
  ['日期,项目,金额\n2026-12-01,店铺房租（5-6月）,3000', '店铺房租（5-6月）'],
  ['日期,类别,说明,费用\n2026-12-01,补胎,路边,30', '补胎'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,山东省非税收入,驾驶证换证工本费,支出,10',
    '驾驶证换证工本费',
  ],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,1688先采后付,热熔管件,支出,862', '热熔管件'],
  ['交易日期,交易金额,对方户名,附言\n2026-12-01,-2600,顺达五金商行,进货款', '顺达五金商行'],
  ['交易时间,交易类型,餐别,窗口,金额\n2026-12-01,消费,午餐,川味小炒,16', '川味小炒'],
  ['交易时间,交易类型,餐别,金额\n2026-12-01,消费,午餐,16', '午餐'],
  [
    '交易时间,交易地点,交易类型,交易金额\n2026-12-02,系统,餐补发放,300\n2026-12-01,一食堂,消费,-12',
    '餐补发放',
  ],
  ['日期,收支类型,金额,类别,二级类别,账单备注\n2026-12-01,支出,2800,居住,房租,', '房租'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,重庆秒银科技有限公司,多多买菜订单,支出,22', '多多买菜'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,杭州木棉电子商务有限公司,加绒卫衣,支出,79', '加绒卫衣'],
  ['交易日期,交易金额,交易类型,对方信息\n2026-12-02,1.92,利息,\n2026-12-01,-66,消费,花店', '利息'],
  ['交易日期,摘要,交易金额,借贷标志,备注\n2026-12-01,快捷支付退款,18,收入,拼多多退款', '拼多多退款'],
  ['交易类型,日期,分类,子分类,金额,备注\n支出,2026-12-01,居家物业,物业费,380,四季度', '物业费'],
  ['交易类型,日期,分类,子分类,金额,备注\n收入,2026-12-01,其他收入,礼金收入,200,圣诞红包', '圣诞红包'],
  ['交易日,交易描述,支出\n2026-12-01,中国石化上海石油分公司,320', '中国石化'],
  ['Date,Description,Amount\n2026-12-01,WECHAT PAY - DIDI,-31.20', 'DIDI'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,苹果电子产品商贸（北京）有限公司,iCloud 50GB,支出,6',
    'iCloud 50GB',
  ],
  // Who in a family has paid, or for whom, isn't what it was for.
  [
    '交易类型,日期,分类,子分类,账户1,金额,成员,商家,备注\n支出,2026-12-01,行车交通,打车租车,现金,32,本人,滴滴,\n支出,2026-11-02,衣服饰品,衣服裤子,现金,99,老婆,,连衣裙\n支出,2026-11-01,居家物业,水电煤气,现金,99,家庭公用,,',
    '滴滴',
  ],
  ['交易时间,交易分类,交易对方,商品说明,收/支,金额\n2026-12-01,转账红包,许阳,发普通红包,支出,100', '许阳'],
  ['交易时间,交易分类,交易对方,商品说明,收/支,金额\n2026-12-01,转账红包,许阳,队费,收入,60', '许阳 队费'],
  [
    '交易时间,交易分类,交易对方,商品说明,收/支,金额,备注\n2026-12-01,转账红包,许阳,转账,支出,100,买药',
    '许阳 买药',
  ],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,发给“相亲相爱一家人”,/,支出,66', '相亲相爱一家人'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,湖北省农村信用社,社保缴费,支出,400', '社保缴费'],
  ['交易日期,收入,支出,交易类型,交易备注\n20261201,,3,短信服务费,', '短信服务费'],
  ['交易日期,摘要,交易场所,交易金额\n20261201,短信服务费,青木高新园支行,-2', '短信服务费'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,美团,美团订单-24103111100400001304,支出,36', '美团'],
  ['交易时间,交易对方,商品,收/支,金额\n2026-12-01,京东商城,京东-订单编号302214889012,支出,36', '京东商城'],
  ['交易日期,收入,支出,交易类型,交易备注\n20261201,,35,快捷支付,美团支付-美团App川渝小馆', '川渝小馆'],
  ['交易日期,摘要,交易金额,附言\n20261201,消费,-380,浙江大学医学院附属第一医院', '浙江大学第一医院'],
  ['日期,项目,金额\n2026-12-01,清风原木纯品抽纸3层*20包等2件商品,45', '清风原木纯品抽纸'],
  ['交易日期,摘要,交易金额,对方信息,备注\n20261201,快捷支付,-15,拼多多,', '拼多多'],
  ['日期,店名,吃了啥,总价\n2026-12-01,老城南饭店,回锅肉、豆花,120', '老城南饭店'],
  ['Date,Description,Amount\n2026-12-01,Groceries at Carrefour,-31.20', 'Carrefour'],
  [
    'Datetime,Type,Group,Details,Spent\n"Dec 1, 2026 at 7:22 PM",Spending,Gifts,birthday gift for mom,-CNY 200',
    'birthday gift',
  ],
  // A shop lists its own name beside all that it has sold.
  [
    '交易时间,门店名称,交易类型,实收金额,订单备注\n2026-12-01,花房,收款,52,平安果礼盒\n2026-11-02,花房,收款,99,\n2026-11-01,花房,收款,35,',
    '平安果礼盒',
  ],
  [
    '日期,姓名,金额,备注\n2026-12-01,李芳一家,600,老同事\n2026-11-02,王建国,500,\n2026-11-01,段二叔,500,',
    '李芳一家 老同事',
  ],
  ['入口收费站,入口时间,出口收费站,实扣金额\n昆明西站,2026-12-01,玉溪南站,38.95', '昆明西站-玉溪南站'],
  ['充值时间,充值号码,充值渠道,充值金额\n2026-12-01,139****1127,手机营业厅,50', '话费充值'],
  ['户号,电费年月,用电量,电费(元),缴费时间\n0301448826,202611,312,196.5,2026-12-01', '电费'],
  [
    '转账时间,收款人,收款账号,转账金额,附言\n2026-12-01,黄秀珍,6228****4471,1500,母亲生活费',
    '黄秀珍 母亲生活费',
  ],
  ['日期,类型,类别,金额,备注\n2026-12-01,支出,车贷,2386,17/36期', '车贷'],
  ['日期,类型,类别,金额,备注\n2026-12-01,支出,年费,300,信用卡', '信用卡 年费'],
  ['日期,类型,大类,小类,金额,备注\n2026-12-01,支出,亲人,零花钱,200,期末加油', '期末加油 零花钱'],
  ['日期,类型,类别,金额,备注\n2026-12-01,支出,停车,8,宽窄巷子', '宽窄巷子 停车'],
  [
    '交易时间,交易类型,交易对方,商品,收/支,金额\n2026-12-01,转账,云岭旅行社计调小周,转账备注:川西环线5天带团费,收入,2500',
    '川西环线5天带团费',
  ],
  ['交易日,交易摘要,金额\n2026-12-01,手机银行消费分期-手续费 第3/12期,26.4', '消费分期-手续费'],
  ['交易日,交易摘要,金额\n2026-12-01,退款－美团－滑县道口烧鸡,-58', '滑县道口烧鸡'],
  ['交易日,交易摘要,金额\n2026-12-01,（特约）财付通-和府捞面,32', '和府捞面'],
  ['交易日,交易摘要,金额\n2026-12-01,美团支付-退货,-39', '美团支付-退货'],
  ['交易日期,摘要,交易金额,对方户名\n20261201,消费,-45,易宝支付-携程旅行-财付通', '携程旅行'],
  ['交易日期,交易地点,交易金额,对方户名\n2026-12-01,青岛市,-64,家家悦超市', '家家悦超市'],
  ['交易时间,商户名称,交易类型,交易金额\n2026-12-01,宁波银行,分期手续费,-4.5', '分期手续费'],
  ['交易日,交易摘要,金额\n2026-12-01,分期付款本金第02/06期－孕妇床垫,250', '孕妇床垫'],
  ['交易日,交易摘要,金额\n2026-12-01,消费分期付款 第2/6期 婴儿推车,233', '婴儿推车'],
  ['交易日,交易摘要,金额\n2026-12-01,分期付款 第2期/共6期 婴儿推车,233', '婴儿推车'],
  ['交易日,交易摘要,金额\n2026-12-01,消费分期 南京德基广场,233', '南京德基广场'],
  ...['商户名称/收款方', '交易对方/商户名称', '商户全称', '收款方名称'].map((head) => [
    `交易时间,交易类型,${head},交易说明,交易金额\n2026-12-01,消费,苏果便利,满10减5优惠,-7.3`,
    '苏果便利',
  ]),
  [
    '交易时间,交易类型,商户名称/收款方,交易说明,交易金额\n2026-12-01,转账,陆明远,中国银行 [4410],-500',
    '陆明远',
  ],
  ['日期,里程,充电度数,总价\n2026-12-01,12033,32.1,36.3', '充电'],
  ['日期,孩子,课程,学费,课时\n2026-12-01,小雨,书法,1280,16', '书法'],
  ['日期,资金流向,类目,对象,金额,备忘\n2026-12-01,流出,鞋,我,99,冲锋衣', '冲锋衣'],
  ['交易日期,业务种类,借方,余额,对手方\n2026-12-01,短信费,2,900,', '短信费'],
  ['交易日期,业务种类,借方,余额,对手方\n2026-12-01,消费,45,900,永旺', '永旺'],
  ['收入日期,收入大类,收入金额,账户,付款方\n2026-12-01,红包,52,微信,姐夫', '姐夫'],
  [
    '交易时间,交易对方,商品,收/支,金额\n2026-12-01,抖音生活服务-阿五黄河大鲤鱼,4人餐代金券,支出,268',
    '阿五黄河大鲤鱼',
  ],
  ['日期,商品名称,金额\n2026-12-01,盒马鲜生订单-西安曲江店,163.2', '盒马鲜生'],
  ['日期,商品名称,金额\n2026-12-01,物业费(2026年4月-6月),540', '物业费'],
  [
    '记账日期,货币,交易金额,联机余额,交易摘要,对手信息,客户摘要\nDate,Currency,Transaction Amount,Balance,Transaction Type,Counter Party,Customer Summary\n2026-12-01,CNY,-3000,19358.5,转账汇款,周博文,装修宝宝房',
    '周博文 装修宝宝房',
  ],
  [
    '交易日期,交易类型,借方发生额,对方户名,摘要附言\n2026-12-01,网银转账,600,王建军,摩托车改装定金',
    '摩托车改装定金',
  ],
  ['交易日期,交易说明,金额\n2026-12-01,美团*渔歌海鲜大排档,316', '渔歌海鲜大排档'],
  ['日期,事情,花了\n2026-12-01,带孩子回家路上加油和过路费,210', '回家路上加油和过路费'],
  ['日期,商品名称,金额\n2026-12-01,永辉生活订单-福州宝龙广场店,54', '永辉生活'],
  ['日期,商品名称,金额\n2026-12-01,莫愁湖畔孕妇摄影工作室,399', '孕妇摄影工作室'],
  ['日期,商品名称,金额\n2026-12-01,西塔老太太泥炉烤肉-双人精选套餐,158', '西塔老太太泥炉烤肉'],
  ['日期,分类,备注,金额\n2026-12-01,早餐,赶时间随便买了个三明治,12', '三明治'],
  ['日期,类型,分类,子分类,金额,备注\n2026-12-01,支出,医疗,保健,99,给爸买的深海鱼油', '给爸买的深海鱼油'],
  ['2026年暖气费缴费记录\n缴费日期,应缴,实缴\n2026-12-01,2192.4,2186.4', '暖气费'],
  ['交易日期,摘要,交易金额,对方户名\n20261201,手机银行汇款 母亲生活费,-1500,黄秀珍', '黄秀珍 母亲生活费'],
  [
    '交易日期,摘要,交易场所,交易金额,对方户名\n2026-12-01,消费,美团支付-美团平台商户,-26.8,北京钱袋宝支付技术有限公司',
    '美团',
  ],
  [
    '日期,收入大类,收入金额,付款方,备注\n2026-12-01,工资薪水,1240,飞轮车行,五月下旬到六月上旬',
    '飞轮车行 工资薪水',
  ],
  ['日期,什么,金额,备注\n2026-12-01,美能达X700出,880,顺丰到付\n2026-11-01,理光GR2,-1280,', '美能达X700出'],
  ['日期,商品名称,金额\n2026-12-01,佳能AE-1 胶片机 机身 成色如图,780', '佳能AE-1 胶片机'],
  ['日期,项目,花费,说明\n2026-12-01,耳朵发炎看病,320,下周复查', '耳朵发炎看病'],
  ['日期,一级类目,二级类目,说明,金额\n2026-12-01,吃喝,年货,宣威火腿,258', '宣威火腿 年货'],
  ['交易时间,交易类型,交易对方,商品,收/支,金额\n2026-12-01,群收款,段青,午饭,收入,52', '段青 午饭'],
  ['日期,分类,备注,金额\n2026-12-01,购物,给隔壁实验室组装了三台电脑,304', '三台电脑'],
  ['日期,分类,备注,金额\n2026-12-01,旅行,中山陵边上停车加观光车,96', '停车加观光车'],
  ['日期,类型,类别,金额,备注\n2026-12-01,支出,汽车加油,250,', '汽车加油'],
  [
    '交易时间,商户名称,交易说明,金额,收/支,交易分类\n2026-12-01,京东平台商户,京东超市订单-26030811100300001306,62.7,支出,食品酒饮',
    '京东超市',
  ],
  ['日期,分类,备注,金额\n2026-12-01,社交,生日礼物-小冉,88', '生日礼物-小冉'],
  ['日期,分类,子分类,备注,金额\n2026-12-01,行车交通,私家车费用,换机油三滤,600', '换机油三滤'],
  ['日期,分类,子分类,备注,金额\n2026-12-01,学习进修,学习工具,跳绳 学校要的,18', '跳绳 学校要的'],
  ['日期,分类,备注,金额\n2026-12-01,游戏,给恋与充了 不要告诉任何人,648', '游戏'],
  ['交易日期,摘要,交易金额,附言,对方户名\n20261201,汇入,360,妈的生日一人一半,马晓梅', '妈的生日一人一半'],
  ['日期,商品名称,金额\n2026-12-01,猫眼电影票-武汉CBD店2张,79.8', '猫眼电影票'],
  ['日期,商品名称,金额\n2026-12-01,打车-先享后付,17.4', '打车'],
  ['日期,收支大类,收支小类,收入金额,支出金额,备注\n2026-12-01,打印费,,,12,', '打印费'],
  ['交易日,交易摘要,金额\n2026-12-01,得物消费分期(3期)手续费,4.98', '得物消费分期手续费'],
  ['交易日期,摘要,交易金额,余额,交易地点/附言\n20261201,奖助学金,3000,5000,国家助学金', '国家助学金'],
  ['交易日期,摘要,交易金额,附言,对方户名\n20261201,跨行转入,200,还你上次的车票钱,王子昂', '王子昂 车票钱'],
])('%s is called %s', async (file, remark) => {
  const { data } = await read(file)
  expect(data.list[0]?.flows).toMatchObject([{ remark }])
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

test('what comes to a credit card from nobody who was paid by it may be a payment of its owner', async () => {
  const { data } = await read(
    `信用卡账单\n交易日,交易描述,存入,支出\n2026-01-05,陈静,361,\n2026-01-04,年费减免,300,\n2026-01-04,退货 周大福,99,\n2026-01-04,淘宝平台,39,\n2026-01-03,淘宝平台,,39`,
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
    'a ticket that was changed, and two of one order',
    '订单号,乘车日期,区间,票价,状态\n7,2026-01-05,苏州—芜湖,99,已改签\n8,2026-01-04,苏州—杭州,99,已出站\n8,2026-01-04,苏州—杭州,99,已出站',
    ['已改签', '', ''],
  ],
  [
    'what friends have lent to each other',
    '日期,类型,分类,金额,备注\n2026-01-05,支出,其他,500,借给老郑\n2026-01-04,收入,其他,800,跟发小借的\n2026-01-03,支出,餐饮,20,面',
    ['可能是借还款', '可能是借还款', ''],
  ],
  ['what a list of debts holds', '欠款\n日期,谁,金额,状态\n2026-01-05,老郑,500,未还', ['可能是借还款']],
  [
    'what goes to somebody who may be the owner, of whose name half is told,',
    '用户：*静\n交易日期,交易类型,交易金额,余额,对方户名\n2026-01-05,转账,-200,800,陈静\n2026-01-04,转账,-50,1000,陈明\n2026-01-03,消费,-20,1050,陈静',
    ['可能是本人转账', '', ''],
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
    'what may still fail',
    '日期,金额,商品,交易状态\n2026-01-05,99,台灯,处理中\n2026-01-04,20,牙刷,已发货\n2026-01-03,30,毛巾,交易成功',
    ['处理中', '', ''],
  ],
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
  expect(await save(3200, { amount_type: '没有' })).toEqual([400, 0])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(3200)).toEqual([200, 3201])
  expect(await save(1100)).toEqual([200, 1101])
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
    flows.map(({ datetime, in_book, doubt }) => [String(datetime).slice(8, 16), in_book, doubt]),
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
  const doubts = data.list.flatMap(({ flows }) => flows).map(({ amount, doubt }) => [amount, doubt])
  expect(Object.fromEntries(doubts)).toEqual({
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
      { in_book: false, doubt: '当天有同额账单' },
      { in_book: false, doubt: '' },
    ],
  })
})

test('money between the two is in doubt', async () => {
  const renamed = server.services.db.updateTable('user').set({ nickname: '小本' })
  await renamed.where('id', '=', ben.id).execute()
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
    '交易时间,交易对方,商品,收/支,金额\n2026-10-01,老婆大人,转账备注:这周菜钱,支出,800\n2026-10-01,亲爱的老婆❤️,/,支出,52\n2026-10-01,老婆饼专卖,/,支出,20',
  )
  expect(contacts.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual([
    ...Array(2).fill('你们之间的转账'),
    '',
  ])
  const called = await read(
    '日期,收支类型,类别,金额,备注\n2026-10-01,收入,生活费,3000,老公转来的\n2026-10-01,支出,服饰,99,老婆\n2026-10-01,收入,工资,9000,老公',
  )
  expect(called.data.list[0]?.flows.map(({ doubt }) => doubt)).toEqual(['你们之间的转账', '', ''])
})

test('whoever has no partner imports nothing', async () => {
  const carl = await server.aPerson()
  expect(await read(sample('shark.csv'), 'shark.csv', carl)).toMatchObject({
    code: 400,
    msg: '匹配搭子后才能导入账单哦~',
  })
  expect((await carl.send('POST', '/api/flows/import/batch', { list: [aBill()] })).code).toBe(400)
})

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
    ['1笔退款没有找到原来的支出（退款-围巾）'],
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

test.each<[what: string, file: string, bills: string[], leftOut: string[]]>([
  [
    'in English what came and what went, and own money',
    `Account Name,LIN YUE\nTransaction Date,Type,Counterparty,Credit Amount,Debit Amount,Balance
2026-01-05,Card payment,星巴克,,35,965\n2026-01-04,Transfer In,LIN YUE,900,,1000\n2026-01-03,Transfer In,周宁,100,,100
Date,Description,Debit,Credit\n2026-01-02,TRANSFER TO LIN YUE CMB,300,\n2026-01-01,CREDIT CARD AUTOPAY,488,`,
    ['2026-01-05 00:00:00 -3500', '2026-01-03 00:00:00 10000'],
    ['3笔不是收支（LIN YUE、TRANSFER TO LIN YUE、CREDIT CARD AUTOPAY）'],
  ],
  [
    'what another currency was worth',
    `date,category,amount,currency,converted amount,description\n2026-01-05,Food,-50,HKD,-46.05,奶茶\n2026-01-04,Food,-9,CNY,-9,包子
2026-01-03,To 'Cash',-20,CNY,-20,\n2026-01-03,Initial balance,80,CNY,80,\n交易日,记账日,交易说明,交易币种,交易金额,记账金额
2026-01-02,2026-01-03,百佳超市,HKD,100,92.1\n2026-01-01,2026-01-02,免税店,USD,10,10
交易日期,入账日期,交易描述,交易币种,人民币金额(元)\n2026-01-01,2026-01-02,SPOTIFY,美元,71.02`,
    [
      ...['2026-01-05 00:00:00 -4605', '2026-01-04 00:00:00 -900'],
      ...['2026-01-02 00:00:00 -9210', '2026-01-01 00:00:00 -7102'],
    ],
    ["2笔不是收支（To 'Cash'、Initial balance）", '1笔是其他币种（免税店）'],
  ],
  [
    'how a card was paid for, what has failed, and what came into a wallet',
    `交易日期,入账日期,交易说明,金额,收支方向\n2026-01-05,2026-01-06,山姆,98,支出\n2026-01-04,2026-01-04,关联账户还款,500,收入
交易时间,交易类型,交易商户,交易金额,交易结果\n2026-01-03,消费,书店,42,失败\n2026-01-02,红包,新年红包,6,已到账\n2026-01-01,消费,面馆,18,成功
交易时间,收支,商户名称,交易说明,金额,银行卡\n2025-12-31,收入,林月,信用卡还款-招商银行,70,招商银行信用卡`,
    ['2026-01-05 00:00:00 -9800', '2026-01-02 00:00:00 600', '2026-01-01 00:00:00 -1800'],
    ['2笔不是收支（关联账户还款、信用卡还款-招商银行）', '1笔没有成交（书店）'],
  ],
  [
    'a day once for all its bills, and their sum',
    '日期,类型,金额,备注\n2026/1/5,支出,1\n,消费,2\n合计,支出,3,2笔',
    ['2026-01-05 00:00:00 -100', '2026-01-05 00:00:00 -200'],
    ['1笔是合计'],
  ],
  [
    'what all of them make, in any words',
    '日期,项目,金额\n2026-01-05,摊位费,-120\n2026-01-04,卖发圈,180\n2026-01-03,卖布包,196\n,没写日子的杯垫,75\n,净赚,256',
    [
      ...['2026-01-05 00:00:00 -12000', '2026-01-04 00:00:00 18000', '2026-01-03 00:00:00 19600'],
      '2026-01-03 00:00:00 7500',
    ],
    ['1笔是合计（净赚）'],
  ],
  [
    'what came in and went out in all, in any words',
    '日期,事情,收入,支出\n2026-01-05,摊位费,,60\n2026-01-04,卖发带,120,\n2026-01-03,卖围巾,88,\n,三天下来,208,60',
    ['2026-01-05 00:00:00 -6000', '2026-01-04 00:00:00 12000', '2026-01-03 00:00:00 8800'],
    ['1笔是合计（三天下来）'],
  ],
  [
    'the sums of what came in and went out, side by side below the bills',
    '日期,时间,分类,金额,备注\n2026-01-05,12:00,餐饮,-1,面\n\n本期收入,14600,本期支出,1829,',
    ['2026-01-05 12:00:00 -100'],
    ['1笔是合计（本期支出）'],
  ],
  [
    'what a card asks for below its purchases',
    '交易日,记账日,交易摘要,人民币金额,卡号末四位\n2026-01-05,2026-01-06,面馆,28,6621\n2026-01-04,2026-01-05,书店,52,6621\n,,本期应还金额,80.5,\n,,最低还款额,8,',
    ['2026-01-05 00:00:00 -2800', '2026-01-04 00:00:00 -5200'],
    ['2笔是合计（本期应还金额、最低还款额）'],
  ],
  [
    'days and hours as spreadsheets do',
    '日期,时间,类型,金额\n2026/1/5 下午3:04,,支出,1\n2026/1/5 12:04 AM,,支出,2\n2026年1月4日 星期日,9:30,支出,3\n2026-01-03T12:10:00+08:00,,支出,4',
    [
      ...['2026-01-05 15:04:00 -100', '2026-01-05 00:04:00 -200', '2026-01-04 09:30:00 -300'],
      '2026-01-03 12:10:00 -400',
    ],
    [],
  ],
  [
    'a column for each kind',
    '日期,摘要,收入,支出\n2026-01-05,工资,8000,\n2026-01-04,午饭,0,12.5\n日期,事情,花了,挣了\n2026-01-03,买菜,56,\n2026-01-02,卖闲置,,75\n日期,事情,投入,卖得\n2026-01-01,地膜,18,\n2026-01-01,萝卜,,35',
    [
      ...['2026-01-05 00:00:00 800000', '2026-01-04 00:00:00 -1250'],
      ...['2026-01-03 00:00:00 -5600', '2026-01-02 00:00:00 7500'],
      ...['2026-01-01 00:00:00 -1800', '2026-01-01 00:00:00 3500'],
    ],
    [],
  ],
  [
    'what a driver has earned on each day, what that has cost, and what is left',
    '日期,流水,充电费,净收入\n2026-01-05,412.5,38,374.5\n2026-01-04,388,,388\n合计,800.5,38,762.5',
    ['2026-01-05 00:00:00 41250', '2026-01-05 00:00:00 -3800', '2026-01-04 00:00:00 38800'],
    ['1笔是合计'],
  ],
  [
    'what a truck has carried, and what the road has cost',
    '日期,拉什么,运费,油费,吃住\n2026-01-05,钢管,4200,1500,95\n2026-01-03,大蒜,2600,0,40',
    [
      ...['2026-01-05 00:00:00 420000', '2026-01-05 00:00:00 -150000', '2026-01-05 00:00:00 -9500'],
      ...['2026-01-03 00:00:00 260000', '2026-01-03 00:00:00 -4000'],
    ],
    [],
  ],
  [
    'signs, and what each was for, of which some are called incomes',
    '日期,类型,金额,备注\n2026-01-05,运费收入,+4200,钢管\n2026-01-04,信息费,-150,\n2026-01-03,提现,-3000,工商银行\n2026-01-02,运费收入,+900,',
    ['2026-01-05 00:00:00 420000', '2026-01-04 00:00:00 -15000', '2026-01-02 00:00:00 90000'],
    ['1笔不是收支（提现）'],
  ],
  [
    'costs, and with a minus what has come in between, or either in words of its own',
    '日期,项目,花费\n2026-01-05,犁,2600\n2026-01-04,柴油,600\n2026-01-03,给邻居收麦子,-1200\n日期,啥事,挣还是花,多少\n2026-01-02,跑潍坊,挣,4200\n2026-01-01,加油,花,1500\n2025-12-31,轮胎,花销,380',
    [
      ...['2026-01-05 00:00:00 -260000', '2026-01-04 00:00:00 -60000', '2026-01-03 00:00:00 120000'],
      ...['2026-01-02 00:00:00 420000', '2026-01-01 00:00:00 -150000', '2025-12-31 00:00:00 -38000'],
    ],
    [],
  ],
  [
    'what is left of each day for a shop',
    '日期,收款金额,退款金额,手续费,到账金额\n2026-01-05,412.5,6,1.54,404.96\n2026-01-04,455,0,1.73,453.27',
    ['2026-01-05 00:00:00 40496', '2026-01-04 00:00:00 45327'],
    [],
  ],
  [
    'what a card for fuel holds after each payment',
    '时间,类型,金额,卡内余额\n2026-01-05,充值,+1000,1200\n2026-01-04,加油消费,-650,200\n2026-01-03,加油消费,-500,850',
    ['2026-01-04 00:00:00 -65000', '2026-01-03 00:00:00 -50000'],
    ['1笔不是收支（充值）'],
  ],
  [
    'what an app has paid out to a driver, and what somebody has earned',
    '户名：陈静\n交易日期,对方户名,摘要,收入,支出\n2026-01-05,满运软件,运费提现,4200,\n\n日期,干啥,钱\n2026-01-04,捎货挣的,300\n2026-01-03,早餐店卖的钱,455\n2026-01-02,加油,900',
    [
      ...['2026-01-05 00:00:00 420000', '2026-01-04 00:00:00 30000'],
      ...['2026-01-03 00:00:00 45500', '2026-01-02 00:00:00 -90000'],
    ],
    [],
  ],
  [
    'what a game gets as it does what a wallet gets',
    '交易时间,交易类型,商品名称,收支类型,金额\n2026-01-05,充值,60快币,支出,6\n2026-01-04,充值,零钱充值,/,100',
    ['2026-01-05 00:00:00 -600'],
    ['1笔不是收支（零钱充值）'],
  ],
  [
    'own money in the words of a bank',
    `户名：李小明\n交易日期,交易类型,交易金额,余额,对方户名\n20260106,银行理财,-100,850,
20260105,充值,-50,950,微信零钱\n20260104,兴业掌柜转入,-30,1000,兴银理财\n20260103,转出,-20,1030,李小明（微信零钱）
20260102,如意金积存,-10,1050,\n20260101,消费,-5,1060,面馆`,
    ['2026-01-01 00:00:00 -500'],
    ['5笔不是收支（银行理财、微信零钱、兴银理财等）'],
  ],
  [
    'loans of rural banks, and cash at a branch',
    `户名：李小明\n交易日期,摘要,交易金额,余额,对方户名\n20260105,贷款归还,-300,700,惠农快贷
20260104,存款,400,1000,建行花园路支行\n20260103,贷款本金,-20,600,福祥e贷\n20260102,利息,-5,620,福祥e贷`,
    ['2026-01-02 00:00:00 -500'],
    [expect.stringContaining('3笔不是收支')],
  ],
  [
    'what another currency was worth, in the words of a card',
    '交易日,交易描述,交易货币,交易金额,记账货币,记账金额\n2026-01-05,AMAZON,美元,99.90,人民币,722.16\n2026-01-04,面馆,人民币,12,人民币,12',
    ['2026-01-05 00:00:00 -72216', '2026-01-04 00:00:00 -1200'],
    [],
  ],
  [
    'what a bank paid to nobody but whoever has lent money or keeps it',
    `户名：百里小明\n交易日期,交易类型,交易金额,余额,对方户名,附言\n20260105,理财收益,3,853,招银理财,收益发放
20260104,快捷支付,-100,850,支付宝,花呗
20260103,转账,-50,950,百里小明,\n20260102,购买,-30,1000,招银理财,日日金\n20260101,消费,-5,1030,面馆,`,
    ['2026-01-05 00:00:00 300', '2026-01-01 00:00:00 -500'],
    ['3笔不是收支（花呗、百里小明、招银理财）'],
  ],
  [
    'what an app was paid for beside the way that money went',
    '时间,类型,说明,收支,金额\n2026-01-05,余额充值,充值送5元,支出,50\n2026-01-04,滴水贷还款,8月期,支出,300\n2026-01-03,快车,西湖-余杭,支出,35',
    ['2026-01-03 00:00:00 -3500'],
    ['2笔不是收支（余额充值、滴水贷还款）'],
  ],
  [
    'what customers have paid',
    '日期,顾客,项目,收款\n2026-01-05,王姐,染发,268\n2026-01-04,小李,剪发,38\n,,合计,306\n日期,客人,项目,金额\n2026-01-03,老陈,剪发,35',
    ['2026-01-05 00:00:00 26800', '2026-01-04 00:00:00 3800', '2026-01-03 00:00:00 3500'],
    ['1笔是合计'],
  ],
  [
    'earnings that an app has paid out, and own money out of a wallet',
    '交易日期,摘要,交易金额,对方户名\n20260105,滴滴车主收入提现,+2680.35,滴滴出行\n20260104,微信零钱提现,+800,财付通\n20260103,消费,-12,面馆',
    ['2026-01-05 00:00:00 268035', '2026-01-03 00:00:00 -1200'],
    ['1笔不是收支（微信零钱提现）'],
  ],
  [
    'what its owner has sent from elsewhere, whose name stands behind the number of the card',
    `# 账号: [一卡通:6214********3307 李小明]\n交易日期,收入,支出,余额,交易备注\n20260105,4000,,4900,李小明
20260104,800,,900,支付宝（中国）网络技术有限公司-李小明支付宝转账到银行卡\n20260103,50,,100,陈静支付宝转账`,
    ['2026-01-03 00:00:00 5000'],
    ['2笔不是收支（李小明）'],
  ],
  [
    'what its owner has sent elsewhere, whose name stands behind the bank and the number, and what was paid for games',
    '# 账号：\t[青木银行 ********3307 李小明]\n交易日期,收入,支出,余额,交易类型,交易备注\n20260105,,300,500,转账汇款,李小明 工商银行 0192\n20260104,,100,800,快捷支付,支付宝-Steam余额充值',
    ['2026-01-04 00:00:00 -10000'],
    ['1笔不是收支（李小明 工商银行 0192）'],
  ],
  [
    'what its owner has sent elsewhere or brought, named behind the way that it went, but no fee of a loan',
    '户名：百里小明\n交易日期,摘要,支出,存入,余额\n20260105,超级网银 百里小明,300,,500\n20260104,转账百里小明,100,,800\n20260103,转存 百里小明-备用金,,400,900\n20260102,提前还款违约金 个人贷款,20,,500\n20260101,转账 陈静,10,,520',
    ['2026-01-02 00:00:00 -2000', '2026-01-01 00:00:00 -1000'],
    [expect.stringContaining('3笔不是收支')],
  ],
  [
    'a ledger that names what came and what went apart',
    '日期,支出项,支出,收入项,收入\n2026-01-05,买菜,50,工资,9780\n2026-01-04,充电,38,,',
    ['2026-01-05 00:00:00 978000', '2026-01-05 00:00:00 -5000', '2026-01-04 00:00:00 -3800'],
    [],
  ],
  [
    'days without a month below a title that names it, and no head',
    '2026年1月开销,,\n3号,菜钱,35\n2号,充电,41.2\n1号,面,12',
    ['2026-01-03 00:00:00 -3500', '2026-01-02 00:00:00 -4120', '2026-01-01 00:00:00 -1200'],
    [],
  ],
  [
    'lines of a note, with and without gaps',
    '2026.1.5买菜86元\n2026年1月4日 钓费 120\n1月3日面12.5',
    ['2026-01-05 00:00:00 -8600', '2026-01-04 00:00:00 -12000', '2026-01-03 00:00:00 -1250'],
    [],
  ],
  [
    'what was washed for a card, but not what that was loaded with',
    '日期,充值/消费,金额,卡内余额,备注\n2026-01-03,充值,500,500,洗车卡\n2026-01-04,消费,25,475,洗车\n2026-01-05,消费,25,450,洗车',
    ['2026-01-05 00:00:00 -2500', '2026-01-04 00:00:00 -2500'],
    ['1笔不是收支（洗车卡）'],
  ],
  [
    'what a tenant has paid, and what an insurance is still to get',
    '应收租金,实收租金,收款日期,租客\n1800,1750,2026-01-05,小吴\n保单,缴费日期,保费,缴费状态\n重疾险,2026-01-04,5210,待缴',
    ['2026-01-05 00:00:00 175000'],
    ['1笔没有成交（重疾险）'],
  ],
  [
    'presents made and got, in a column of any name',
    '日期,人,事由,金额,礼金/回礼\n2026-01-05,舅舅,升学,800,收\n2026-01-04,小陶,结婚,600,送',
    ['2026-01-05 00:00:00 80000', '2026-01-04 00:00:00 -60000'],
    [],
  ],
  [
    'what was bought, and with a minus what went back, but nothing lent',
    '日期,项目,RMB\n2026-01-05,眼镜,¥680\n2026-01-04,退旧鞋,-¥99\n借还,日期,谁,金额\n借入,2026-01-03,王芳,900',
    ['2026-01-05 00:00:00 -68000', '2026-01-04 00:00:00 9900'],
    ['1笔不是收支（王芳）'],
  ],
  [
    'that a credit card was paid as if it were spent',
    '交易创建时间,交易对方,商品名称,金额（元）,收/支\n2026-01-05,中信银行信用卡中心,信用卡还款,1840,支出\n2026-01-04,书店,图书,20,支出',
    ['2026-01-04 00:00:00 -2000'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'only signs, or none',
    '日期,分类,金额\n2026-01-05,早饭,-12.5\n2026-01-04,工资,8000\n日期,项目,金额\n2026-01-03,打车,1.2万\n2026-01-02,奖金,5',
    [
      '2026-01-05 00:00:00 -1250',
      '2026-01-04 00:00:00 800000',
      '2026-01-03 00:00:00 -1200000',
      '2026-01-02 00:00:00 500',
    ],
    [],
  ],
  [
    'a minus only before what a credit card was paid',
    '交易日,交易摘要,人民币金额\n2026/01/05,财付通-瑞幸咖啡,16.90\n2026/01/04,自动还款,-300\n2026/01/03,京东退款,-8\n2026/01/02,自动还款返现奖励,-5',
    ['2026-01-05 00:00:00 -1690', '2026-01-03 00:00:00 800', '2026-01-02 00:00:00 500'],
    ['1笔不是收支（自动还款）'],
  ],
  [
    'few purchases of a credit card, as many of which have come back',
    '信用卡账单明细\n日期,交易说明,金额\n2026-01-05,信用卡还款,-900\n2026-01-04,自然堂,156\n2026-01-03,京东商城,-168',
    ['2026-01-04 00:00:00 -15600', '2026-01-03 00:00:00 16800'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'what a card was paid, and what has come back without a word',
    `交易日期,交易摘要,交易金额(RMB)\n2026-05-05,盒马鲜生,132.55\n2026-05-04,天猫,1288\n2026-05-03,自动还款,"-2,013.20"
2026-05-02,天猫,-288\n2026-05-01,利息,3.21`,
    [
      '2026-05-05 00:00:00 -13255',
      '2026-05-04 00:00:00 -128800',
      '2026-05-02 00:00:00 28800',
      '2026-05-01 00:00:00 -321',
    ],
    ['1笔不是收支（自动还款）'],
  ],
  [
    'a minus before what a credit card gives back, though nobody has paid for it in that month',
    '信用卡对账单\n交易日期,交易说明,人民币金额\n2026-01-05,盒马鲜生,¥ 60\n2026-01-04,年费减免,¥ -300\n2026-01-03,积分抵现,¥ -20\n2026-01-02,永辉超市,¥ 45',
    [
      ...['2026-01-05 00:00:00 -6000', '2026-01-04 00:00:00 30000', '2026-01-03 00:00:00 2000'],
      '2026-01-02 00:00:00 -4500',
    ],
    [],
  ],
  [
    'its month and its kind above the days',
    '2025年3月\n日期,项目,金额\n5日,午饭,20\n合计,,20\n收入\n日期,项目,金额\n6日,公司,30',
    ['2025-03-06 00:00:00 3000', '2025-03-05 00:00:00 -2000'],
    ['1笔是合计'],
  ],
  [
    'money back as a negative expense',
    '日期,类型,金额\n2026-01-05,支出,100\n2026-01-04,支出,-30',
    ['2026-01-05 00:00:00 -10000', '2026-01-04 00:00:00 3000'],
    [],
  ],
  ['a minus at each expense', '日期,类型,金额\n2026-01-05,支出,-100', ['2026-01-05 00:00:00 -10000'], []],
  [
    'money back in a column of its own',
    `交易创建时间,商品名称,金额（元）,收/支,交易状态,成功退款（元）
2026-01-05 08:00:00,台灯,399.00,支出,交易成功,80.00
2026-01-04 08:00:00,雨伞,59.00,支出,交易关闭,59.00
2026-01-03 09:00:00,试卷,29.80,,退款成功,29.80
2026-01-03 08:00:00,毛巾,9.00,支出,等待买家付款,0.00`,
    ['2026-01-05 08:00:00 -39900', '2026-01-05 08:00:00 8000'],
    ['3笔没有成交（雨伞、试卷、毛巾）'],
  ],
  [
    'a minus only before what has come back, and sums below',
    '日期,项目,金额\n2026-01-05,早饭,7\n2026-01-04,火锅,186\n2026-01-04,电影,45\n2026-01-03,退了鞋,-219\n2026-01-02,奖金,300\n本周小计,,-26\n本月工资,,9000\n剩余,,1',
    [
      '2026-01-05 00:00:00 -700',
      '2026-01-04 00:00:00 -18600',
      '2026-01-04 00:00:00 -4500',
      '2026-01-03 00:00:00 21900',
      '2026-01-02 00:00:00 30000',
    ],
    ['3笔是合计'],
  ],
  [
    'its kind above, and what went from one account to another',
    `支出\n支出小类,报销,消费日期,消费金额\n午餐,非报销,2026-01-05,22
转账\n转出帐户,币种,转出金额,转入帐户,币种,转入金额,转账时间\n工行卡,人民币,1000,现金,人民币,1000,2026-01-04`,
    ['2026-01-05 00:00:00 -2200'],
    ['1笔不是收支（现金）'],
  ],
  [
    'where money was and where it went',
    '日期,从账户,到账户,金额,备注\n2026-01-05,工行,现金,1000,\n2026-01-04,现金,,18,早餐',
    ['2026-01-04 00:00:00 -1800'],
    ['1笔不是收支（现金）'],
  ],
  [
    'the way of each payment, and signs',
    `户名：,陈静\n交易日期,交易金额,对方户名,交易类型\n2026-01-05,-29.9,古茗,网上支付\n2026-01-04,+6800,服装厂,代发
2026-01-03,-5,唯品会,消费\n2026-01-02,-410,陈明,转账\n2026-01-01,-1000,陈静,转账\n2026-01-01,-500,科苑支行,ATM取款\n2026-01-01,+600,科苑支行,现金存入`,
    [
      '2026-01-05 00:00:00 -2990',
      '2026-01-04 00:00:00 680000',
      '2026-01-03 00:00:00 -500',
      '2026-01-02 00:00:00 -41000',
    ],
    ['3笔不是收支（陈静、ATM取款、现金存入）'],
  ],
  [
    'whose account it is behind its number',
    `# 账    户: [一卡通:6214********8812  陈静]\n交易日期,收入,支出,交易类型,交易备注\n20260105,,4000,转账汇款,陈静 青岛银行3307
20260104,,500,快捷支付,支付宝-余额宝充值\n20260103,,45,快捷支付,支付宝-老村海鲜`,
    ['2026-01-03 00:00:00 -4500'],
    ['2笔不是收支（陈静 青岛银行3307、余额宝充值）'],
  ],
  [
    'whose account it is behind its number and its branch',
    '# 账    号: [6214********8812 青岛分行 陈静]\n交易日期,支出,收入,交易备注\n20260105,,1500,陈静 转存\n20260104,45,,老村海鲜',
    ['2026-01-04 00:00:00 -4500'],
    ['1笔不是收支（陈静 转存）'],
  ],
  [
    'whose account it is in a letter above the list',
    '尊敬的陈静女士，以下是您的交易明细\n交易日期,支出,收入,余额,对方户名\n20260105,,1500,1600,陈静\n20260104,45,,100,老村海鲜',
    ['2026-01-04 00:00:00 -4500'],
    ['1笔不是收支（陈静）'],
  ],
  ...[
    '兹证明:陈静(居民身份证:370102********0025)的交易明细如下',
    '陈静女士：您好',
    '账户持有人：陈静',
    '卡别名: 陈静',
  ].map((head): [string, string, string[], string[]] => [
    `whose account it is in "${head}"`,
    `${head}\n交易日期,支出,收入,余额,对方户名\n20260105,,1500,1600,陈静\n20260104,45,,100,老村海鲜`,
    ['2026-01-04 00:00:00 -4500'],
    ['1笔不是收支（陈静）'],
  ]),
  [
    'what has come back in a row of its own, and what an app gives away',
    `交易时间,交易类型,商户名称,交易金额,交易状态\n2026-01-05,退货,麦凯乐,459,交易成功\n2026-01-04,消费,麦凯乐,459,已退货
2026-01-03,红包,云闪付签到红包,1.88,已入账\n2026-01-02,消费,利群商厦,238,交易成功\n2026-01-01,消费撤销,佳世客,88,交易成功
2026-01-01,消费,佳世客,88,已撤销\n2025-12-31,奖励,邀请好友,10,已到账`,
    [
      ...['2026-01-05 00:00:00 45900', '2026-01-04 00:00:00 -45900'],
      ...['2026-01-03 00:00:00 188', '2026-01-02 00:00:00 -23800', '2025-12-31 00:00:00 1000'],
    ],
    ['2笔没有成交（佳世客）'],
  ],
  [
    'what has been undone, where a column of its own tells incomes from expenses',
    `交易时间,交易类型,商户名称,交易金额,收支类型,交易状态\n2026-01-03,消费,麦凯乐,45,支出,交易成功
2026-01-02,消费撤销,佳世客,88,收入,交易成功\n2026-01-01,消费,佳世客,88,支出,已撤销`,
    ['2026-01-03 00:00:00 -4500'],
    ['2笔没有成交（佳世客）'],
  ],
  [
    'the way of each payment, and its side of the account',
    '交易日期,交易类型,借贷状态,交易金额,对方户名\n2026-01-05,转账,贷 Cr,450,吴昊\n2026-01-04,消费,借 Dr,56.8,财付通',
    ['2026-01-05 00:00:00 45000', '2026-01-04 00:00:00 -5680'],
    [],
  ],
  [
    'kinds that an app calls its own way, and signs',
    '账目类型,账目分类,金额,时间,备注\n日常支出,餐饮,-7,2026-01-05,豆浆\n日常收入,工资,7500,2026-01-04,\n账户转账,转账,500,2026-01-03,',
    ['2026-01-05 00:00:00 -700', '2026-01-04 00:00:00 750000'],
    ['1笔不是收支（账户转账）'],
  ],
  [
    'the way of each payment before a sign: what is sent to somebody is spent',
    '交易日期,交易类型,商户名称,交易金额\n2026-01-05,转账,马悦,-500\n2026-01-04,手机闪付,盒马鲜生,-97.6\n2026-01-03,信用卡还款,交通银行信用卡,-900',
    ['2026-01-05 00:00:00 -50000', '2026-01-04 00:00:00 -9760'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'cash, beside whom a bank names nobody, and what went to an own card',
    '交易日期,借贷方向,交易金额,余额,交易说明,对方信息\n20260105,支出,19,81,陇上炒面,*\n20260104,支出,100,100,ATM,*\n20260103,支出,300,200,本人工行卡1180,*',
    ['2026-01-05 00:00:00 -1900'],
    ['2笔不是收支（ATM、本人工行卡1180）'],
  ],
  [
    'the way of each payment, and its payee, in other words',
    '交易日期,交易方式,对方户名/摘要,借贷方向,交易金额\n2026-01-05,网上支付,东方航空,借,860\n2026-01-04,信用卡还款,太平洋信用卡,借,2300\n2026-01-03,贷记卡还款,陈静,借,900',
    ['2026-01-05 00:00:00 -86000'],
    ['2笔不是收支（信用卡还款、贷记卡还款）'],
  ],
  [
    'one column for the way of each payment and who has carried it',
    '交易时间,收支,交易渠道/类型,交易金额,余额,对方信息/附言\n2026-01-05,支出,ATM跨行取款,600,400,\n2026-01-04,支出,快捷支付,16,1000,兰州拉面',
    ['2026-01-04 00:00:00 -1600'],
    ['1笔不是收支（ATM跨行取款）'],
  ],
  [
    'the way of each payment beside a branch of the bank',
    '交易日期,借贷标志,交易金额,账户余额,交易渠道,摘要\n2026-01-05,借,600,400,ATM取款,邮储银行人民路支行\n2026-01-04,借,16,1000,快捷支付,兰州拉面',
    ['2026-01-04 00:00:00 -1600'],
    ['1笔不是收支（ATM取款）'],
  ],
  [
    'two lists side by side',
    '收入,,,,支出\n日期,项目,金额,,日期,项目,金额\n1月5日,卖旧书,40,,1月4日,房租,2200\n,,,,1月3日,买菜,56.3\n合计,,40,,合计,,2256.3',
    ['2026-01-05 00:00:00 4000', '2026-01-04 00:00:00 -220000', '2026-01-03 00:00:00 -5630'],
    ['2笔是合计'],
  ],
  [
    'what a credit card has paid abroad, and some days only as booked',
    `交易日,记账日,交易描述,交易币种,交易金额,结算币种,结算金额\n2026-01-05,2026-01-06,STEAM,美元,9.21,人民币,67
,2026-01-04,自动还款,人民币,-300,人民币,-300\n,2026-01-03,年费,人民币,5,人民币,5`,
    ['2026-01-05 00:00:00 -6700', '2026-01-03 00:00:00 -500'],
    ['1笔不是收支（自动还款）'],
  ],
  [
    'a refund without any name beside others',
    `交易时间,交易类型,交易对方,商品,收/支,金额(元),当前状态,备注\n2026-01-05 20:00:00,微信红包-退款,/,/,收入,12.35,已退款,/
2026-01-04 20:00:00,微信红包,发给小圆,/,支出,12.35,已全额退款,/\n2026-01-03 20:00:00,转入零钱通,/,/,/,300,支付成功,/
2026-01-02 20:00:00,零钱提现,招商银行,/,/,1000,提现已到账,服务费¥1.00
2026-01-02 08:00:00,转账-退款,周洋,/,收入,300,已全额退款,/\n2026-01-01 09:00:00,转账,周洋,转账备注:份子钱,支出,300,对方已退还,/`,
    ['2026-01-05 20:00:00 1235', '2026-01-04 20:00:00 -1235'],
    ['2笔不是收支（转入零钱通、零钱提现）', '2笔没有成交（周洋、周洋 份子钱）'],
  ],
  [
    'short days',
    '2026年家用\n日期,项目,金额\n1.5,早餐,-8元\n1.9,买菜,-9\n1.1,工资,"+1,500元"\n1.11,电费,-7',
    [
      '2026-01-11 00:00:00 -700',
      '2026-01-10 00:00:00 150000',
      '2026-01-09 00:00:00 -900',
      '2026-01-05 00:00:00 -800',
    ],
    [],
  ],
  [
    'short days from the last to the first',
    '2026年家用\n日期,项目,金额\n1.11,早餐,8\n1.1,买菜,9\n1.9,电费,7\n1.1,水费,6',
    ['11 00:00:00 -800', '10 00:00:00 -900', '09 00:00:00 -700', '01 00:00:00 -600'].map(
      (bill) => `2026-01-${bill}`,
    ),
    [],
  ],
  [
    'a head of two rows',
    '班费\n日期,摘要,收支\n,,收入,支出\n2026.1.5,收班费,2250,\n2026.1.4,鲜花,,168',
    ['2026-01-05 00:00:00 225000', '2026-01-04 00:00:00 -16800'],
    [],
  ],
  [
    'what was left of the month before',
    '日期,事项,收入,支出\n2026-11-01,上月剩的,1230,\n2026-11-02,买菜,,30\n2026-11-03,上月剩的菜钱退我,20,\n2026-11-04,承前页,1220,',
    ['2026-11-03 00:00:00 2000', '2026-11-02 00:00:00 -3000'],
    ['2笔是合计（上月剩的、承前页）'],
  ],
  [
    'how many there were, and their sums, each behind its own word',
    '序号,记账日期,支出,收入,余额,摘要\n1,2026-01-05,15.00,0.00,85.00,食堂\n支出笔数：1,,支出合计：15.00\n借方笔数：1,,共15.00元\n本页支出：,,15.00\n温馨提示：,,仅供参考',
    ['2026-01-05 00:00:00 -1500'],
    ['1笔是合计'],
  ],
  [
    'how many there were, and their sums, in cells of their own',
    '记账日期,支出,收入,余额,摘要\n2026-01-05,15.00,0.00,85.00,食堂\n支出笔数,1,支出金额,15.00\n共1笔,支出15.00元',
    ['2026-01-05 00:00:00 -1500'],
    ['1笔是合计'],
  ],
  [
    'a column for each thing, and their sums',
    '2026年6月\n日期,吃饭,买菜,其他,合计\n1日,25,,,25\n2日,0,63.5,9,72.5\n总计,25,63.5,9,97.5',
    ['2026-06-02 00:00:00 -6350', '2026-06-02 00:00:00 -900', '2026-06-01 00:00:00 -2500'],
    ['1笔是合计'],
  ],
  [
    'a column for each day',
    '2026年3月\n项目,1日,2日,3日,合计\n早饭,6,,7,13\n地铁,,4,,4\n每日合计,6,4,7,17',
    ['2026-03-03 00:00:00 -700', '2026-03-02 00:00:00 -400', '2026-03-01 00:00:00 -600'],
    ['1笔是合计（每日合计）'],
  ],
  [
    'a column for each day, with the year beside them',
    '2025年4月,周二4/1,周三4/2,周四4/3\n早饭,6,,7',
    ['2025-04-03 00:00:00 -700', '2025-04-01 00:00:00 -600'],
    [],
  ],
  [
    'a column for each of the two, and who owes whom',
    '日期,事项,小明付,小美付\n2026-09-13,火锅,120,60\n2026-09-02,买菜,,73.2\n小美还要给小明,,30',
    ['2026-09-13 00:00:00 -12000', '2026-09-13 00:00:00 -6000', '2026-09-02 00:00:00 -7320'],
    ['1笔是合计'],
  ],
  [
    'days without a year over its end',
    '账单周期：2024年12月13日-2025年01月12日\n交易日,交易摘要,人民币金额\n12/31,万达影城,98\n01/02,喜茶,21',
    ['2025-01-02 00:00:00 -2100', '2024-12-31 00:00:00 -9800'],
    [],
  ],
  [
    'days before the statement of a new year, and strokes for nothing',
    '账单日,2025年01月15日\n日期,学生,支出,收入\n1-9,乐乐,20,--\n12-28,小宇,--,300',
    ['2025-01-09 00:00:00 -2000', '2024-12-28 00:00:00 30000'],
    [],
  ],
  [
    'a card that is loaded, what was paid in the end, and a sum with a day',
    `交易时间,交易类型,应收金额,实收金额,卡余额,门店\n2026-01-05,消费,15,12,85,一食堂\n2026-01-04,充值,,100,97,一食堂
2026-01-31,,,112,,合计`,
    ['2026-01-05 00:00:00 -1200'],
    ['1笔不是收支（充值）', '1笔是合计'],
  ],
  [
    'a day above all that has happened on it, and what is not paid yet',
    '日期,项目,金额\n2026-01-05,,\n,早饭,6\n,午饭,20\n2026-01-09,沙发,\n,晚饭,30',
    ['2026-01-09 00:00:00 -3000', '2026-01-05 00:00:00 -600', '2026-01-05 00:00:00 -2000'],
    ['1笔没有显示完整（沙发）'],
  ],
  [
    'tabs around each cell',
    '交易日期\t,交易详情\t,支出\t,余额\n2026-01-05\t,打车\t,"1,028.50"\t,"5,210.22"\t\n2026-01-04\t,还信用卡\t,"1,200.00"\t,1\t\n2026-01-03\t,转入朝朝宝\t,500\t,1\t\n2026-01-02\t,定期转存\t,900\t,1\t',
    ['2026-01-05 00:00:00 -102850'],
    ['3笔不是收支（还信用卡、转入朝朝宝、定期转存）'],
  ],
  [
    'what a bank keeps, changes and gathers for somebody, but not what that brings',
    '交易日期,摘要,支出,收入,余额\n2026-01-05,大额存单购买,900,,1\n2026-01-04,日日宝转出,,500,1\n2026-01-03,结汇,,700,1\n2026-01-02,通知存款利息,,7,1',
    ['2026-01-02 00:00:00 700'],
    ['3笔不是收支（大额存单购买、日日宝转出、结汇）'],
  ],
  [
    'tabs in the quotes of each cell',
    '# 起始日期: [\t20260101\t]\n"交易日期","收入","支出","交易备注"\n"\t20260105","\t","\t52.00","\t财付通-美蛙鱼头"\n"\t20260104","\t300.00","\t","\t周洋"',
    ['2026-01-05 00:00:00 -5200', '2026-01-04 00:00:00 30000'],
    [],
  ],
  [
    'what became of each order',
    `下单时间,商品名称,实付金额,订单状态,退款金额\n2026-01-05,手机壳,35,交易成功,10\n2026-01-04,充电宝,99,退款中,0
2026-01-03,春联,19.9,已取消,0\n2026-01-02,饭钱,45,对方已退还,0\n2026-01-01,红包,20,过期未领取已退回,0\n2026-01-01,车费,30,已退还,0`,
    ['2026-01-05 00:00:00 -3500', '2026-01-05 00:00:00 1000', '2026-01-04 00:00:00 -9900'],
    ['4笔没有成交（春联、饭钱、红包等）'],
  ],
  [
    'what has come back of an order, and what failed',
    `下单时间,商品名称,实付金额,订单状态\n2026-01-05,螺蛳粉,33.9,部分退款(退款金额11.30)\n2026-01-04,防晒衣,199,已退货退款
2026-01-03,加油,320,失败\n2026-01-02,生煎,37.2,部分退款(-￥8.00)`,
    [
      ...['2026-01-05 00:00:00 -3390', '2026-01-05 00:00:00 1130'],
      ...['2026-01-02 00:00:00 -3720', '2026-01-02 00:00:00 800'],
    ],
    ['2笔没有成交（防晒衣、加油）'],
  ],
  [
    'what has come back of an order since',
    `下单时间,宝贝标题,实付金额,订单状态,售后状态,退款金额\n2026-01-05,大衣,599,交易成功,退款成功,
2026-01-04,拖鞋,39,交易成功,退款成功,9\n2026-01-03,猫粮,129,交易成功,,`,
    ['2026-01-04 00:00:00 -3900', '2026-01-04 00:00:00 900', '2026-01-03 00:00:00 -12900'],
    ['1笔没有成交（大衣）'],
  ],
  [
    'money back beside its purchase, and once more in a row of its own',
    `交易时间,商户名称,交易说明,金额,交易状态,收/支\n2026-01-05 10:00:00,超市,抽纸 价保退款,10.00,退款成功,不计收支
2026-01-04 10:00:00,超市,抽纸,45.90(已退款10.00),交易成功,支出`,
    ['2026-01-05 10:00:00 1000', '2026-01-04 10:00:00 -4590'],
    [],
  ],
  [
    'one thing of an order that came back in two parts, and what its purchase says of both',
    `交易时间,商户名称,交易说明,金额,交易状态,收/支,商家订单号\n2026-01-06,超市,退款-本子,5.00,退款成功,不计收支,81
2026-01-05,超市,退款-本子,8.00,退款成功,不计收支,81\n2026-01-04,超市,台灯等3件,90.00(已退款13.00),交易成功,支出,81`,
    ['2026-01-06 00:00:00 500', '2026-01-05 00:00:00 800', '2026-01-04 00:00:00 -9000'],
    [],
  ],
  [
    'what has come back of a price, named after its purchase',
    `交易时间,商户名称,交易说明,金额,交易状态,收/支\n2026-01-05,超市,退款-大米（价保）,8.00,退款成功,不计收支
2026-01-04,超市,大米,69.90(已退款8.00),交易成功,支出\n2026-01-03,超市,鼠标退差价,9.00,退款成功,不计收支\n2026-01-02,超市,鼠标,89.00,交易成功,支出`,
    ['05 00:00:00 800', '04 00:00:00 -6990', '03 00:00:00 900', '02 00:00:00 -8900'].map(
      (bill) => `2026-01-${bill}`,
    ),
    [],
  ],
  [
    'what has come back, as the state of its purchase says, with and without a row of its own',
    '交易时间,业务类型,商户名称,实付金额,收支类型,状态\n2026-01-05,订单退款,蔚蓝书店,50,收入,退款成功\n2026-01-04,消费,蔚蓝书店,58,支出,已退款\n2026-01-03,消费,米铺,40,支出,已退款',
    ['2026-01-05 00:00:00 5000', '2026-01-04 00:00:00 -5800'],
    ['1笔没有成交（米铺）'],
  ],
  [
    'what a canteen has given and taken back',
    '交易时间,交易类型,交易金额,终端\n2026-01-05,消费撤销,22,小炒\n2026-01-04,补贴,300,餐补\n2026-01-03,消费,22,小炒',
    ['2026-01-05 00:00:00 2200', '2026-01-04 00:00:00 30000', '2026-01-03 00:00:00 -2200'],
    [],
  ],
  [
    'amounts by hand, and a shop with a name like a column',
    '日期,项目,收/支,金额\n2026-01-05,花点时间,支出,1 380\n2026-01-04,灯,支出,480.',
    ['2026-01-05 00:00:00 -138000', '2026-01-04 00:00:00 -48000'],
    [],
  ],
  [
    'a journey, and a ticket that was given back',
    '乘车日期,车次,出发站,到达站,票价(元),状态\n2026-01-05,G7,杭州东,南昌西,233.5,已出票\n2026-01-04,G9,杭州东,南昌西,264,已退票\n2026-01-02,G3,长沙南,南宁东,90,待支付\n2026-01-01,G5,长沙南,衡阳东,0,已出票',
    ['2026-01-05 00:00:00 -23350'],
    ['2笔没有成交（杭州东-南昌西、长沙南-南宁东）', '1笔金额是0（长沙南-衡阳东）'],
  ],
  [
    'what came in and what went out only by its words',
    '日期,事项,金额\n2026-01-05,收房租,900\n2026-01-05,交房租,800\n2026-01-04,酒店退押金,200\n2026-01-04,酒店押金,200\n2026-01-03,奖学金,70\n2026-01-02,打出租车,60',
    [
      ...['05 00:00:00 90000', '05 00:00:00 -80000', '04 00:00:00 20000'],
      ...['04 00:00:00 -20000', '03 00:00:00 7000', '02 00:00:00 -6000'],
    ].map((bill) => `2026-01-${bill}`),
    [],
  ],
  [
    'that it is a notebook, which is nothing that was bought',
    '家庭记账本\n时间,转出账户,转入账户,金额\n2026-01-05,招商银行,支付宝,20\n\n日期,项目,金额\n2026-01-05,王芳,20',
    ['2026-01-05 00:00:00 -2000'],
    ['1笔不是收支（支付宝）'],
  ],
  [
    'signs before some amounts only',
    '日子,干啥了,钱\n6/1,超市,86.5\n6/2,加油,-300\n6/3,粽子,58\n6/4,卖冰箱,+400',
    ['06-04 40000', '06-03 -5800', '06-02 -30000', '06-01 -8650'].map((bill) =>
      `2026-${bill}`.replace(' ', ' 00:00:00 '),
    ),
    [],
  ],
  [
    'two sums below, and the currency in its head',
    '交易时间,交易对方,收/支,金额(元)\n2026-01-05,食堂,支出,15\n合计,,支出,15\n,,收入,500\n交易日期,商户,金额(HKD)\n2026-01-05,MTR,100',
    ['2026-01-05 00:00:00 -1500'],
    ['2笔是合计', '1笔是其他币种（MTR）'],
  ],
  [
    'a column for each meal',
    '日期,早,中,晚\n2026-01-05,5,,30',
    ['2026-01-05 00:00:00 -500', '2026-01-05 00:00:00 -3000'],
    [],
  ],
  [
    'moments as the numbers that a spreadsheet has for them, and cells that it must not read',
    '日期,时间,内容,金额\n45719,0.509085648148,奶粉,476\n="20250302",,="糖, 面",="1,088.50"\n"=""20250301""",,菜,9',
    ['2025-03-03 12:13:05 -47600', '2025-03-02 00:00:00 -108850', '2025-03-01 00:00:00 -900'],
    [],
  ],
  [
    'a web page',
    `<html><meta charset="GBK"><table><tr><td colspan="3">户名：林小雨</td></tr><tr><td>交易日期</td><td>交易说明</td><td>支出</td></tr>
<tr><td>2026-01-05</td><td>汉堡王&amp;<b>可乐</b></td><td>45.00</td></tr></table><p>仅供参考</p></html>`,
    ['2026-01-05 00:00:00 -4500'],
    [],
  ],
  [
    'a web page whose head has two rows',
    `<table><tr><td rowspan="2">交易日期</td><td rowspan="2">摘要</td><td colspan="2">发生额</td><td colspan="2">对方信息</td><td rowspan="2">备注</td></tr>
<tr><td>支出</td><td>收入</td><td>户名</td><td>账号</td></tr>
<tr><td>2026-01-05</td><td>电子支付</td><td>45.00</td><td></td><td>财付通</td><td>2433***01</td><td>面片</td></tr>
<tr><td>2026-01-04</td><td>转入</td><td></td><td>60.00</td><td>马建军</td><td>6210***02</td><td></td></tr></table>`,
    ['2026-01-05 00:00:00 -4500', '2026-01-04 00:00:00 6000'],
    [],
  ],
  [
    'the XML of older spreadsheets',
    `<?xml version="1.0"?><Workbook><Worksheet ss:Name="说明"><Table/></Worksheet><Worksheet ss:Name="明细"><Table>
<Row><Cell><Data ss:Type="String">日期</Data></Cell><Cell><Data>项目</Data></Cell><Cell><Data>支出</Data></Cell></Row>
<Row><Cell><Data ss:Type="DateTime">2026-01-05T00:00:00.000</Data></Cell><Cell ss:Index="3"><Data ss:Type="Number">45</Data></Cell></Row>
</Table></Worksheet></Workbook>`,
    ['2026-01-05 00:00:00 -4500'],
    [],
  ],
  [
    'only the number of each day, below its month',
    '2026年1月\n日,项目,金额,账本名称\n1,年货,356,日常\n18,加油,280,日常',
    ['2026-01-18 00:00:00 -28000', '2026-01-01 00:00:00 -35600'],
    [],
  ],
  [
    'month and day apart, the month only once',
    '2025年流水账\n月,日,摘要,收入,支出\n3,1,上月结余,2300,\n3,2,买菜,,45.5\n,5,工资,5600,',
    ['2025-03-05 00:00:00 560000', '2025-03-02 00:00:00 -4550'],
    ['1笔是合计（上月结余）'],
  ],
  [
    'year, month and day apart, and the words of an app for own money and debts',
    '年份,月份,日,类型,账目,金额,说明\n2026,1月,5日,支出,早饭,6,\n2026,1月,5日,支出,存取款,500,应急\n2026,1月,4日,划转,,800,\n2026,1月,3日,收入,收回借款,50,小马\n2026,1月,2日,支出退款,,30,鞋',
    ['2026-01-05 00:00:00 -600', '2026-01-02 00:00:00 3000'],
    ['3笔不是收支（应急、划转、小马 收回借款）'],
  ],
  [
    'a transfer once for each of two own accounts',
    '账户,转账到,描述,日期,金额\n工行卡,,面,2026-01-05,-12\n工行卡,零钱,转账,2026-01-04,-50\n零钱,工行卡,转账,2026-01-04,50',
    ['2026-01-05 00:00:00 -1200'],
    ['2笔不是收支（转账）'],
  ],
  [
    'own accounts side by side, and debts among the words of a book',
    '日期,摘要,流入,流出,余额\n2026-01-05,从工行转来,1000,,1500\n2026-01-04,煎饼,,8,500\n2026-01-03,群里收的聚餐费,60,,508\n日期,收/支,分类,金额,说明\n2026-01-02,支出,外借,300,老班长\n2026-01-02,支出,床位,850,\n2026-01-01,收入,讨回,100,牌友',
    ['2026-01-04 00:00:00 -800', '2026-01-03 00:00:00 6000', '2026-01-02 00:00:00 -85000'],
    ['3笔不是收支（从工行转来、老班长 外借、牌友 讨回）'],
  ],
  [
    'own money in whole sentences, beside what sounds like it',
    '日期,干什么了,金额\n2026-01-05,工资卡里转了点到微信,-1000\n2026-01-05,给支付宝充了五百,-500\n2026-01-04,还了招行的卡,-234\n2026-01-04,又存了半年定期,-2000\n2026-01-03,定期的利息,21\n2026-01-03,转微信给小妹买鞋,-90\n2026-01-02,取了五百块现金,-500\n2026-01-02,取快递,-5\n2026-01-01,微粒贷还第一期,-88\n2026-01-01,转入余额理财,-30',
    ['2026-01-03 00:00:00 2100', '2026-01-03 00:00:00 -9000', '2026-01-02 00:00:00 -500'],
    ['7笔不是收支（工资卡里转了点到微信、给支付宝充了五百、还了招行的卡等）'],
  ],
  [
    '“进” and “出”, and whom a book has lent money to',
    '日期,进出,名目,钱,说明\n2026-01-05,进,打柜子,680,刘家\n2026-01-04,出,借给徒弟,50,\n2026-01-03,出,锯片,88,\n2026-01-02,进,徒弟还钱,50,\n2026-01-01,流入,红包,52,小丁发的',
    ['2026-01-05 00:00:00 68000', '2026-01-03 00:00:00 -8800', '2026-01-01 00:00:00 5200'],
    ['2笔不是收支（借给徒弟、徒弟还钱）'],
  ],
  [
    'what a brother has paid, who is not in the book',
    '日期,内容,我出,哥哥出\n2026-01-05,酒席,2400,2400\n2026-01-04,毛衣,368,\n2026-01-03,电视机,,2199',
    ['2026-01-05 00:00:00 -240000', '2026-01-04 00:00:00 -36800'],
    ['2笔是别人付的（酒席、电视机）'],
  ],
  [
    'how far a car has gone beside what that has cost',
    '加油日期,里程(km),加油量(升),加油金额(元),加油站\n2026-01-05,35210,42.1,320.8,中石化',
    ['2026-01-05 00:00:00 -32080'],
    [],
  ],
  [
    'amounts and columns in other words and signs',
    '日期,項目,多少\n2026-01-05,早饭,6块5\n2026-01-04,火锅,168￥\n2026-01-03,烟,RMB 25\n2026-01-02,礼物,188+66\n2026-01-01,花,约50',
    [
      ...['2026-01-05 00:00:00 -650', '2026-01-04 00:00:00 -16800', '2026-01-03 00:00:00 -2500'],
      ...['2026-01-02 00:00:00 -25400', '2026-01-01 00:00:00 -5000'],
    ],
    [],
  ],
  [
    'what each of the two has paid below their names',
    '日期,事项,小满,小雨\n2026-01-05,房租,2600,\n2026-01-04,酒店,200,228\n2026-01-03,水费,,36\n合计,,2800,264',
    [
      ...['2026-01-05 00:00:00 -260000', '2026-01-04 00:00:00 -20000'],
      ...['2026-01-04 00:00:00 -22800', '2026-01-03 00:00:00 -3600'],
    ],
    ['1笔是合计'],
  ],
  [
    'what each of the two has paid in all below, without a word',
    '日期,事项,谁付,金额\n2026-01-05,买菜,小满,30\n2026-01-04,打车,阿远,20\n2026-01-03,花,小满,5\n,,小满,35\n,,阿远,20',
    ['2026-01-05 00:00:00 -3000', '2026-01-04 00:00:00 -2000', '2026-01-03 00:00:00 -500'],
    ['2笔是合计'],
  ],
  [
    'a column for each way of paying',
    '日期,事项,现金,微信,备注\n2026-01-05,买鱼,35,,\n2026-01-04,早点,,8,',
    ['2026-01-05 00:00:00 -3500', '2026-01-04 00:00:00 -800'],
    [],
  ],
  [
    'what was paid for a flat, into a loan in one’s own name, interest out of it, and what a foundation gives',
    `户名：[陈静]\n交易日期,摘要,支出,收入,对方户名,用途\n2026-01-05,按揭还款,3200,,陈静,房贷1月\n2026-01-04,转账,500,,陈静,
2026-01-03,定期结息,,36.75,陈静,利息\n2026-01-02,转账,900,,,陈静 攒钱\n2026-01-01,基金,500,,青木基金管理有限公司,
2026-01-01,转账,,3200,陈静,转来还房贷\n2026-01-01,转入,,200,青木教育基金会,`,
    ['2026-01-05 00:00:00 -320000', '2026-01-03 00:00:00 3675', '2026-01-01 00:00:00 20000'],
    ['4笔不是收支（陈静、陈静 攒钱、青木基金管理等）'],
  ],
  [
    'incomes beside expenses, each with a day and an amount',
    '日期,支出项目,金额,日期,收入项目,金额\n2026-01-04,买菜,56,2026-01-05,红包,100\n2026-01-03,衣服,239,,,',
    ['2026-01-05 00:00:00 10000', '2026-01-04 00:00:00 -5600', '2026-01-03 00:00:00 -23900'],
    [],
  ],
  [
    'what was paid in, drawn and moved, and what a wallet was topped up with',
    `日期,摘要,支取,存入,余额\n2026-01-05,开户存入,,900,900\n2026-01-04,取现过年,300,,600\n2026-01-03,工行转入,,50,650\n2026-01-02,田租,,80,730
时间,类型,说明,金额,余额\n2026-01-01 08:00,余额充值,微信支付,+100,100\n2026-01-01 09:00,充电消费,会展站,-20,80`,
    ['2026-01-02 00:00:00 8000', '2026-01-01 09:00:00 -2000'],
    ['4笔不是收支（开户存入、取现过年、工行转入等）'],
  ],
  [
    'own money and debts as if they were spent or earned, beside what sounds like them',
    `日期,收支类型,类别,金额,备注\n2026-01-05,支出,其他,900,还了交行信用卡的钱\n2026-01-05,支出,基金,100,每周定投\n2026-01-05,支出,其他,500,交上月信用卡账单
2026-01-05,收入,其他,80,余额宝取出来\n2026-01-05,收入,借钱,70,跟发小借\n2026-01-04,支出,数码,60,固定投影仪支架\n2026-01-04,支出,生鲜,50,白条鸡
2026-01-03,支出,还款,40,房贷\n2026-01-03,支出,其他,3,微信提现手续费\n2026-01-03,支出,银行手续,2,跨行取款\n2026-01-02,支出,通讯,30,支付宝充值话费\n2026-01-01,收入,其他,20,问卷提现到微信`,
    [
      ...['2026-01-04 00:00:00 -6000', '2026-01-04 00:00:00 -5000', '2026-01-03 00:00:00 -4000'],
      ...['2026-01-03 00:00:00 -300', '2026-01-03 00:00:00 -200', '2026-01-02 00:00:00 -3000'],
      '2026-01-01 00:00:00 2000',
    ],
    ['5笔不是收支（还了交行信用卡的钱、每周定投、交上月信用卡账单等）'],
  ],
  [
    'in a bank’s words what was put aside, lent and drawn, where only one of several columns for notes is filled',
    `交易日期,交易金额,余额,对方户名,交易用途,附言\n2026-01-05,-100,900,支付宝（中国）网络技术有限公司,花呗自动还款,\n2026-01-04,-200,1000,,定期开户,
2026-01-03,300,1200,,存款机存款,\n2026-01-02,-50,900,招联消费金融股份有限公司,借款还款,\n2026-01-01,-2,950,,他行取款手续费,`,
    ['2026-01-01 00:00:00 -200'],
    ['4笔不是收支（花呗自动还款、定期开户、存款机存款等）'],
  ],
  [
    'what was lent beside other payments, and has come back',
    '时间,类型,金额,备注\n2026-01-05,支出,30,早茶\n2026-01-04,借出,500,老农\n2026-01-03,收款,500,老农还的',
    ['2026-01-05 00:00:00 -3000'],
    ['2笔不是收支（老农、老农还的）'],
  ],
  [
    'a pension beside what it is made of',
    '所属期,基本养老金,补贴,实发金额,发放日期\n202601,5200,300,5500,2026-01-05\n合计,5200,300,5500,',
    ['2026-01-05 00:00:00 550000'],
    ['1笔是合计（工资）'],
  ],
  [
    'only months, and what was paid for each thing',
    '2026年水电\n月份,水费,电费\n1月,40,180\n2月,,90\n合计,40,270',
    ['2026-02-01 00:00:00 -9000', '2026-01-01 00:00:00 -4000', '2026-01-01 00:00:00 -18000'],
    ['1笔是合计'],
  ],
  [
    'a column for each fee, beside numbers that are none',
    '缴费日期,费用月份,床位费,护理费,合计,收据号\n2026-01-05,2026-01,1800,1200,3000,0012207',
    ['2026-01-05 00:00:00 -180000', '2026-01-05 00:00:00 -120000'],
    [],
  ],
  [
    'what came into a club’s cash and was paid from it',
    '日期,收/付,事由,金额,余额\n2026-01-05,收,团费,2900,4500\n2026-01-04,付,课酬,1500,1600',
    ['2026-01-05 00:00:00 290000', '2026-01-04 00:00:00 -150000'],
    [],
  ],
  [
    'when a show begins, and when its ticket was paid',
    '演出名称,场次时间,下单时间,总价,状态\n音乐会,2026-03-05,2026-01-05,360,已支付\n歌舞剧,2026-03-04,2026-01-04,90,未缴费',
    ['2026-01-05 00:00:00 -36000'],
    ['1笔没有成交（歌舞剧）'],
  ],
  [
    'a column for each month',
    '2026年水电\n项目,1月,二月,3月,合计\n水费,40,,38,78\n电费,,90,,90',
    ['2026-03-01 00:00:00 -3800', '2026-02-01 00:00:00 -9000', '2026-01-01 00:00:00 -4000'],
    [],
  ],
  [
    'what a credit card asks for below its payments',
    '信用卡账单\n交易日,交易描述,交易币,交易金额\n2026-01-05,花店,CNY,40\n应还款额,,CNY,40',
    ['2026-01-05 00:00:00 -4000'],
    ['1笔是合计'],
  ],
  [
    'days of six digits',
    '信用卡对账单\n交易日,交易摘要,商户名称/城市,交易金额/币种,入账金额/币种(支出为-)\n260105,消费,盒马,9/USD,-158.60/CNY\n260104,还款,,1000/CNY,1000/CNY',
    ['2026-01-05 00:00:00 -15860'],
    ['1笔不是收支（还款）'],
  ],
  [
    'a column for incomes beside those of things',
    '日期,早餐,交通,其他说明,收入\n2026-01-05,6,4,,\n2026-01-04,,,,7800',
    ['2026-01-05 00:00:00 -600', '2026-01-05 00:00:00 -400', '2026-01-04 00:00:00 780000'],
    [],
  ],
  [
    'what a credit card was paid in a column for incomes',
    '账单日：2026年02月22日\n交易日期,交易说明,存入,支出\n2026-02-05,跨行还款,1800,\n2026-02-04,退货 周大福,99,\n2026-02-03,财付通 肯德基,,46',
    ['2026-02-04 00:00:00 9900', '2026-02-03 00:00:00 -4600'],
    ['1笔不是收支（跨行还款）'],
  ],
  [
    'the side of each amount behind it',
    `交易日,商户名称/城市,交易金额/币种,记账金额/币种\n2026-01-05,AGODA,60.00/USD,431.20/RMB(支出)
2026-01-04,肯德基,39.00/RMB,39.00/RMB(支出)\n2026-01-03,自动还款,"1,000.00/RMB","1,000.00/RMB(存入)"`,
    ['2026-01-05 00:00:00 -43120', '2026-01-04 00:00:00 -3900'],
    ['1笔不是收支（自动还款）'],
  ],
  [
    'amounts of which only what is left tells which way they went',
    '交易日期,金额,余额,摘要,对方户名\n2026-01-05,50,950,转账,吴昊\n2026-01-04,100,900,转账,陈静\n2026-01-03,20,1000,消费,面馆',
    ['2026-01-05 00:00:00 5000', '2026-01-04 00:00:00 -10000', '2026-01-03 00:00:00 -2000'],
    [],
  ],
  [
    'what others have sent by the app of a bank',
    '交易日期,交易名称,支出金额,收入金额,账户余额,对方名称,附言\n2026-01-05,手机银行转入,,1000,1500,吴昊,装备钱\n2026-01-04,ATM取现,200,,500,,',
    ['2026-01-05 00:00:00 100000'],
    ['1笔不是收支（ATM取现）'],
  ],
  [
    'moments and signs as a mainframe writes them',
    '交易时间,交易金额,摘要\n2026-01-05-09.07.30.000000,12.00-,面馆\n2026-01-04-09.07.30.000000,"1,200.00 CR",工资\n2026-01-03-09.07.30.000000,3.00 DR,书店',
    ['2026-01-05 09:07:30 -1200', '2026-01-04 09:07:30 120000', '2026-01-03 09:07:30 -300'],
    [],
  ],
  [
    'a head whose second row tells both ways apart, and names that a printed column has broken',
    '户名：陈静\n交易日期,摘要,交易金额,,余额,对方户名\n,,支出,收入,,\n2026-01-05,消费,12,,88,"财付通-老北\n京炸酱面"\n2026-01-04,转账,,100,100,"陈\n静"',
    ['2026-01-05 00:00:00 -1200'],
    ['1笔不是收支（陈静）'],
  ],
  [
    'both ways beside what each was, and half a name of whose account it is',
    '客户姓名,陈*静\n交易日期,交易类型,转出金额,转入金额,对方户名\n2026-01-05,跨行转账,900,,陈小静\n2026-01-04,跨行转账,,60,陈大静儿\n2026-01-03,消费,20,,面馆',
    ['2026-01-04 00:00:00 6000', '2026-01-03 00:00:00 -2000'],
    ['1笔不是收支（陈小静）'],
  ],
  [
    'a payment app that tells no balance, and half a name of who uses it',
    '用户：陈*静\n交易时间,交易类型,商户/收款方,付款卡,实付金额\n2026-01-05,转账,陈小静,储蓄卡 4471,900\n2026-01-04,转账,李芳,储蓄卡 4471,60\n2026-01-03,消费,面馆,储蓄卡 4471,20',
    ['2026-01-04 00:00:00 -6000', '2026-01-03 00:00:00 -2000'],
    ['1笔不是收支（陈小静）'],
  ],
  [
    'a name with a dot, of whose account it is',
    '户名：古丽·艾合买提\n交易日期,摘要,交易金额,余额,对方户名\n2026-01-05,转账,-900,100,古丽·艾合买提\n2026-01-04,转账,-60,1000,古丽·肉孜',
    ['2026-01-04 00:00:00 -6000'],
    ['1笔不是收支（古丽·艾合买提）'],
  ],
  [
    'the number of an account behind whose it is',
    '# 账    户: [一卡通 陈静 6214********3318]\n交易日期,支出,余额,交易类型,交易备注\n2026-01-05,900,100,转账汇款,陈静 工商银行尾号2210\n2026-01-04,60,1000,转账汇款,陈大静 面粉钱',
    ['2026-01-04 00:00:00 -6000'],
    ['1笔不是收支（陈静 工商银行）'],
  ],
  [
    'what goes into a purse of digital money, whatever its kind says',
    '交易时间,交易类型,收支,交易金额,钱包余额,附言\n2026-01-05,消费,支出,12,488,面馆\n2026-01-04,充钱包,收入,500,500,银行卡充钱包',
    ['2026-01-05 00:00:00 -1200'],
    ['1笔不是收支（银行卡充钱包）'],
  ],
  [
    'presents that somebody has given and got, in words of their own',
    '日期,谁家,什么事,随出去,收到\n2026-01-05,艾尔肯,满月酒,300,\n2026-01-04,我家,乔迁,,2600\n2026-01-03,小梅,结婚,800,',
    ['2026-01-05 00:00:00 -30000', '2026-01-04 00:00:00 260000', '2026-01-03 00:00:00 -80000'],
    [],
  ],
  [
    'what a credit card was paid above what was bought with it',
    `信用卡账单\n以下是您的还款、退货及费用返还明细\n交易日期,交易说明,金额\n2026-01-05,还款,900\n2026-01-04,周大福,99
以下是您的消费明细\n交易日期,交易说明,金额\n2026-01-03,利息,12\n2026-01-02,周大福,99`,
    ['2026-01-04 00:00:00 9900', '2026-01-03 00:00:00 -1200', '2026-01-02 00:00:00 -9900'],
    ['1笔不是收支（还款）'],
  ],
  [
    'what a shop’s machine has taken, less its fee',
    '交易日期,交易类型,支付方式,交易金额,手续费,到账金额\n2026-01-05,消费,微信,36,0.14,35.86\n2026-01-04,退货,微信,-12,-0.05,-11.95',
    ['2026-01-05 00:00:00 3586', '2026-01-04 00:00:00 -1195'],
    [],
  ],
  [
    'what goes into a wallet and out of it as incomes and expenses',
    `交易时间,订单类型,商品名称,收/支,金额\n2026-01-05,提现,提现到银行卡,支出,150\n2026-01-04,账户充值,余额充值,收入,300
2026-01-03,手机充值,话费充值,支出,50\n2026-01-02,提现,直播收益提现,收入,20`,
    ['2026-01-03 00:00:00 -5000', '2026-01-02 00:00:00 2000'],
    ['2笔不是收支（提现到银行卡、余额充值）'],
  ],
  [
    'its currency before each amount, and no signs',
    `交易日期,交易说明,交易币种/金额,入账币种/金额\n2026-01-05,消费 SUICA,JPY 60,CNY 2.99
2026-01-04,退货 滴滴,CNY 23.18,CNY 23.18\n2026-01-03,信用卡还款 转账还款-陈静,CNY 666.60,CNY 666.60`,
    ['2026-01-05 00:00:00 -299', '2026-01-04 00:00:00 2318'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'CNY and the amount side by side below one head',
    `交易日,交易描述,交易币/金额,,结算币/金额,\n2026-01-05,肯德基,CNY,58.00,CNY,58.00
2026-01-04,自动还款,CNY,"-2,310.55",CNY,"-2,310.55"`,
    ['2026-01-05 00:00:00 -5800'],
    ['1笔不是收支（自动还款）'],
  ],
  [
    'its head in English too, behind each name',
    `查询起日Starting Date: 2026-01-01\n"交易日期\nTrans Date","交易类型\nTrading Type","借贷\nDc Flg","交易金额\nTrans Amt","余额\nBalance"
2026-01-05,转账,贷 Cr,450,950\n2026-01-04,消费,借 Dr,56.8,500`,
    ['2026-01-05 00:00:00 45000', '2026-01-04 00:00:00 -5680'],
    [],
  ],
  [
    'its head in English too, in the next row',
    `记账日期,货币,交易金额,联机余额,交易摘要\nDate,Currency,"Transaction\nAmount",Balance,Transaction Type
2026-01-05,CNY,450,950,转账\n2026-01-04,CNY,-56.8,500,快捷支付`,
    ['2026-01-05 00:00:00 45000', '2026-01-04 00:00:00 -5680'],
    [],
  ],
  [
    'incomes and expenses in one column, and their sum',
    `交易日期,摘要,收入/支出金额,对方户名\n2026-01-05,工资,"+9,209.41",服装厂\n2026-01-04,消费,-45.9,美团
2026-01-03,自动转帐还款,-300,银行卡中心\n合计金额,,8863.51\n汇总收入金额：9209.41,,汇总支出金额：345.9`,
    ['2026-01-05 00:00:00 920941', '2026-01-04 00:00:00 -4590'],
    ['1笔不是收支（自动转帐还款）', '1笔是合计'],
  ],
  [
    'what was paid back of a credit as an expense',
    '交易时间,交易类型,订单标题,收/支,实付金额\n2026-01-05,支付,奶茶,支出,21\n2026-01-04,还款,【月付】主动还款,支出,148',
    ['2026-01-05 00:00:00 -2100'],
    ['1笔不是收支（还款）'],
  ],
  [
    'what is neither, under “收/支/其他”',
    '交易时间,收/支/其他,金额（元）,交易对方\n2026-01-05,支出,21,渔具店\n2026-01-04,其他,148,抖音月付',
    ['2026-01-05 00:00:00 -2100'],
    ['1笔不是收支（抖音月付）'],
  ],
  [
    'what a bank has paid into the card of a canteen',
    '交易日期,交易地点,交易额,卡余额,交易类型\n2026-01-05,二食堂,-11.5,88,持卡人消费\n2026-01-04,中国银行,+200,99,银行转账',
    ['2026-01-05 00:00:00 -1150'],
    ['1笔不是收支（银行转账）'],
  ],
  [
    'what is still to be paid beside what has been',
    '日期,名称,小计,已付,未付\n2026-01-05,吊顶,4200,2000,2200\n2026-01-04,地砖,3596,3596,0',
    ['2026-01-05 00:00:00 -200000', '2026-01-04 00:00:00 -359600'],
    [],
  ],
  [
    'what two people have paid of a sum, and what each of them owes',
    '日期,费用,总额,我付,室友付,每人应付\n2026-01-05,电费,180,180,,90\n2026-01-04,网费,99,,99,49.5',
    ['2026-01-05 00:00:00 -18000', '2026-01-04 00:00:00 -9900'],
    [],
  ],
  [
    'what somebody has laid out for an office, and what came back of it',
    '时间,分类,类型,金额,备注,已报销\n2026-01-05,出差,报销,628,住宿,600\n2026-01-04,出差,报销,45,打车,\n2026-01-03,出差,报销,76,打车,已报销\n2026-01-02,出差,报销,154,高铁,1',
    [
      ...['2026-01-05 00:00:00 -62800', '2026-01-05 00:00:00 60000', '2026-01-04 00:00:00 -4500'],
      ...['2026-01-03 00:00:00 -7600', '2026-01-03 00:00:00 7600'],
      ...['2026-01-02 00:00:00 -15400', '2026-01-02 00:00:00 15400'],
    ],
    [],
  ],
  [
    'what an office has paid back, also in a row of its own',
    '时间,分类,类型,金额,备注,已报销\n2026-01-05,报销,收入,168,饭钱到账,\n2026-01-03,餐饮,支出,168,请客户吃饭,已报销',
    ['2026-01-05 00:00:00 16800', '2026-01-03 00:00:00 -16800'],
    [],
  ],
  [
    'a journey that an office has paid back at once',
    '时间,分类,类型,金额,备注,已报销\n2026-01-05,报销款,收入,1060,出差,\n2026-01-04,出差,支出,318,住宿,是\n2026-01-03,出差,支出,742,机票,是',
    ['2026-01-05 00:00:00 106000', '2026-01-04 00:00:00 -31800', '2026-01-03 00:00:00 -74200'],
    [],
  ],
  [
    'a minus as brackets',
    '日期,项目,金额\n2026-01-05,买菜,"(35.50)"\n2026-01-04,工资,"¥ 8,000.00"\n2026-01-03,房租,"(¥2,600.00)"',
    ['2026-01-05 00:00:00 -3550', '2026-01-04 00:00:00 800000', '2026-01-03 00:00:00 -260000'],
    [],
  ],
  [
    'presents that were made and got',
    '日期,姓名,事由,类型,金额\n2026-01-05,大姨,升学,收礼,600\n2026-01-04,小杰,结婚,送礼,800',
    ['2026-01-05 00:00:00 60000', '2026-01-04 00:00:00 -80000'],
    [],
  ],
  [
    'presents as one category of several',
    '日期,类型,金额\n2026-01-05,送礼,600\n2026-01-04,餐饮,80',
    ['2026-01-05 00:00:00 -60000', '2026-01-04 00:00:00 -8000'],
    [],
  ],
  [
    'what a credit card was paid, though nothing else tells that it is one',
    '交易日期,摘要,交易场所,记账金额(收入),记账金额(支出),记账币种\n2026-01-05,还款,工商银行,"1,500.00",,人民币\n2026-01-04,消费,盒马,,88.20,人民币\n2026-01-03,还款,牡丹卡还款,,733.20,人民币',
    ['2026-01-04 00:00:00 -8820'],
    ['2笔不是收支（还款、牡丹卡还款）'],
  ],
  [
    'what somebody has paid of a bill, and what the office gives back',
    `就诊日期,医院,总费用,医保支付,自费\n2026-01-05,瑞金医院,680,420,260\n日期,事由,金额,是否报销\n2026-01-04,出差打车,56,已报销
日期,医院,总金额,统筹支付,个账支付,现金支付\n2026-01-03,瑞金医院,680,420,200,60\n日期,谁,看什么,总费用,报销,自付\n2026-01-02,爸爸,复查,180,120,60`,
    ['05 00:00:00 -26000', '04 00:00:00 -5600', '03 00:00:00 -6000', '02 00:00:00 -6000'].map(
      (bill) => `2026-01-${bill}`,
    ),
    [],
  ],
  [
    'only how somebody has paid',
    '交易时间,交易类型,商户名称,交易金额\n2026-01-06,转账,余晓晓,300\n2026-01-05,消费,拉面,42\n2026-01-04,乘车码,地铁,3.6\n2026-01-03,信用卡还款,招行,1200\n2026-01-02,公益捐款,基金会,20\n2026-01-01,生活缴费,燃气,81',
    [
      ...['2026-01-06 00:00:00 -30000', '2026-01-05 00:00:00 -4200', '2026-01-04 00:00:00 -360'],
      ...['2026-01-02 00:00:00 -2000', '2026-01-01 00:00:00 -8100'],
    ],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'what was lent, moved and corrected in the words of its app',
    `账户,记录类型,金额,名称,日期\n现金,支出,-30,早茶,2026-01-05\n现金,应收款项,-500,给阿杰,2026-01-04\n现金,余额调整,12,对账,2026-01-03
现金,利息,5.13,活期,2026-01-02
借贷类型,借贷时间,借贷金额,借贷账户\n收款,2026-01-02,500,阿杰\n借贷类型,借贷时间,金额,借贷人\n收款,2026-01-02,300,阿可\nId,金额,类别,日期,付款(转出),收款(转入),时间\n1,15,会员,20260101,微信,,0812\n2,99,转账,20260101,微信,现金,0813`,
    ['2026-01-05 00:00:00 -3000', '2026-01-02 00:00:00 513', '2026-01-01 08:12:00 -1500'],
    ['5笔不是收支（给阿杰、对账、阿杰等）'],
  ],
  [
    'a plus above what came and a minus above what went, and the sums of a day beside it',
    '时间,怎么来的,+,-,还剩\n2026-01-05,卖花,85,,411\n2026-01-04,桶装水,,24,326\n日期,类别,金额,备注\n1月3日 星期六,,,支出 9.00 收入 0.00\n,奶茶,-9,',
    ['2026-01-05 00:00:00 8500', '2026-01-04 00:00:00 -2400', '2026-01-03 00:00:00 -900'],
    [],
  ],
  [
    'what came and went in somebody’s own words, without any sign',
    '日期,事项,金额\n2026-01-09,给阿姨发工资,3000\n2026-01-08,老公工资,9000\n2026-01-07,老公转我的红包,52\n2026-01-06,卖旧沙发,300\n2026-01-05,借呗利息,4\n2026-01-04,存定期,5000\n2026-01-04,存首付,2000\n2026-01-03,买基金,1000\n2026-01-02,押金退了,50\n2026-01-02,还我饭钱,66\n2026-01-02,给老公发的红包,8\n2026-01-02,年终奖,900',
    [
      '09 00:00:00 -300000',
      '08 00:00:00 900000',
      '07 00:00:00 5200',
      '06 00:00:00 30000',
      '05 00:00:00 -400',
      ...['5000', '6600', '-800', '90000'].map((cents) => `02 00:00:00 ${cents}`),
    ].map((bill) => `2026-01-${bill}`),
    ['3笔不是收支（存定期、存首付、买基金）'],
  ],
  [
    'in a column of any name what came and what went, beside what was given back of each',
    '账单日期,属性,账目科目,报销金额,流水金额,手续费\n2026-01-05,支,餐饮,0,22,0\n2026-01-04,收,代课,0,800,0\n2026-01-03,转,互转,0,500,0\n2026-01-02,日常支出,交通,0,4,0',
    ['2026-01-05 00:00:00 -2200', '2026-01-04 00:00:00 80000', '2026-01-02 00:00:00 -400'],
    ['1笔不是收支（转）'],
  ],
  [
    'days that begin with a short year, and the price of each thing where nothing counts them',
    '几号,类型,明细,进账,花费\n26.1.5,日常,烟,,25\n26/1/4,保险,理赔,88,\n年月日,商品,单价(元)\n26.1.3,牙刷,6',
    ['2026-01-05 00:00:00 -2500', '2026-01-04 00:00:00 8800', '2026-01-03 00:00:00 -600'],
    [],
  ],
  [
    'whom somebody has paid wages, below a title that tells of expenses only',
    '建房支出明细\n日期,用途,付给谁,金额\n2026-01-05,小李工资,刘师傅,1500\n2026-01-04,退钢筋退款,建材店,90',
    ['2026-01-05 00:00:00 -150000', '2026-01-04 00:00:00 9000'],
    [],
  ],
  [
    'a column for each need',
    '日期,衣,食,合计\n2026-01-05,,35.5,35.5\n2026-01-04,199,28,227',
    ['2026-01-05 00:00:00 -3550', '2026-01-04 00:00:00 -19900', '2026-01-04 00:00:00 -2800'],
    [],
  ],
  [
    'a column for each need, and the month above the days',
    '1月,吃,行,其他,备注\n2026/1/3,36,,,\n2026/1/2,,12,299,鞋\n2026/1/1,18,,,',
    ['03 00:00:00 -3600', '02 00:00:00 -1200', '02 00:00:00 -29900', '01 00:00:00 -1800'].map(
      (bill) => `2026-01-${bill}`,
    ),
    [],
  ],
  [
    'red packets as sent and got, and what has come back of a deposit',
    '日期,类型,对象,金额\n2026-01-05,发,侄子,200\n2026-01-04,收,岳母,600\n日期,项目,付出,退回\n2026-01-03,健身卡,1980,\n2026-01-02,租房押金,,2600',
    ['05 00:00:00 -20000', '04 00:00:00 60000', '03 00:00:00 -198000', '02 00:00:00 260000'].map(
      (bill) => `2026-01-${bill}`,
    ),
    [],
  ],
  [
    'what guests have brought',
    '宝宝满月酒礼金\n日期,姓名,礼金,备注\n2026-01-05,罗春花,200,\n2026-01-05,三叔,800,',
    ['2026-01-05 00:00:00 20000', '2026-01-05 00:00:00 80000'],
    [],
  ],
  [
    'each day in a row for itself, and nothing above the days',
    '海边\n项目,花费\n26年1月4日,\n民宿,300\n船票,40\n26年1月5日,\n早茶,20',
    ['2026-01-05 00:00:00 -2000', '2026-01-04 00:00:00 -30000', '2026-01-04 00:00:00 -4000'],
    [],
  ],
  [
    'moments as the world’s clock tells them',
    'date,type,amount,note,transfer\n2026-01-04T23:10:00.000Z,Expenses,-9,porridge,false\n2026-01-04T02:10:00+00:00,Expenses,-90,savings,true\n1767481800000,Expenses,-8,tea,',
    ['2026-01-05 07:10:00 -900', '2026-01-04 07:10:00 -800'],
    ['1笔不是收支（savings）'],
  ],
  [
    'which kind each was, and what was left in the account',
    '交易时间,交易类型,交易金额,账户余额,交易对方,备注\n2026-01-05,支出,42,958,面馆,\n2026-01-04,支出,5000,1000,信用卡中心,信用卡还款',
    ['2026-01-05 00:00:00 -4200'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'what a credit card is asked for, behind a currency',
    '信用卡对账单\n交易日,交易描述,交易币/金额\n2026-01-05,利息,CNY/12.33\n2026-01-04,花店,CNY/40\n2026-01-03,花店,CNY/-8\n2026-01-02,信用卡还款,CNY/-900',
    ['2026-01-05 00:00:00 -1233', '2026-01-04 00:00:00 -4000', '2026-01-03 00:00:00 800'],
    ['1笔不是收支（信用卡还款）'],
  ],
  [
    'a statement that was made shorter',
    '时间,收支,金额,说明\n2026-01-05,不计收支,59,退款-手机壳\n2026-01-04,支出,59,手机壳\n2026-01-03,不计收支,980,花呗还款',
    ['2026-01-05 00:00:00 5900', '2026-01-04 00:00:00 -5900'],
    ['1笔不是收支（花呗还款）'],
  ],
  [
    'when a form was filled in before the day that it asks for, and what a ticket is loaded with',
    '提交时间,花钱日期,花了什么,多少钱\n2026-01-06 08:00,2026-01-05,奶茶,32\nDate,Description,Amount\n2026-01-04,Metro card top-up,100\n2026-01-03,Top-up by *1234,500',
    ['2026-01-05 00:00:00 -3200', '2026-01-04 00:00:00 -10000'],
    ['1笔不是收支（Top-up by *1234）'],
  ],
  [
    'only what has come back, or will',
    `退款单号,退款时间,商品名称,退款金额,退款状态\n1,2026-01-05,雪地靴,239,退款成功\n2,2026-01-04,围巾,159,审核不通过
3,2026-01-03,睡衣,99,退款处理中`,
    ['2026-01-05 00:00:00 23900'],
    ['2笔没有成交（围巾、睡衣）'],
  ],
  [
    'what was sold, and what its buyers got back',
    `成交时间,宝贝,成交价,退款金额,交易状态,买家昵称\n2026-01-05,健身环,310,20,交易成功,多吃一口\n2026-01-04,裙子,60,60,已全额退款,小满`,
    ['2026-01-05 00:00:00 31000', '2026-01-05 00:00:00 -2000'],
    ['1笔没有成交（裙子）'],
  ],
  [
    'what a wage is made of',
    '月份,发放日期,基本工资,夜班费,个税,实发工资\n1月,2026-01-15,4200,1280,-38,5442\n合计,,4200,1280,-38,5442',
    ['2026-01-15 00:00:00 544200'],
    ['1笔是合计（工资）'],
  ],
  [
    'what somebody bears of each sum, and nothing of one',
    '日期,项目,总共花了,我出的,谁先垫\n2026-01-05,电费,213.6,71.2,小棠\n2026-01-04,垃圾袋,9,0,小琪',
    ['2026-01-05 00:00:00 -7120'],
    ['1笔金额是0（垃圾袋）'],
  ],
  [
    'when things were ordered, and what was left to pay in the end',
    '下单,买了啥,付了,退回来,实际花费\n2026-01-05,煮蛋器,45.9,,45.9\n2026-01-04,精华,429,30,399',
    ['2026-01-05 00:00:00 -4590', '2026-01-04 00:00:00 -39900'],
    [],
  ],
  [
    'how heavy parcels were, also those that went back',
    '下单时间,寄件人,收件人,计费重量,运费(元)\n2026-01-05,小雨,华东退货仓,1.5kg,12\n2026-01-04,小雨,外婆,4.2kg,27',
    ['2026-01-05 00:00:00 -1200', '2026-01-04 00:00:00 -2700'],
    [],
  ],
  [
    'a ledger of cash, where “借方” is what has come',
    '日期,摘要,借方,贷方,余额\n2026-01-02,零售收入,560,,1760\n2026-01-03,付运费,,80,1680\n2026-01-05,现金存入银行,,1000,680',
    ['2026-01-03 00:00:00 -8000', '2026-01-02 00:00:00 56000'],
    ['1笔不是收支（现金存入银行）'],
  ],
  [
    'in a purse’s list “收” and “支”, and own money out of it',
    '日期,干什么,收,支,余下\n2026-01-05,卖花,85,,411\n2026-01-04,存到建行,,300,326\n2026-01-03,桶装水,,24,626',
    ['2026-01-05 00:00:00 8500', '2026-01-03 00:00:00 -2400'],
    ['1笔不是收支（存到建行）'],
  ],
  [
    'presents that have come and gone, in somebody’s own words',
    '日期,谁,进来,给出去\n2026-01-05,大姨,200,\n2026-01-04,弟弟,,100\n总,,200,100',
    ['2026-01-05 00:00:00 20000', '2026-01-04 00:00:00 -10000'],
    ['1笔是合计'],
  ],
  [
    'what a child has cost, beside what it was given',
    '日期,项目,花销,收到\n2026-01-05,水壶,45,\n2026-01-04,外婆给的,,500\n2026-01-03,小被子,86,',
    ['2026-01-05 00:00:00 -4500', '2026-01-04 00:00:00 50000', '2026-01-03 00:00:00 -8600'],
    [],
  ],
  [
    'what a stall has taken and paid on the day in its title',
    '2026年1月5日 摆摊\n收的钱,,,花的钱,\n卖什么,多少,,买什么,多少\n玫瑰,640,,包装纸,96\n气球,375,,打车,58\n一共,1015,,一共,154\n赚了,861,,,',
    ['64000', '37500', '-9600', '-5800'].map((bill) => `2026-01-05 00:00:00 ${bill}`),
    ['3笔是合计（一共、赚了）'],
  ],
  [
    'what friends have paid of a journey',
    '日期,事情,我家付的,王姐家付的\n2026-01-05,游船,,540\n2026-01-04,民宿,2360,\n合计,,2360,540',
    ['2026-01-04 00:00:00 -236000'],
    ['1笔是别人付的（游船）', '1笔是合计'],
  ],
  [
    'months that are not paid yet, and those that were paid later',
    '账期,应缴金额,缴费状态,缴费时间\n2026-02,66.5,待缴费,-\n2026-01,71.2,已缴清,2026-02-05',
    ['2026-02-05 00:00:00 -7120'],
    ['1笔没有成交'],
  ],
  [
    'the price of one beside what all have cost',
    '日期,花,扎,一扎多少,共\n2026-01-05,玫瑰,5,22,110\n,运费,,,20',
    ['2026-01-05 00:00:00 -11000', '2026-01-05 00:00:00 -2000'],
    [],
  ],
  [
    'what a shop has taken in each way, and in all',
    '12月营业额\n日期,现金,微信,合计,备注\n2026-01-05,120,860,980,周末\n合计,120,860,980,',
    ['2026-01-05 00:00:00 98000'],
    ['1笔是合计'],
  ],
  [
    'what each thing of a joint order has cost, and whether it is paid',
    '接龙时间,商品,份数,单价,小计,是否付款\n2026-01-05,丑橘,2,25,50,已付\n2026-01-04,车厘子,1,79,79,未付',
    ['2026-01-05 00:00:00 -5000'],
    ['1笔没有成交（车厘子）'],
  ],
  [
    'what was paid in the end beside the price',
    '交易时间,商户,交易金额,优惠金额,实付金额\n20260105 082011,沃尔玛,128.6,20,108.6',
    ['2026-01-05 08:20:11 -10860'],
    [],
  ],
  [
    'what each night at work has earned',
    '日期,班次,夜班费\n2026-01-05,大夜,120\n2026-01-03,小夜,80',
    ['2026-01-05 00:00:00 12000', '2026-01-03 00:00:00 8000'],
    [],
  ],
  [
    'a transfer in two rows, what was lent, what came back beside a purchase, and sums behind a “#”',
    `日期,记录类型,金额,退款,名称\n2026-01-05,支出,-89,20,跑鞋\n2026-01-04,转出,-500,,\n2026-01-04,转入,500,,
2026-01-03,应收款项,-60,,球票\n\n交易日期,收入,支出,交易备注\n2026-01-02,,17.5,豆浆\n# 合计：收入 8,325.82 支出 36`,
    ['2026-01-05 00:00:00 -8900', '2026-01-05 00:00:00 2000', '2026-01-02 00:00:00 -1750'],
    ['3笔不是收支（转出、转入、球票）'],
  ],
  [
    'a shop that has taken something back, and whom money was sent to',
    `交易时间,交易类型,商户名称,金额\n2026-01-05,消费,沃尔玛,36\n2026-01-04,退货,沃尔玛,12\n2026-01-03,转账,陈静,500
2026-01-02,转账,工商银行(0925),80`,
    ['2026-01-05 00:00:00 -3600', '2026-01-04 00:00:00 1200', '2026-01-03 00:00:00 -50000'],
    ['1笔不是收支（工商银行(0925)）'],
  ],
  [
    'no kind, or another currency',
    '日期,类型,金额,币种\n2026-01-05,支出,1,人民币\n2026-01-05,,1,\n2026-01-05,支出,HK$1,\n2026-01-05,支出,1,USD',
    ['2026-01-05 00:00:00 -100'],
    ['1笔没有写明收入或支出', '2笔是其他币种'],
  ],
  [
    'what its book has not counted',
    '时间,类型,金额,备注,账单标记\n2026-01-05,支出,300,对讲机,不计收支\n2026-01-04,支出,23,米线,不计预算',
    ['2026-01-04 00:00:00 -2300'],
    ['1笔不是收支（对讲机）'],
  ],
  [
    'below its list whose it is',
    `交易创建时间,交易对方,商品名称,金额（元）,收/支,交易状态
2026-01-05 10:08:15,温书晚,转账到银行卡-招商银行(6621),1500,支出,交易成功
2026-01-04 08:12:54,哈啰出行,骑行卡,9.9,支出,交易成功
导出时间:[2026-01-06 10:18:44]    用户:温书晚`,
    ['2026-01-04 08:12:54 -990'],
    ['1笔不是收支（温书晚）'],
  ],
  [
    'a book without transfers',
    '日期,收支类型,账目分类,账目子分类,金额,备注\n2026-01-05,支出,其他,还花呗,760,\n2026-01-05,收入,收回借款,,200,阿凯\n2026-01-04,支出,饮食,早餐,23,',
    ['2026-01-04 00:00:00 -2300'],
    ['2笔不是收支（还花呗、阿凯 收回借款）'],
  ],
])('a file may write %s', async (_, file, bills, leftOut) => {
  vi.useFakeTimers({ now: new Date('2027-01-02T12:00:00'), toFake: ['Date'] })
  const { data, msg } = await read(file)
  vi.useRealTimers()
  const found = data?.list.flatMap(({ flows }) => flows) ?? msg
  expect(found).toHaveLength(bills.length)
  const signed = found.map(
    ({ datetime, flow_type, amount }) => `${datetime} ${flow_type === 'income' ? '' : '-'}${amount}`,
  )
  expect([signed, data]).toMatchObject([bills, { left_out: leftOut }])
})

test('a sheet without a head that can be read is named', async () => {
  const book = utils.book_new()
  const sheet = (...rows: string[][]) => utils.aoa_to_sheet(rows)
  utils.book_append_sheet(book, sheet(['日期', '类型', '金额'], ['2026-01-05', '支出', '1']), '1月')
  utils.book_append_sheet(book, sheet(['何时', '类型', '金额'], ['2026-03-05', '支出', '1']), '3月')
  // Its bills stand in the others.
  utils.book_append_sheet(book, sheet(['月份', '收入', '支出'], ['1月', '', '1']), '汇总')
  utils.book_append_sheet(book, sheet([]), 'Sheet3')
  const { data } = await read(write(book, { type: 'buffer' }))
  expect(data).toMatchObject({ expense_count: 1, left_out: ['工作表“3月”', '工作表“汇总”'] })
})
