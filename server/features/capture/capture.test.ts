import { copyFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import type { MonthSummaryModel } from '../../../shared/records/bill'
import { type FlowOcrResult, screenshotsAreGone } from '../../../shared/records/capture'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import * as jobs from './ScreenshotJobs'
import { takenOn } from './takenOn'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ anna, ben } = await server.aPair())
})
afterAll(() => server.stop())

/** As if a phone had uploaded it. */
function uploaded(name: string): string {
  const sample = fileURLToPath(new URL(`../../../samples/screenshots/${name}.png`, import.meta.url))
  copyFileSync(sample, join(server.services.filesFolder, `${name}.png`))
  return `${server.address}/files/${name}.png`
}

const oneByThirteen = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAANCAMAAABfCfTAAAAAA1BMVEX///+nxBvIAAAAC0lEQVR4nGNgwAUAABoAAbw84EEAAAAASUVORK5CYII=',
  'base64',
)

const readAll = (image_urls: string[], person = anna) =>
  person.send('POST', '/api/flow_ocr/v2', { image_urls })
const outcome = (person = anna) => person.send<FlowOcrResult>('GET', '/api/flow_ocr')
const finished = () =>
  vi.waitFor(
    async () => {
      const { data } = await outcome()
      expect(data.status).not.toBe('pending')
      return data
    },
    { timeout: 280_000, interval: 200 },
  )
const billsIn = async (person: Person) => {
  const month = await person.send<MonthSummaryModel>('GET', '/api/flows?year=2026&month=12')
  return (month.data.list ?? []).flatMap(({ list }) => list ?? [])
}

// Everywhere else a machine may do without the library.
describe.skipIf(!jobs.canReadPictures() && !process.env.CI)('with the library', () => {
  test('screenshots become bills, each once, with its kind, day and category', async () => {
    vi.useFakeTimers({ now: new Date('2026-12-08T12:00:00'), toFake: ['Date'] })
    await readAll(['wechat-1', 'wechat-2', 'alipay', 'bank'].map(uploaded))
    const { status, list, image_urls } = await finished()
    vi.useRealTimers()
    expect([status, list.length, image_urls.length]).toEqual(['success', 23, 4])
    const sum = (sign: number) => list.reduce((all, { amount }) => all + (amount * sign > 0 ? amount : 0), 0)
    expect([sum(-1), sum(1)]).toEqual([-517_948, 882_280])
    expect(new Set(list.map(({ id }) => id)).size).toBe(23)
    expect(list[0]).toMatchObject({ name: '瑞幸咖啡', datetime: '2026-12-08 09:12:00', type: '咖啡' })
    expect(list[0]?.amount_type_icon).toMatch(/^http.*coffee.svg$/)
  })

  test('signs that look alike in a small picture are told apart, and a long name ends where it tells enough', async () => {
    await readAll([uploaded('similar-signs')])
    const { list, left_out } = await finished()
    expect(list).toMatchObject([
      { name: expect.stringMatching(/^凑凑火锅/), amount: -326_00, doubt: '' },
      // The edge has cut off its day.
      { name: '皇家猫粮', amount: -268_00, doubt: '日期不明' },
    ])
    expect(left_out).toEqual([])
  })

  test('a time that the lower edge cuts through is read as no other one', async () => {
    const { default: open } = await import('sharp' as string)
    const whole = fileURLToPath(new URL('../../../samples/screenshots/alipay.png', import.meta.url))
    const { width } = await open(whole).metadata()
    const cut = open(whole).extract({ left: 0, top: 0, width, height: 847 })
    await cut.toFile(join(server.services.filesFolder, 'cut.png'))
    await readAll([`${server.address}/files/cut.png`])
    const { list } = await finished()
    expect(list.at(-1)).toMatchObject({ name: '退款-天猫超市', doubt: '日期不明' })
    expect(list.at(-1)?.datetime).toMatch(/ 00:00:00$/)
  })

  test('what is no photo, or longer than any screenshot, fails, and the next one is read all the same', async () => {
    const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"/>'
    for (const content of ['words', drawing, oneByThirteen]) {
      writeFileSync(join(server.services.filesFolder, 'odd.png'), content)
      await readAll([`${server.address}/files/odd.png`])
      expect((await finished()).status).toBe('fail')
    }
    await readAll([uploaded('bank')])
    expect(await finished()).toMatchObject({ status: 'success', list: { length: 5 } })
    await anna.send('DELETE', '/api/flow_ocr')
    expect((await outcome()).data.status).toBe('none')
  })
})

