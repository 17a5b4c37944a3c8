import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

const question = '今天的钱包是什么状态呢？'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
  await anna.addBill({ category: '餐饮', amount: '12', remark: '早饭' })
  await anna.addBill({ category: '交通', amount: '4', remark: '地铁' })
  for (const number of ['13800000001', '13800000002'])
    world.runCommand('sample', 'home-page', number, 'classic')
})

const note = (phone: Phone) => phone.page.getByRole('textbox', { name: '状态记录' })
const bill = (phone: Phone, name: string) =>
  phone.page.getByRole('region', { name: '关联流水' }).getByRole('article').filter({ hasText: name })

/** A wallet in the calendar, such as "Ta的钱包 瘪了". */
const wallet = (phone: Phone, text: string) =>
  phone.page.getByRole('button', { name: new RegExp(`日 ${text}`) })

async function todaysCell(phone: Phone) {
  await phone.openLocation('/journals_calendar')
  const day = await phone.page.evaluate(() => `${new Date().getMonth() + 1}月${new Date().getDate()}日`)
  return phone.page.getByRole('button', { name: new RegExp(`^${day} 我的钱包`) })
}

/** It may lie in another month, which has to come first. */
async function reachYesterday(phone: Phone) {
  await (await todaysCell(phone)).press('ArrowLeft')
  await phone.page.locator('[data-day]:focus:not([aria-label*="加载中"])').waitFor()
}

test("one says how the wallet is, and the other's home page tells it by itself", async () => {
  await anna.tap(question)
  await anna.answer('鼓鼓的')
  await note(anna).fill('发工资啦')
  for (const name of ['早饭', '地铁']) await anna.tap(`关联 ${name}`)
  await anna.tap('完成打卡')
  await anna.sees('打卡状态成功')
  await anna.button('我：鼓鼓的').waitFor()
  await ben.button('Ta：鼓鼓的').waitFor()

  await ben.tap('钱包状态')
  await wallet(ben, 'Ta的钱包 鼓鼓的').click()
  await soon(async () => expect(await note(ben).inputValue()).toBe('发工资啦'))
  for (const name of ['早饭', '地铁']) await bill(ben, name).waitFor()
  expect([await note(ben).isEditable(), await ben.button('保存打卡').count()]).toEqual([false, 0])
})

test('a linked bill follows its detail, where a comment of the other one takes no words away', async () => {
  await anna.tap('我：鼓鼓的')
  await bill(anna, '早饭').getByText('早饭').click()
  const detail = anna.screen('账单详情')
  await detail.getByRole('button', { name: '写评论' }).click()
  const field = anna.page.getByRole('textbox', { name: '说点什么吧' })
  await field.fill('今天的油条')
  await bill(ben, '早饭').getByText('早饭').click()
  await ben.screen('账单详情').getByRole('button', { name: '写评论' }).click()
  await ben.page.getByRole('textbox', { name: '说点什么吧' }).fill('真香')
  await ben.page.keyboard.press('Enter')
  await detail.getByText('真香').waitFor()
  expect(await field.inputValue()).toBe('今天的油条')
  await anna.tapBeside()

  await anna.tap('更多操作')
  await anna.answer('编辑')
  await anna.tap('清空')
  await anna.tap('9')
  await anna.tap('保存')
  await anna.tap('返回')
  await bill(anna, '早饭').getByText('-¥9.00').waitFor()
  await bill(anna, '早饭').getByText('早饭').click()
  await anna.tap('更多操作')
  await anna.answer('删除')
  await anna.answer('确定完成')
  await bill(anna, '早饭').waitFor({ state: 'detached' })
  await bill(anna, '地铁').waitFor()
  // The entry itself is as it was: nothing is asked.
  await anna.tap('返回')
  await anna.button('我：鼓鼓的').waitFor()
})

test('a check-in that was left half-written is offered until it is saved, and keeps its day', async () => {
  await reachYesterday(anna)
  await anna.page.keyboard.press('Enter')
  await anna.answer('瘪了')
  await note(anna).fill('昨天忘了写')
  await anna.tap('返回')
  await anna.answer('确认')
  await anna.sees('草稿保存成功')

  await anna.open()
  await anna.tap('我：鼓鼓的')
  await anna.sees('是否使用草稿')
  await anna.tapBeside()
  await anna.tap('我：鼓鼓的')
  await anna.answer('继续编辑')
  await soon(async () => expect(await note(anna).inputValue()).toBe('昨天忘了写'))
  await anna.tap('更换钱包状态')
  await anna.answer('大出血')
  await anna.tap('保存打卡')
  await anna.sees('打卡状态成功')
  await reachYesterday(anna)
  await wallet(anna, '我的钱包 大出血').click()
  await soon(async () => expect(await note(anna).inputValue()).toBe('昨天忘了写'))
})

test('a finger turns the months', async () => {
  const cell = await todaysCell(anna)
  await cell.waitFor()
  const session = await anna.page.context().newCDPSession(anna.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: x ? [{ x, y: 400 }] : [] })
  // A page takes no touch in its first moment.
  await soon(async () => {
    await touch('touchStart', 150)
    for (const x of [170, 210, 250, 300]) await touch('touchMove', x)
    await touch('touchEnd')
    expect(await cell.count()).toBe(0)
  })
})

test('without the server nothing is written into an unknown day, and no word gets lost', async () => {
  await ben.openLocation('/home')
  await ben.tap('Ta：鼓鼓的')
  await ben.answer('刚刚好')
  await note(ben).fill('省下了一顿外卖')
  const cell = await todaysCell(anna)
  await cell.waitFor()
  await world.killServer()
  await ben.tap('完成打卡')
  await ben.sees('请检查网络连接~')
  await cell.click()
  await anna.sees('加载失败')
  expect(await note(anna).count()).toBe(0)

  await world.startServer()
  await soon(async () => expect(await note(anna).inputValue()).toBe('发工资啦'))
  expect(await note(ben).inputValue()).toBe('省下了一顿外卖')
  await ben.tap('完成打卡')
  await ben.button('我：刚刚好，Ta：鼓鼓的').waitFor()
})
