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
  await anna.openLocation('/import')
})

const page = (name: string) => anna.page.getByRole('main', { name })

interface ChosenFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** In place of the one that is there. */
async function chooseFile(file: string | ChosenFile, source: string): Promise<void> {
  const old = anna.button('取消选择')
  if (await old.isVisible()) await old.click()
  await anna.chooseFiles(() => anna.tap('文件导入'), file)
  await old.waitFor()
  await anna.button(source).click()
}

const aFile = (...lines: string[]): ChosenFile => ({
  name: '账单.csv',
  mimeType: 'text/csv',
  buffer: Buffer.from(['日期,类型,分类,金额,备注', ...lines].join('\n')),
})
const today = formatDate(new Date())

test.each([
  ['微信', 'wechat.xlsx', '支出6笔，共计231.30元；收入2笔，共计288.88元'],
  ['支付宝', 'alipay.csv', '支出5笔，共计459.90元；收入1笔，共计36.20元'],
  ['鲨鱼记账', 'shark.csv', '支出4笔，共计3426.40元；收入1笔，共计600.00元'],
  ['喵喵记账', 'miaomiao.xlsx', '支出3笔，共计69.50元；收入1笔，共计66.66元'],
  ['随手记', 'suishouji.xls', '支出3笔，共计292.90元；收入2笔，共计12812.34元'],
  ['啾朵口袋', 'tumo.csv', '支出3笔，共计145.30元；收入1笔，共计1000.00元'],
])('a file of %s shows what is in it, and saves nothing by itself', async (source, name, sums) => {
  await chooseFile(`samples/bills/${name}`, source)
  await anna.tap('开始导入')
  await anna.sees(`本次账单导入${sums}`)
  await anna.page.goBack()
  await anna.answer('确认')
  await anna.sees(name)
})

test('a file that is too large is refused, and stays chosen', async () => {
  await chooseFile({ ...aFile(), buffer: Buffer.alloc(10 * 1024 * 1024, 'a') }, '微信')
  await anna.tap('开始导入')
  await anna.sees('账单文件不能超过2MB')
  await anna.sees('账单.csv')
})

test('what was checked stands in the month of both, also when the first answer got lost', async () => {
  const lines = ['午饭,餐饮,30', '打车,交通,20', '看错的,餐饮,99'].map((line) => line.split(','))
  const file = aFile(
    ...lines.map(([remark, category, amount]) => `${today} 12:00,支出,${category},${amount},${remark}`),
  )
  await chooseFile(file, '鲨鱼记账')
  await anna.tap('开始导入')
  const list = page('账单导入列表')
  await list.getByRole('button', { name: /^看错的/ }).click()

  await anna.tap('编辑 打车')
  await anna.page.getByRole('button', { name: new RegExp(`^${today}`) }).click()
  const isFirst = today.endsWith('01')
  await anna.page.getByRole('spinbutton', { name: '日' }).press(isFirst ? 'ArrowDown' : 'Home')
  await anna.answer('确定')
  await anna.tap('保存')
  await list
    .getByRole('heading', { name: `${today.slice(0, 8).replaceAll('-', '.')}${isFirst ? '02' : '01'}` })
    .waitFor()

  const listenAgain = await anna.loseAnswers('/api/flows/import/batch')
  await anna.tap('导入')
  await anna.sees('失败了,再试一次吧')
  await listenAgain()
  await anna.tap('编辑 午饭')
  await anna.tap('清空')
  for (const key of '35') await anna.button(key).click()
  await anna.tap('保存')
  await world.tapImpatiently(anna, '导入')
  await anna.seesHome()
  for (const phone of [anna, ben]) {
    await phone.bill('午饭').getByText('-¥35.00').waitFor()
    await phone.bill('打车').getByText('-¥20.00').waitFor()
    const days = phone.page.getByRole('main', { name: '首页' }).getByRole('article')
    await expect.poll(() => days.count()).toBe(2)
  }
})

test('a file from another app leads back to the import page, which names it', async () => {
  await anna.openLocation('/import')
  await anna.tap('微信/qq导入')
  await page('分享导入教程').waitFor()
  const panel = await anna.page.context().newPage()
  await panel.goto(`${anna.address}/host.html`)
  await panel.getByText('Links from outside').click()
  await panel.getByLabel('Share a file').setInputFiles({ ...aFile(), name: '来自聊天.csv' })
  await page('账单导入').getByText('来自聊天.csv').waitFor()
  await panel.close()
})
