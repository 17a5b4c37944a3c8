import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

const noAnswer = '请检查网络连接~'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.twoPeople())
})

/** Does something whose answer is lost, and then once more. */
async function twice(path: string, first: () => Promise<void>, second = first): Promise<void> {
  const listenAgain = await anna.loseAnswers(path)
  await first()
  await anna.sees(noAnswer)
  await listenAgain()
  await second()
}

const bothSee = async (text: string, count: number) => {
  for (const phone of [anna, ben]) await expect.poll(() => phone.bill(text).count()).toBe(count)
}

test('a match has happened although its answer never came', async () => {
  const code = await ben.openMatching()
  await anna.openMatching()
  await anna.typePartnerCode(code)
  await twice('/api/match', () => anna.answer('确认匹配'))
  for (const phone of [anna, ben]) await phone.cardGuide.click()
})

test('a new bill is there once, and stays as the partner has corrected it', async () => {
  await anna.startBill()
  await anna.fillBill({ category: '餐饮', amount: '50', remark: '午饭' })
  await twice(
    '/api/flows',
    () => anna.tap('保存'),
    async () => {
      await ben.bill('午饭').click()
      await ben.tap('更多操作')
      await ben.answer('编辑')
      await ben.tap('清空')
      await ben.button('5').click()
      await ben.tap('保存')
      await ben.page.getByRole('main', { name: '账单详情' }).getByText('¥5.00').first().waitFor()
      await ben.tap('返回')
      await anna.tap('保存')
    },
  )
  await anna.seesHome()
  await bothSee('午饭', 1)
  for (const phone of [anna, ben]) await phone.bill('午饭').getByText('-¥5.00').waitFor()
})

test('a comment that never left needs no second typing; one whose answer was lost stands there, and the next beside it', async () => {
  await anna.bill('午饭').click()
  const page = anna.page.getByRole('main', { name: '账单详情' })
  const field = anna.page.getByRole('textbox', { name: '说点什么吧' })
  const write = async (text: string, kept = '') => {
    await anna.tap('写评论')
    expect(await field.inputValue()).toBe(kept)
    await field.fill(text)
    await field.press('Enter')
  }
  const comments = '**/api/flows/comment*'
  await anna.page.route(comments, (route) => route.abort())
  await write('好吃吗')
  await anna.sees(noAnswer)
  await anna.page.getByText(noAnswer).waitFor({ state: 'detached' })
  await anna.page.unroute(comments)
  await twice(
    '/api/flows/comment',
    () => write('好吃吗', '好吃吗'),
    async () => {
      await page.getByText('（共1条）').waitFor()
      await write('明天还去')
    },
  )
  await page.getByText('（共2条）').waitFor()
  await anna.tap('返回')
})

test('a deleted bill is gone on both phones, also without an answer', async () => {
  const listenAgain = await anna.loseAnswers('/api/flows')
  await anna.swipeToDelete('午饭')
  await anna.answer('确定完成')
  await anna.sees(noAnswer)
  await bothSee('午饭', 0)
  await listenAgain()
})

test('a scheduled bill is made once, and books once', async () => {
  await anna.openLocation('/timer_bill')
  await anna.tap('创建定时记账')
  await anna.page.getByRole('button', { name: /^类别/ }).click()
  await anna.tap('水果')
  await anna.tap('确定')
  await anna.page.getByRole('button', { name: /^金额/ }).click()
  await anna.tap('8')
  await anna.tap('确认')
  await twice('/api/regular', () => anna.answer('保存'))
  const rules = anna.page.getByRole('region', { name: '进行中' }).getByRole('button', { name: /支出-水果/ })
  await rules.getByText('-¥8.00').waitFor()
  expect(await rules.count()).toBe(1)
  await anna.tap('返回')
  await bothSee('水果', 1)
})

test('a partnership has ended although the answer never came', async () => {
  const listenAgain = await anna.loseAnswers('/api/match')
  await anna.tap('我的')
  await anna.tap('账号管理')
  await anna.tap('解除匹配')
  await anna.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await anna.tap('确认解除匹配')
  await anna.sees('你们的匹配已解除')
  await anna.button('解除匹配').waitFor({ state: 'detached' })
  await listenAgain()
})
