import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.twoPeople())
})

const openLink = (phone: Phone, link: string) => phone.tellApp({ type: 'link', link })

/** The app starts by a tap on a link elsewhere. */
async function startWithLink(phone: Phone, link: string): Promise<void> {
  await phone.page.evaluate((link) => {
    localStorage.setItem('host.panel/heldLink', JSON.stringify(link))
  }, link)
  await phone.open()
}

test('without a partner every link leads to the matching page', async () => {
  await openLink(anna, 'fenmo://bill_detail?id=1')
  await anna.page.getByLabel('对方匹配码').waitFor()
  await anna.page.goBack()
  const code = await ben.openMatching()
  await anna.openMatching()
  await anna.typePartnerCode(code)
  await anna.tap('确认匹配')
  for (const phone of [anna, ben]) await phone.cardGuide.click()
})

test('a link that starts the app waits for the home page, and a new bill never replaces an old one', async () => {
  await anna.addBill({ category: '餐饮', amount: '12', remark: '早饭' })
  await startWithLink(
    anna,
    `fenmo://autosave?money=7.5&type=0&amountTypeId=x&billID=1&remark=${encodeURIComponent('午饭')}`,
  )
  await anna.button('保存').waitFor()
  expect(await anna.page.getByLabel('金额').textContent()).toBe('¥7.5')
  await anna.tap('餐饮')
  await anna.tap('保存')
  await anna.bill('午饭').waitFor()
  await anna.bill('早饭').filter({ hasText: '-¥12.00' }).waitFor()
})

test('each kind of link opens its page with its arguments', async () => {
  await openLink(anna, 'fenmo://bill_detail?id=1')
  await anna.button('记一笔').waitFor({ state: 'hidden' })
  await anna.sees(/早饭/)
  await anna.page.goBack()
  await openLink(anna, 'fenmo://appwidget?typeId=1&typeName=%E9%A4%90%E9%A5%AE&flowType=expense')
  await anna.button('保存').waitFor()
  await anna.page.goBack()
  await openLink(anna, 'fenmo://appwidget?widgetId=1&size=middle')
  await anna.page.getByRole('tab', { name: '中组件', selected: true }).waitFor()
  await anna.page.goBack()
  await openLink(anna, 'fenmo://home?tab=4')
  await anna.page.getByRole('main', { name: '我的' }).waitFor()
})

/** In a shop, as the host panel plays it. */
async function pay(phone: Phone): Promise<void> {
  const panel = await phone.page.context().newPage()
  await panel.goto(`${phone.address}/host.html`)
  await panel.getByText('Automatic bookkeeping', { exact: true }).click()
  await panel.getByRole('button', { name: /^Pay/ }).click()
  await panel.close()
}

test('an Android phone with its service on fills in a bill after a payment', async () => {
  await anna.setHost('device.brand', 'Xiaomi')
  await anna.tap('自动记账')
  const isOn = anna.page.getByRole('switch', { name: '开始自动记账' })
  await isOn.click()
  await anna.sees('请先打开一下无障碍服务～')
  await anna.tap('去开启')
  await anna.page.getByRole('switch', { name: '啾朵口袋' }).click()
  await anna.tap('返回啾朵口袋')
  await anna.button('已开启').waitFor()
  await isOn.click()
  expect(await isOn.getAttribute('aria-checked')).toBe('true')

  await pay(anna)
  await anna.button('保存').waitFor()
  await anna.page.waitForTimeout(350)
  await anna.tap('保存')
  await ben.bill('幸福面馆').getByText('-¥28.50').waitFor()
})

test('an iPhone does so once it has the shortcut', async () => {
  await ben.setHost('device.os', 'ios')
  await ben.tap('我的')
  await ben.tap('自动记账')
  await ben.tap('下一步')
  await ben.sees('请先添加快捷指令')
  await ben.tap('去添加快捷指令')
  await ben.page.getByRole('switch').click()
  await ben.tap('返回啾朵口袋')
  await ben.tap('下一步')
  await ben.sees('方法1：通过轻触手机背部两下触发')
  await ben.tap('完成设置')

  await pay(ben)
  await ben.button('保存').waitFor()
  await ben.page.waitForTimeout(350)
  await ben.tap('保存')
  await ben.tap('首页')
  await soon(async () => expect(await ben.bill('幸福面馆').count()).toBe(2))
})

test('a file that another app shares comes to the import page', async () => {
  const panel = await anna.page.context().newPage()
  await panel.goto(`${anna.address}/host.html`)
  await panel.getByText('Links from outside').click()
  const file = { name: '账单.csv', mimeType: 'text/csv', buffer: Buffer.from('a,b') }
  await panel.getByLabel('Share a file').setInputFiles(file)
  await anna.sees('账单.csv')
  await panel.close()
})

const largest = 50 * 1024 * 1024

test('a picture of just the largest size shows in the other window, one byte more is too large', async () => {
  const address = await anna.upload('photo.png', largest)
  const width = await ben.page.evaluate(async (address) => {
    const image = new Image()
    image.src = address
    await image.decode()
    return image.naturalWidth
  }, address)
  expect(width).toBe(1)
  expect(await anna.upload('photo.png', largest + 1)).toBe('上传文件大小超过最大限制')
})

test('an uploaded page is a download and runs nothing', async () => {
  const address = await anna.upload('page.html', 100)
  const page = await ben.page.context().newPage()
  const download = page.waitForEvent('download')
  await page.goto(address).catch(() => {})
  expect((await download).url()).toBe(address)
  await page.close()
})

test('an upload without a proper answer ends with words', async () => {
  await anna.page.route('**/files/**', (route) => route.fulfill({ status: 502, body: '<html>' }))
  expect(await anna.upload('photo.png', 100)).toMatch(/未知错误/)
  await anna.page.unroute('**/files/**')

  // The server takes no more than a part of it, however quick the phone is.
  const isSending = new Promise<void>((sends) =>
    anna.page.route('**/files/**', async (route) => {
      world.holdServer(true)
      await route.continue()
      sends()
    }),
  )
  const breakOff = () => isSending.then(() => world.killServer())
  expect(await anna.upload('photo.png', largest, breakOff)).toBe('网络连接中断')
  await world.startServer()
})