test('what the book has already comes marked out of a screenshot; what stands below a name may tell the category', async () => {
  const { anna: carl, ben: dora } = await server.aPair()
  for (const [{ id }, nickname] of [
    [carl, '晓棠'],
    [dora, '小本'],
  ] as const)
    await server.services.db.updateTable('user').set({ nickname }).where('id', '=', id).execute()
  await carl.send('POST', '/api/flows', aBill())
  const told = { name: '老王', lines: '老王 餐饮美食', datetime: '2026-12-05 09:07:00' }
  const returned = [-900, 900].map((amount) => ({ ...told, amount, name: '雨衣', returned: 1 }))
  const sent = { ...told, amount: -2000, name: '王小本装修', lines: '王小本装修 转账' }
  const moved = { ...told, amount: -3000, name: '于晓棠', lines: '于晓棠 工商银行(3316)' }
  const ofAccount = { ...told, amount: 500000, name: '王小本家电', lines: '王小本家电', isOfAccount: true }
  const above = { ...ofAccount, name: '生活费', lines: '生活费 王小本' }
  const packet = { ...told, amount: 5200, name: '微信红包-来自晓棠', lines: '微信红包-来自晓棠' }
  const gapless = { ...told, amount: -4000, name: '于晓棠建设银行', lines: '于晓棠建设银行' }
  const nickname = { ...told, amount: -600, name: '转给小本爱吃鱼', lines: '转给小本爱吃鱼' }
  const gaplessPurpose = { ...told, amount: -700, name: '王小本房贷', lines: '手机银行汇款 王小本房贷' }
  const longer = { ...told, amount: -800, name: '转给晓棠爱画画', lines: '转账-转给晓棠爱画画' }
  const wage = { ...told, amount: 800000, name: '晓棠', lines: '工资 晓棠', category: '工资' }
  const between = [sent, moved, ofAccount, above, packet, gapless, nickname, gaplessPurpose, longer, wage]
  const bills = [...[-1250, 1250].map((amount) => ({ ...told, amount })), ...returned, ...between]
  const job = { user_id: carl.id, day: '2026-12-08', pictures: '[]', state: 'success' as const }
  await server.services.db
    .insertInto('screenshot_job')
    .values({ ...job, bills: JSON.stringify(bills) })
    .execute()
  expect((await outcome(carl)).data).toMatchObject({
    list: [
      { in_book: true, type: '餐饮' },
      { in_book: false, doubt: '' },
      ...['你们之间的转账', '可能是本人转账', '你们之间的转账', '你们之间的转账'].map((doubt) => ({ doubt })),
      ...Array(2).fill({ doubt: '可能是本人转账' }),
      ...[...Array(3).fill('你们之间的转账'), ''].map((doubt) => ({ doubt })),
    ],
    left_out: ['1笔已全额退款（雨衣）'],
  })
})

test('what has come back counts where the book has its purchase, and money from the partner is known by what stands beside its name', async () => {
  const { anna: carl, ben: dora } = await server.aPair()
  await server.services.db.updateTable('user').set({ nickname: '小满' }).where('id', '=', dora.id).execute()
  await server.services.db.updateTable('user').set({ nickname: '周姐' }).where('id', '=', carl.id).execute()
  for (const bill of [
    { remark: '滑雪场门票两张', amount: 20000 },
    { remark: '晚饭', amount: 7500 },
  ])
    await carl.send('POST', '/api/flows', aBill(bill))
  const back = { datetime: '2026-12-09 10:00:00', category: '退款', isLone: true }
  const bills = [
    { ...back, name: '滑雪场门票', amount: 10000 },
    { ...back, name: '转账', amount: 7500 },
    { ...back, name: '雨靴', amount: 8000 },
    { name: '油费', lines: '油费-来自小满的转账 转账红包', amount: 3000, datetime: '2026-12-09 10:00:00' },
    {
      ...{ name: '周秀兰 家用', lines: '转账-周秀兰 家用', isOfAccount: true },
      ...{ amount: -4000, datetime: '2026-12-09 09:00:00' },
    },
  ]
  const job = { user_id: carl.id, day: '2026-12-10', pictures: '[]', state: 'success' as const }
  await server.services.db
    .insertInto('screenshot_job')
    .values({ ...job, bills: JSON.stringify(bills) })
    .execute()
  const { list } = (await outcome(carl)).data
  expect(list.map(({ doubt }) => doubt)).toEqual([
    ...['', '', '没有找到原来的支出'],
    ...['你们之间的转账', '可能是你们之间的转账'],
  ])
})

test('a picture says “today” of the day on which it was taken, where the phone has written that into it', () => {
  const exif = Buffer.from('Exif\0\0II*\x002026:12:31 08:00:00\x002026:12:30 22:10:09\0', 'latin1')
  expect(takenOn(exif, '2027-01-03')).toBe('2026-12-30')
  expect(takenOn(exif, '2026-12-29')).toBe('2026-12-29')
  expect(takenOn(Buffer.from('0000:00:00 00:00:00'), '2027-01-03')).toBe('2027-01-03')
  // Or where it tells a time that is still to come.
  expect(takenOn(undefined, '2027-01-03 13:09', ['今天 13:09', '昨天 20:15'])).toBe('2027-01-03')
  expect(takenOn(undefined, '2027-01-03 13:09', ['今天 19:44'])).toBe('2027-01-02')
})

