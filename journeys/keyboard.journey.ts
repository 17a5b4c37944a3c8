import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone

inOneWorld(async (started) => {
  world = started
  world.runCommand('sample')
  anna = await world.phone('anna')
})

/** What a screen reader says of the thing that has the focus: its kind, and its name with its value. */
async function focused(): Promise<string> {
  const focus = anna.page.locator(':focus')
  // What had it may go at that moment, as a row does when its list comes anew.
  const tree = (await focus.count()) > 0 ? await focus.ariaSnapshot({ timeout: 1000 }).catch(() => '') : ''
  return tree.split('\n', 1)[0] ?? ''
}

/** 'main "记一笔"' */
const isOn = (thing: string) => soon(async () => expect(await focused()).toContain(thing))
const isTold = (text: string) =>
  anna.page.getByRole('status').filter({ hasText: text }).first().waitFor({ state: 'attached' })

/** By Tab alone, and no further than somebody would go. `name` is a pattern for its beginning. */
async function reach(name: string, most = 60, key = 'Tab'): Promise<void> {
  // Who waits for it has it before them: else the keys would pass it by while it is still on its way.
  const screen = anna.page.locator('#phone')
  await soon(async () => expect(await screen.ariaSnapshot()).toMatch(new RegExp(`"${name}`)))
  const passed: string[] = []
  while (passed.length < most) {
    await anna.page.keyboard.press(key)
    const stop = await focused()
    if (new RegExp(`"${name}`).test(stop)) return
    passed.push(stop)
  }
  throw new Error(`no way to "${name}", only to ${passed.join(', ')}`)
}

async function press(name: string, most?: number, key?: string): Promise<void> {
  await reach(name, most, key)
  await anna.page.keyboard.press('Enter')
}

async function type(text: string): Promise<void> {
  // A keypad takes no key in its first moment.
  await anna.page.waitForTimeout(400)
  await anna.page.keyboard.type(text)
  await anna.page.keyboard.press('Enter')
}

test('an enlarged page on a laptop shows the app, and it can be installed and linked to', async () => {
  const { page } = anna
  const browser = await page.context().newCDPSession(page)
  // As a browser tells it whose screen shrinks with the page.
  const laptop = { width: 900, height: 400, screenWidth: 911, screenHeight: 512 }
  await browser.send('Emulation.setDeviceMetricsOverride', {
    ...laptop,
    deviceScaleFactor: 1.5,
    mobile: false,
  })
  await page.locator('#phone[data-frame="window"]').waitFor()
  await browser.send('Emulation.clearDeviceMetricsOverride')
  await page.setViewportSize({ width: 375, height: 812 })

  expect(await browser.send('Page.getInstallabilityErrors')).toEqual({ installabilityErrors: [] })
  const preview = await page.locator('meta[property="og:image"]').getAttribute('content')
  expect(preview).toMatch(new RegExp(`^${anna.address}/`))
  expect(
    (await fetch(preview?.replace('anna.localhost', '127.0.0.1') ?? '')).headers.get('Content-Type'),
  ).toBe('image/jpeg')
})

test('somebody signs in without a touch', async () => {
  await isOn('隐私政策')
  await press('同意')
  await press('开始体验')
  await anna.button('获取验证码').waitFor()
  await reach('手机号')
  await anna.page.keyboard.type('13800000001')
  await reach('阅读并同意')
  await anna.page.keyboard.press('Space')
  await press('获取验证码')
  const toast = anna.page.getByRole('status').getByText(/发送成功 \d{6}/)
  const code = (await toast.textContent())?.match(/\d{6}/)?.[0] ?? ''
  await reach('验证码')
  await type(code)
  await isOn('[往左滑动]')
  await anna.page.keyboard.press('Enter')
  await isOn('啾朵口袋')
})

test('a bill is entered, corrected, spoken of and deleted; each page says its name, and each step is told', async () => {
  await press('记一笔', 6)
  await isOn('main "记一笔"')
  await press('餐饮')
  await press('备注')
  await isOn('textbox "备注"')
  await type('煎饼')
  await isOn('备注 煎饼')
  await type('12.5')
  await isTold('已保存 餐饮 ¥12.50')

  await press('煎饼')
  await isOn('账单详情')
  await press('更多操作', 3)
  await isOn('dialog "更多操作"')
  await press('编辑', 3)
  await isOn('main "记一笔"')
  await press('清空')
  await type('13')
  await isTold('已保存 餐饮 ¥13.00')
  await isOn('button "更多操作"')

  await press('写评论', 3)
  await isOn('textbox')
  await type('真香')
  await anna.sees('评论成功')
  await isOn('button "写评论"')
  await press('更多操作')
  await isOn('dialog "更多操作"')
  await press('删除', 3)
  await isOn('确定要删除该条流水吗？')
  await press('确定完成', 3)
  await isTold('已删除')
  await isOn('啾朵口袋')
})

test('a budget is set, the butler answers, its bill is found; money is put into a plan, and an automatic saving can be ended', async () => {
  await press('预算管理')
  await isOn('main "预算管理"')
  await press('总预算', 10)
  await isOn('dialog')
  await type('2000')
  await isOn('总预算 ¥2000.00')
  await press('返回', 10)
  await isOn('button "预算管理"')

  await press('AI记账')
  await isOn('main "小管家聊天"')
  await reach('消息', 10)
  await type('咖啡19')
  await anna.page.getByRole('log').getByText('-¥19.00').last().waitFor()
  await press('返回', 10, 'Shift+Tab')
  // Its name tells how many messages wait.
  await isOn('button "AI记账')

  await press('搜索账单', 20, 'Shift+Tab')
  await isOn('textbox "关键字"')
  await type('咖啡')
  await isTold('支出')
  await press('返回')
  await isOn('button "搜索账单"')

  await press('攒钱', 10, 'Shift+Tab')
  await press('历史计划')
  await press('搬家')
  await isOn('main "搬家"')
  await press('.* 待存入')
  await isOn('dialog "存入金额"')
  await press('记录支付宝小荷包存入', 5)
  await isOn('待Ta存入')
  await press('返回', 20, 'Shift+Tab')
  await isOn('button "搬家')
  await press('我们的小金库', 20, 'Shift+Tab')
  await press('旅行基金')
  await isOn('main "小金库"')
  await press('删除奶茶钱')
  await isOn('dialog')
})
