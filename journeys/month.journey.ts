import { test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
})

const onBoth = (look: (phone: Phone) => Promise<unknown>) => Promise.all([anna, ben].map(look))
const page = (phone: Phone, name: string) =>
  phone.page.getByRole('main', { name }).filter({ visible: true }).last()
const showsSpent = (phone: Phone, amount: string) =>
  phone.page.locator('[data-figure="支出"]').getByText(amount, { exact: true }).waitFor()

const card = ({ page }: Phone, text: string) => page.getByRole('article').filter({ hasText: text })

async function write(phone: Phone, text: string): Promise<void> {
  await phone.page.getByRole('textbox', { name: '消息' }).fill(text)
  await phone.tap('发送')
}

async function typeAmount(phone: Phone, amount: string): Promise<void> {
  for (const key of amount) await phone.button(key).click()
}

test('the two agree on a budget, and each notes a bill', async () => {
  await anna.tap('预算管理')
  await anna.tap('设置我的月度预算>')
  await typeAmount(anna, '500')
  await anna.tap('保存')
  await anna.tap('返回')
  await anna.addBill({ category: '餐饮', amount: '30', remark: '早饭' })
  await ben.addBill({ category: '餐饮', amount: '20', owner: '共同', remark: '晚饭' })
  await onBoth((phone) => showsSpent(phone, '¥50.00'))
})

test('a rule books by itself, and a file brings what another app had', async () => {
  await ben.tap('定时记账')
  await ben.tap('创建定时记账')
  await ben.page.getByRole('button', { name: /^类别/ }).click()
  await ben.tap('交通')
  await ben.tap('确定')
  await ben.page.getByRole('button', { name: /^金额/ }).click()
  await ben.tap('8')
  await ben.tap('确认')
  await ben.page.getByRole('region', { name: '数字键盘' }).waitFor({ state: 'detached' })
  await ben.tap('保存')
  await ben.sees('-¥8.00')
  await ben.tap('返回')

  const today = await anna.page.evaluate(() => new Date().toLocaleDateString('sv'))
  const lines = ['日期,类型,分类,金额,备注', `${today} 12:00,支出,餐饮,25.5,午饭`]
  await anna.openLocation('/import')
  const file = { name: '账单.csv', mimeType: 'text/csv', buffer: Buffer.from(lines.join('\n')) }
  await anna.chooseFiles(() => anna.tap('文件导入'), file)
  await anna.tap('鲨鱼记账')
  await anna.tap('开始导入')
  await anna.tap('导入')
  await onBoth((phone) => showsSpent(phone, '¥83.50'))
})

test('what the butler is told stands in the book', async () => {
  world.runCommand('sample', 'butler', '13800000001', 'bear')
  // Its name tells how many messages wait.
  await ben.button(/^AI记账/).click()
  await ben.tap('去设置')
  for (const [label, name] of [
    ['小管家的昵称', '阿福'],
    ['小管家对我的称呼', '本本'],
    ['小管家对另一半的称呼', '安安'],
  ] as const)
    await ben.page.getByLabel(label).fill(name)
  await ben.tap('保存')
  await write(ben, '草莓 16.5元')
  await card(ben, '草莓').getByText('-¥16.50').waitFor()
  await ben.tap('返回')
  await onBoth((phone) => showsSpent(phone, '¥100.00'))
})

test('what the two save for a wish is counted, and is no expense', async () => {
  await anna.openPond()
  await anna.wish('一起去看海').click()
  await anna.answer('一起存钱实现')
  await anna.answer('开启计划')
  await ben.openPlans()
  await ben.plan('一起去看海', '去确认').click()
  await ben.answer('开启计划')
  for (const phone of [anna, ben]) {
    await phone.tap('开始存钱')
    await phone.page
      .getByRole('button', { name: /待(Ta)?存入/ })
      .first()
      .click()
    await phone.answer('记录其他账户存入')
  }
  await onBoth(async (phone) => {
    await phone.sees('已存入')
    await phone.tap('返回')
  })
})

test('home, month, budget, report and butler know the same sums', async () => {
  const sees = async (phone: Phone, name: string, ...amounts: string[]) => {
    const texts = amounts.map((amount) => page(phone, name).getByText(amount, { exact: true }))
    for (const text of texts) await text.filter({ visible: true }).first().waitFor()
  }
  await onBoth(async (phone) => {
    await phone.tap('首页')
    await showsSpent(phone, '¥100.00')
    await sees(phone, '首页', '¥444.50')

    await phone.tap('本月总览')
    await sees(phone, '月度总览', '¥100.00', '¥500.00')
    await phone.page.getByRole('tab', { name: '本月攒钱' }).click()
    await sees(phone, '月度总览', '¥20.00')
    await phone.tap('返回')

    await phone.tap('报表')
    await sees(phone, '报表', '¥100.00', '¥444.50')
    await phone.page.getByRole('tab', { name: '攒钱' }).click()
    await sees(phone, '报表', '¥20.00')
    await phone.tap('首页')
  })
  await anna.tap('预算管理')
  await sees(anna, '预算管理', '¥55.50', '¥444.50')
  await anna.tap('返回')

  await anna.page.getByRole('button', { name: /^AI记账/ }).click()
  await write(anna, '这个月花了多少？')
  const summary = card(anna, '本月记账小结')
  for (const sum of ['合计：¥100.00', '合计：¥20.00', '合计：¥55.50'])
    await summary.getByText(sum).first().waitFor()
})
