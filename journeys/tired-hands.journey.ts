import { expect, test } from 'vitest'
import { formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'

let anna: Phone

inOneWorld(async (world) => {
  ;({ anna } = await world.samplePair())
})

const page = (name: string) => anna.page.getByRole('main', { name })

/** What a second tap would have opened has had the time to come. */
const settle = () => anna.page.waitForTimeout(800)

test('whoever taps 保存 twice in a corrected bill of a file books none of the others, also after a new start', async () => {
  await anna.openLocation('/import')
  const lines = ['午饭', '打车', '电影'].map(
    (remark) => `${formatDate(new Date())} 12:00,支出,餐饮,30,${remark}`,
  )
  const buffer = Buffer.from(['日期,类型,分类,金额,备注', ...lines].join('\n'))
  const file = { name: '账单.csv', mimeType: 'text/csv', buffer }
  await anna.chooseFiles(() => anna.tap('文件导入'), file)
  await anna.tap('鲨鱼记账')
  await anna.tap('开始导入')
  await anna.tap('编辑 午饭')
  await anna.tap('清空')
  await anna.button('9').click()
  await anna.tapTwice(anna.button('保存'), 380)
  await settle()
  const corrected = page('账单导入列表').getByText('-¥9.00')
  await corrected.waitFor()

  await anna.open()
  await anna.seesHome()
  await anna.openLocation('/import')
  await anna.answer('继续')
  await corrected.waitFor()
  await anna.openLocation('/home')
})

test('whoever taps the bin of a bill in the chat twice still reads the question', async () => {
  await anna.openLocation('/butler/butler_v2')
  const bin = anna.button('删除账单').last()
  await bin.waitFor()
  // As high as the question's buttons will be.
  const { y = 0, height = 0 } = (await bin.boundingBox()) ?? {}
  await anna.page.mouse.move(187, 400)
  await anna.page.mouse.wheel(0, y + height / 2 - 425)
  await anna.page.waitForTimeout(500)
  await anna.tapTwice(bin, 400)
  await settle()
  await anna.answer('取消')
  await anna.openLocation('/home')
})

test('whoever taps 保存 twice on the keypad of a wish has yet to save the wish', async () => {
  await anna.openPond()
  await anna.tap('许个心愿')
  await anna.page.getByLabel('心愿的名称是？').fill('去看海')
  await anna.field('大概会花费多少金额？').click()
  await anna.button('5').click()
  await anna.tapTwice(anna.page.getByRole('dialog').getByRole('button', { name: '保存' }), 350)
  await settle()
  await page('创建心愿').getByText('¥5').waitFor()
  await anna.openLocation('/home')
})

test('whoever taps 保存 twice in a bill stands on the home page, as after two taps on the way back', async () => {
  const home = anna.page.getByRole('main', { name: '首页' })
  await anna.startBill()
  await anna.fillBill({ category: '餐饮', amount: '1' })
  await anna.tapTwice(anna.button('保存'), 400)
  await settle()
  await home.waitFor()

  await anna.openLocation('/mine/currency')
  await anna.tapTwice(anna.button('返回'), 380)
  await settle()
  await home.getByRole('heading', { name: '我们的口袋' }).waitFor()
})

test('what was typed and not sent stands there again, also when the phone has ended the app', async () => {
  const comment = anna.page.getByRole('textbox', { name: '说点什么吧' })
  const writeComment = () => anna.screen('账单详情').getByRole('button', { name: '写评论' }).click()
  const putAside = async () => {
    await anna.tapBeside()
    await comment.waitFor({ state: 'detached' })
  }
  await anna.addBill({ category: '餐饮', amount: '12', remark: '早饭' })
  await anna.bill('早饭').first().click()
  await writeComment()
  await comment.fill('油条真香')
  await putAside()
  await writeComment()
  await expect.poll(() => comment.inputValue()).toBe('油条真香')
  await putAside()

  const report = anna.page.getByLabel('请输入详细描述')
  const message = anna.page.getByRole('textbox', { name: '消息' })
  await anna.openLocation('/sop_home/sop_bug_main')
  await report.fill('打开报表就闪退')
  await anna.openLocation('/butler/butler_v2')
  await message.fill('打车花了')

  await anna.open()
  await anna.seesHome()
  await anna.openLocation('/butler/butler_v2')
  await expect.poll(() => message.inputValue()).toBe('打车花了')
  await anna.openLocation('/sop_home/sop_bug_main')
  await expect.poll(() => report.inputValue()).toBe('打开报表就闪退')
})