test('bills of screenshots that are gone are saved no more, and those that wait by now stay', async () => {
  const { anna: carl } = await server.aPair()
  const send = async (): Promise<number> => {
    const job = { user_id: carl.id, day: '2026-12-08', pictures: '[]', state: 'success' as const }
    await server.services.db.insertInto('screenshot_job').values(job).execute()
    return (await outcome(carl)).data.id
  }
  const save = async (request: string, job_id: number, amount = 100) => {
    const headers = { 'X-Request-ID': request }
    return (await carl.send('POST', '/api/flow_batch', { list: [aBill({ amount })], job_id }, headers)).code
  }
  const old = await send()
  expect(await save('one window', old)).toBe(200)
  const waiting = await send()
  expect(await save('other window', old)).toBe(screenshotsAreGone)
  expect(await save('one window', old, 150)).toBe(200)
  await carl.send('DELETE', `/api/flow_ocr?id=${old}`)
  expect((await outcome(carl)).data.id).toBe(waiting)
  expect((await billsIn(carl)).map(({ amount }) => amount)).toEqual([150])
  await carl.send('DELETE', `/api/flow_ocr?id=${waiting}`)
  expect((await outcome(carl)).data.status).toBe('none')
})

test('without the library only the reading is refused', async () => {
  const isThere = vi.spyOn(jobs, 'canReadPictures').mockReturnValue(false)
  expect(await readAll([uploaded('bank')])).toMatchObject({ code: 400, msg: '这台服务器没有安装截图识别' })
  expect((await outcome()).data.status).toBe('none')
  isThere.mockRestore()
})

test.each([
  ['another address', () => ['https://example.com/files/bank.png']],
  ['a file beside the uploads', () => [`${server.address}/files/..%2fbook.db`]],
  ['a picture that is gone', () => [`${server.address}/files/gone.png`]],
  ['too many pictures', () => Array(6).fill(uploaded('bank'))],
])('%s is refused', async (_, addresses) => {
  vi.spyOn(jobs, 'canReadPictures').mockReturnValue(true)
  expect((await readAll(addresses())).code).toBe(400)
  expect((await outcome()).data.status).toBe('none')
  vi.restoreAllMocks()
})

test('whoever has no partner reads and saves nothing', async () => {
  vi.spyOn(jobs, 'canReadPictures').mockReturnValue(true)
  const carl = await server.aPerson()
  expect((await readAll([uploaded('bank')], carl)).code).toBe(400)
  expect((await carl.send('POST', '/api/flow_batch', { list: [aBill()] })).code).toBe(400)
  expect([(await outcome(carl)).data.status, (await carl.send('DELETE', '/api/flow_ocr')).code]).toEqual([
    'none',
    200,
  ])
  vi.restoreAllMocks()
})

test('all tries of one import book every bill once, as the last one has it', async () => {
  const headers = { 'X-Request-ID': 'import-1' }
  const save = (...list: object[]) => anna.send('POST', '/api/flow_batch', { list }, headers)
  const bills = [aBill({ amount: 100, flow_time: null }), aBill({ amount: 200, amount_user: anna.id })]
  await Promise.all([save(...bills), save(...bills)])
  expect((await billsIn(ben)).map(({ amount }) => amount).toSorted()).toEqual([100, 200])
  // Nobody has entered them by hand.
  expect((await ben.send('GET', '/api/flow/card')).data).toMatchObject({ flow_id: 0 })
  const ids = async () => (await billsIn(ben)).map(({ id }) => id).toSorted()
  const before = await ids()
  await save(aBill({ amount: 150 }), aBill({ amount: 200 }))
  expect(await ids()).toEqual(before)
  const [first] = await billsIn(ben)
  expect((await billsIn(ben)).map(({ amount }) => amount).toSorted()).toEqual([150, 200])

  await ben.send('PUT', `/api/flows/${first?.id}`, aBill({ amount: 999 }))
  expect((await save(aBill({ amount: 1 }))).code).toBe(400)
  // What the partner has deleted doesn't come back either.
  await anna.send('PUT', `/api/flows/${first?.id}`, aBill({ amount: 150 }))
  await ben.send('DELETE', `/api/flows/${first?.id}`)
  expect((await save(...bills)).code).toBe(400)
  for (const wrong of [[], [aBill(), aBill({ amount_user: 987 })], [aBill({ date: '2026-02-31' })]])
    expect((await anna.send('POST', '/api/flow_batch', { list: wrong })).code).toBe(400)
  expect(await billsIn(anna)).toHaveLength(1)
})
