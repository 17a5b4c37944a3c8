import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
  await anna.addBill({ category: '餐饮', amount: '10', remark: '早饭' })
  await anna.addBill({ category: '餐饮', amount: '20', owner: '对方', remark: '午饭' })
  await anna.addBill({ category: '餐饮', amount: '30', owner: '共同', remark: '晚饭' })
  for (const phone of [anna, ben]) await phone.bill('晚饭').waitFor()
})

const row = (phone: Phone, title: string) => phone.page.getByRole('button', { name: new RegExp(`^${title}`) })

/** Today, unless a wheel is turned first. */
async function pickDay(phone: Phone, title: string, turn = async () => {}): Promise<void> {
  await row(phone, title).click()
  await turn()
  await phone.answer('确定')
}

async function openClearing(phone: Phone): Promise<void> {
  await phone.openLocation('/bill/clear')
  await pickDay(phone, '开始时间', () => phone.turnWheel('日', 1))
  await pickDay(phone, '结束时间')
}

test('one side of a month is cleared for both, and the account has its money again', async () => {
  const db = await world.database()
  const owner = await db
    .selectFrom('bill')
    .select('owner_id')
    .where('remark', '=', '午饭')
    .executeTakeFirstOrThrow()
  const account = {
    name: '钱包',
    icon: '',
    type_name: '现金',
    opening_balance: 10_000,
    sort: 1,
    user_id: owner.owner_id ?? 0,
  }
  const { id } = await db.insertInto('asset').values(account).returning('id').executeTakeFirstOrThrow()
  await db.updateTable('bill').set({ asset_id: id }).where('remark', '=', '午饭').execute()
  await ben.openLocation('/asset')
  await row(ben, '钱包 ¥80.00').waitFor()

  await openClearing(anna)
  await anna.tap('对方')
  await anna.tap('开始清除')
  await anna.answer('确定')
  await anna.sees('成功清除1条流水')
  await row(ben, '钱包 ¥100.00').waitFor()
  for (const phone of [anna, ben]) {
    await phone.tap('返回')
    await phone.bill('午饭').waitFor({ state: 'detached' })
    await expect.poll(() => phone.bill(/早饭|晚饭/).count()).toBe(2)
  }
})

test('a period is a spreadsheet in another app', async () => {
  await anna.openLocation('/export')
  const download = anna.page.waitForEvent('download')
  await anna.tap('导出')
  await anna.page.getByRole('link', { name: /^下载/ }).click()
  const file = await readFile(await (await download).path(), 'utf8')
  expect(file).toMatch(/^\ufeff时间,收支类型,类别,金额,归属,账户,备注,/)
  const day = formatDate(new Date())
  expect(file).toMatch(new RegExp(`^${day} \\d\\d:\\d\\d,支出,餐饮,30.00,共同,,晚饭,`, 'm'))
  expect(file.trimEnd().split('\r\n')).toHaveLength(3)

  await anna.setHost('nextFileShareFails', true)
  await anna.tap('导出')
  await anna.sees('导出失败~')
  await pickDay(anna, '开始时间', () => anna.turnWheel('年', 2022))
  await pickDay(anna, '结束时间', () => anna.turnWheel('年', 2023))
  await anna.tap('导出')
  await anna.sees('所选日期范围无可导出数据')
  await anna.tap('返回')
})

test('once the partner has gone nothing is cleared', async () => {
  await ben.addBill({ category: '餐饮', amount: '40', remark: '夜宵' })
  await anna.bill('夜宵').waitFor()
  await openClearing(anna)
  await ben.openLocation('/mine/safe')
  await ben.tap('解除匹配')
  await ben.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  // Until anna's phone knows, it still asks whether to clear.
  await Promise.all([anna.sees('你们的匹配已解除'), ben.sees('解除匹配成功'), ben.tap('确认解除匹配')])
  for (const target of ['对方', '所有']) {
    await anna.tap(target)
    await anna.tap('开始清除')
    await anna.sees('请先进行匹配')
    await anna.page.getByText('请先进行匹配').waitFor({ state: 'detached' })
  }
  await anna.tap('返回')
})

test('the bills of an earlier partnership come along to the next one, once', async () => {
  const cleo = await world.phone('cleo')
  await cleo.signUp('13800000003', '小克')
  const code = await cleo.openMatching()
  await anna.openMatching()
  await anna.typePartnerCode(code)
  await anna.tap('确认匹配')
  for (const phone of [anna, cleo]) await phone.seesHome()
  world.runCommand('sample', 'earlier-partners', '13800000001')
  await anna.openLocation('/history')
  await anna.sees('你一共有3段匹配历史记录')
  await anna.sees('共检测到1笔流水')
  await row(anna, '账单范围：自己').first().click()
  await anna.answer('对方')
  for (const outcome of ['导入成功', '这些账单已经在账本里啦']) {
    await anna.tap('导入数据')
    await anna.answer('开始导入')
    await anna.sees(outcome)
    await anna.page.getByText(outcome).waitFor({ state: 'detached' })
  }
  await cleo.bill(/夜宵.*小克 支出/).waitFor()
  expect(await cleo.figure('支出')).toBe('¥40.00')
})
