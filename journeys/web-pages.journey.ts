import type { FrameLocator, Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { toWebRoute } from '../app/core/webRoute'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone

inOneWorld(async (started) => {
  world = started
  anna = await world.phone('anna')
  await anna.signUp('13800000001', '安娜')
})
beforeEach(async () => {
  await anna.openLocation('/home')
  await anna.seesHome()
  await openStandIn()
})

/** The page that stands in for every web page of the maker. */
const standIn = (rest = '') => `http://localhost:${world.sitePort}/tumo_app/index.html${rest}`
const webRoute = (address: string) => `/web?path=${encodeURIComponent(address)}`

/** The web page on top. One that is leaving is hidden already. */
const webPage = (): FrameLocator =>
  anna.page.locator('[aria-hidden="false"] iframe[title="网页"]').contentFrame()

/** What has just come takes no touch, and a click into a frame doesn't wait for that by itself. */
const takesTouches = () => anna.page.waitForTimeout(400)

async function open(location: string): Promise<void> {
  await anna.openLocation(location)
  await webPage().getByRole('heading', { level: 1 }).waitFor()
  await takesTouches()
}

const openStandIn = (query = '') => open(webRoute(standIn()) + query)

/** Sends a message by its button on the stand-in page. */
async function send(type: string, params?: object): Promise<void> {
  if (params) await webPage().getByLabel(`${type} 的参数`).fill(JSON.stringify(params))
  await takesTouches()
  await webPage().getByRole('button', { name: type, exact: true }).click()
}

/** Sends a message from the page's own script. */
const post = (message: unknown) =>
  webPage()
    .locator('body')
    .evaluate(
      (_body, text) => {
        const page = window as unknown as { MxJsChannel: { postMessage(text: string): void } }
        page.MxJsChannel.postMessage(text)
      },
      typeof message === 'string' ? message : JSON.stringify(message),
    )

async function expectReply(type: string, reply: unknown): Promise<void> {
  const output = webPage().getByLabel(`${type} 的回复`)
  await soon(async () => expect(JSON.parse((await output.textContent()) ?? '')).toEqual(reply))
}

async function expectNoReply(type: string): Promise<void> {
  await anna.page.waitForTimeout(200)
  expect(await webPage().getByLabel(`${type} 的回复`).textContent()).toBe('已发送')
}

async function inPanel(act: (panel: Page) => Promise<void>): Promise<void> {
  const panel = await anna.page.context().newPage()
  await panel.goto(`${anna.address}/host.html`)
  await act(panel).finally(() => panel.close())
}

test('a web page learns who is signed in and what the phone is', async () => {
  const text = expect.stringMatching(/./)
  const replies: [type: string, reply: unknown][] = [
    ['getUserToken', { data: expect.stringMatching(/^[\w-]{20,}$/) }],
    ['getHttpBaseUrl', { data: anna.address }],
    ['getExtryData', { data: { cmgoBaseUrl: anna.address, uid: 1, friendUid: '' } }],
    ['getDeviceInfo', { data: expect.objectContaining({ os: 'android', deviceid: text }) }],
    ['judgeVersion', { isLower: true }],
    ['checkPushSwitchState', { isOpend: true, isDenyPermission: false }],
    ['requestPermission', {}],
    ['checklocationPermission', { isGrant: false, lat: null, lng: null }],
  ]
  for (const [type, reply] of replies) {
    await send(type)
    await expectReply(type, reply)
  }
})

test('a web page learns the place once the phone gives it away', async () => {
  await inPanel(async (panel) => {
    await panel.getByText('Permissions, album and position').click()
    await panel.getByLabel('Position').fill('31.23, 121.47')
    await panel.locator('label', { hasText: 'Location' }).locator('select').selectOption('granted')
  })
  await send('requestlocationPermission')
  await expectReply('requestlocationPermission', { isGrant: true, lat: 31.23, lng: 121.47 })
})

test('a web page uses the clipboard, tells something, and asks for a text', async () => {
  await send('setClipboard', { text: '一段文字', successMsg: '已经复制' })
  await anna.sees('已经复制')
  await send('getClipboard')
  await expectReply('getClipboard', { data: '一段文字' })
  await send('showToast', { text: '你好，啾朵' })
  await anna.sees('你好，啾朵')
  await expectReply('showToast', {})
  await send('showToast', {})
  await expectNoReply('showToast')

  await send('showKeyboard')
  await anna.page.getByRole('textbox', { name: '说点什么吧' }).fill('  ')
  await anna.tap('发送')
  await anna.page.getByRole('textbox', { name: '说点什么吧' }).fill('写给网页')
  await anna.tap('发送')
  await expectReply('showKeyboard', { msg: '写给网页' })

  const loading = anna.page.getByRole('progressbar', { name: 'loading...' })
  await post({ type: 'showLoading' })
  await loading.waitFor()
  await post({ type: 'dismissLoading', callback: 'onReply.dismissLoading' })
  await loading.waitFor({ state: 'detached' })
  await expectReply('dismissLoading', {})
})

test('a picture that a web page asks for is uploaded, and its address loads', async () => {
  const picture = await anna.page.screenshot()
  await send('selectImage')
  const photo = { name: 'photo.png', mimeType: 'image/png', buffer: picture }
  await anna.chooseFiles(() => anna.answer('下一步'), photo)
  await expectReply('selectImage', { url: expect.stringMatching(/^http/) })
  const { url } = JSON.parse((await webPage().getByLabel('selectImage 的回复').textContent()) ?? '')
  const kind = await anna.page.evaluate(async (url) => (await fetch(url)).headers.get('Content-Type'), url)
  expect(kind).toBe('image/png')
})

test('a web page opens pages of the app, and another app', async () => {
  const opened: [type: string, params: object | undefined, sees: string][] = [
    ['toPointDetailPage', undefined, '积分明细'],
    ['toActivityCommitRecordPage', { dataList: [{ title: '活动一' }] }, '活动一'],
  ]
  for (const [type, params, text] of opened) {
    await send(type, params)
    await anna.sees(text)
    await anna.page.goBack()
    await expectReply(type, {})
  }

  await send('toPointTaskHelper')
  await webPage().getByRole('heading', { name: '积分任务帮助' }).waitFor()
  await anna.tap('返回')

  await send('launchOutApp')
  await anna.sees('weixin://dl/chat')
  await anna.page.goBack()
  await expectReply('launchOutApp', { msg: 'success' })
  await send('launchOutApp', { url: 'javascript:alert(1)' })
  await expectReply('launchOutApp', { msg: '未找到应用' })
})

test('what the assistant and the butler lead to has a page, with a way back', async () => {
  await open(webRoute(standIn('?mxredirect=/housekeeper')))
  await anna.page.getByRole('progressbar').waitFor({ state: 'detached' })
  await webPage().getByRole('heading', { name: '安利活动' }).waitFor()
  await anna.page.goBack()
  await webPage().getByRole('heading', { name: '网页还在建造' }).waitFor()

  await open(webRoute(standIn('?mxredirect=/#/task_points')))
  await webPage().getByRole('button', { name: '积分明细' }).click()
  await anna.sees('近30天暂无积分明细')
  await anna.page.goBack()
  await takesTouches()
  await webPage().getByRole('button', { name: '返回' }).click()
  await webPage().getByRole('heading', { name: '网页还在建造' }).waitFor()
})

test('a web page plays videos for a reward, one at a time', async () => {
  const video = anna.page.getByRole('main', { name: '激励视频' })
  await send('toAdWatch')
  await video.getByText('已获得奖励').waitFor()
  await anna.tap('关闭广告')
  await expectReply('toAdWatch', { res: 1 })

  await post({ type: 'toAdWatch', callback: 'onReply.toAdWatch' })
  await post({ type: 'toAdWatch', callback: 'onReply.toAdWatch' })
  await expectReply('toAdWatch', { res: 0 })
  await video.getByText('已获得奖励').waitFor()
  await anna.tap('关闭广告')
  await expectReply('toAdWatch', { res: 1 })

  await anna.closeVideoEarly(() => send('toAdWatch'))
  await anna.sees('取消广告观看')
  await expectReply('toAdWatch', { res: 0 })

  await anna.setHost('rewardedAdLoadEnd', 'failure')
  await send('toAdWatch')
  await anna.sees('视频获取失败')
  await expectReply('toAdWatch', { res: 2 })

  await anna.setHost('rewardedAdLoadEnd', 'ad')
  await anna.setHost('rewardedAdLoadingTime', 20_000)
  await anna.page.clock.install()
  await send('toAdWatch')
  // Its time runs from the request on.
  await anna.page.getByRole('progressbar').waitFor()
  await anna.page.clock.fastForward(15_000)
  await anna.sees('失败')
  await expectReply('toAdWatch', { res: 0 })
  await anna.page.clock.fastForward(5000)
  await anna.page.waitForTimeout(500)
  expect(await video.count()).toBe(0)
  await anna.setHost('rewardedAdLoadingTime', 300)
})

test('links of a web page open in it, in another app, or nowhere', async () => {
  const tapLink = (name: string) => webPage().getByRole('link', { name }).click()
  await tapLink('没有应用能打开的链接')
  await anna.sees('未找到应用')
  await tapLink('打开另一个应用')
  await anna.sees('weixin://dl/chat')
  await anna.page.goBack()
  await tapLink('支付页面')
  await webPage().getByRole('heading', { name: '收银台' }).waitFor()
})

test('without a partner the point tasks lead to one', async () => {
  await send('toAIChatPage')
  await anna.sees('请先匹配用户')
  await expectNoReply('toAIChatPage')
  await send('pointTaskTodo', { redirect: 7 })
  await expectNoReply('pointTaskTodo')
  await send('pointTaskTodo', { redirect: 1 })
  await anna.page.getByTestId('match-code').waitFor()
  await anna.page.goBack()
  await anna.seesHome()
})

test('only a page that was told so moves the app', async () => {
  await send('push')
  await expectNoReply('push')
  await send('exit')
  await anna.seesHome()

  await openStandIn('&isOpenRouter=true')
  await send('push', { path: '/point_details' })
  await anna.sees('积分明细')
  await anna.page.goBack()
  await expectReply('push', {})
  await send('go')
  await anna.seesHome()
})

test('an address arrives whole, and brings no rights along', async () => {
  await send('toWebUrl', { url: standIn('?a=1&b=2&isOpenRouter=true#/x') })
  const whole = /index\.html\?mxtimestamp=\d{10}&a=1&b=2&isOpenRouter=true#\/x$/
  await webPage().getByText(whole).waitFor()
  await send('pop')
  await expectNoReply('pop')
})

test('a page of another origin gets nothing, and a bad message stops no good one', async () => {
  await open(webRoute(standIn().replace('localhost', '127.0.0.1')))
  await send('getUserToken')
  await expectNoReply('getUserToken')
  await anna.page.goBack()

  await post({ type: 'getUserToken', callback: 'document.body.remove()//' })
  await post('no JSON')
  await post({ type: 'nobody knows it', callback: 'onReply.getUserToken' })
  await send('getHttpBaseUrl')
  await expectReply('getHttpBaseUrl', { data: anna.address })
})

test("a page gets none of the app's rights, neither by a false address nor by leading its frame into it", async () => {
  const page = webPage().locator('html')
  await page.evaluate(() => {
    const address = 'javascript:void(parent.document.title = "taken")'
    parent.postMessage({ webView: { kind: 'place', address } }, '*')
    document.body.id = 'former'
  })
  await inPanel(async (panel) => {
    await panel.getByText('Web pages and links out of the app').click()
    await panel.getByRole('button', { name: "End the page's process" }).click()
  })
  await webPage().locator('body:not(#former)').getByRole('heading', { name: '网页还在建造' }).waitFor()
  expect(await anna.page.title()).toBe('啾朵口袋')

  await page.evaluate((_page, address) => location.assign(address), `${anna.address}/`)
  await soon(async () => {
    expect(await page.evaluate(() => [location.origin, origin])).toEqual([anna.address, 'null'])
  })
})

test('the back key goes back inside the page first, and closes it at once where the page was told so', async () => {
  await webPage().getByRole('link', { name: '积分任务帮助' }).click()
  await webPage().getByRole('heading', { name: '积分任务帮助' }).waitFor()
  await anna.page.goBack()
  await webPage().getByRole('heading', { name: '网页还在建造' }).waitFor()
  await anna.page.goBack()
  await anna.seesHome()

  await openStandIn('&needPopControll=false')
  await webPage().getByRole('link', { name: '积分任务帮助' }).click()
  await webPage().getByRole('heading', { name: '积分任务帮助' }).waitFor()
  await anna.page.goBack()
  await anna.seesHome()
})

test('a link to a place within the page is one visit, however often it is tapped', async () => {
  const link = webPage().getByRole('link', { name: '这一段' })
  await webPage()
    .locator('body')
    .evaluate((body) => body.insertAdjacentHTML('afterbegin', '<a href="#part">这一段</a>'))
  for (let taps = 0; taps < 3; taps += 1) await link.click()
  await webPage()
    .getByText(/#part$/)
    .waitFor()
  await anna.page.getByRole('progressbar').waitFor({ state: 'detached' })
  await anna.page.goBack()
  await link.waitFor({ state: 'detached' })
  await anna.page.goBack()
  await anna.seesHome()
})

test('a page that says that it loads, and then nothing more, locks nobody in', async () => {
  const loading = anna.page.getByRole('progressbar', { name: 'loading...' })
  await post({ type: 'showLoading' })
  await post({ type: 'showLoading' })
  await loading.waitFor()
  await anna.page.goBack()
  await loading.waitFor({ state: 'detached' })
  await post({ type: 'showLoading' })
  await loading.waitFor()
  await post({ type: 'exit' })
  await loading.waitFor({ state: 'detached' })
  await anna.seesHome()
})

test('a page whose process keeps ending is loaded ten times more, then closed', async () => {
  await inPanel(async (panel) => {
    await panel.getByText('Web pages and links out of the app').click()
    const end = panel.getByRole('button', { name: "End the page's process" })
    for (let times = 0; times < 10; times += 1) await end.click()
    await webPage().getByRole('heading', { name: '网页还在建造' }).waitFor()
    await end.click()
  })
  await anna.seesHome()
})

test('with the web site gone the page says so, and closes', async () => {
  await world.killServer()
  for (const location of [toWebRoute(standIn()), webRoute(standIn())]) {
    await anna.openLocation(location)
    await anna.sees('网页打不开')
    await anna.tap('返回')
    await webPage().getByRole('heading', { name: '网页还在建造' }).waitFor()
  }
  await world.startServer()
})
