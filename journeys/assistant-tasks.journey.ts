import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.samplePair())
})

const [annasNumber, bensNumber] = ['13800000001', '13800000002']
const assistant = (phone: Phone) => phone.screen('小助手')
const tasks = (phone: Phone, list = '今日任务') => phone.page.getByRole('region', { name: list })
const task = (phone: Phone, name: string) => phone.page.getByRole('button', { name, exact: true })
const announced = /^任务已完成，\+\d+积分$/
const announcement = (phone: Phone) => phone.page.getByText(announced)
/** Beside the list of the day. */
const pointsOf = async (phone: Phone) =>
  Number(
    (
      await tasks(phone)
        .getByText(/^积分：\d+$/)
        .textContent()
    )?.replace(/\D/g, ''),
  )

/** The tasks of a goal, none of them done yet. */
async function begin(phone: Phone, number: string, goal: string): Promise<void> {
  world.runCommand('sample', 'goal', number, goal)
  world.runCommand('sample', 'fresh-tasks', number)
  // The journey before may have left the same page open, and what it has announced.
  const pages = phone.page.locator('main[aria-label="小助手"]')
  const others = await pages.count()
  await phone.openLocation('/assistant')
  await pages.nth(others).waitFor()
  await tasks(phone).waitFor()
  await announcement(phone).waitFor({ state: 'detached' })
}

async function answerAlipay(phone: Phone): Promise<void> {
  const alipay = phone.screen('支付宝')
  await alipay.getByRole('button', { name: '确认' }).click()
  await alipay.waitFor({ state: 'detached' })
}

/** What somebody does on the page to which a task leads. Each ends on the page of the assistant. */
const ways: Record<string, () => Promise<void>> = {
  async 记一笔账() {
    await anna.button('保存').waitFor()
    await anna.page.waitForTimeout(350)
    await anna.fillBill({ category: '餐饮', amount: '12' })
    await anna.tap('保存')
  },
  async 往小金库攒一笔() {
    const keypad = anna.page.getByRole('region', { name: /^小金库手动/ })
    await keypad.getByRole('button', { name: '确认' }).click()
    await answerAlipay(anna)
    await anna.tap('返回')
  },
  async 评论一笔账单() {
    await anna.tap('写评论')
    const field = anna.page.getByRole('textbox', { name: '说点什么吧' })
    await field.fill('记得这一天')
    await field.press('Enter')
    await anna.sees('记得这一天')
    await anna.tap('返回')
  },
  async 把小组件放上桌面() {
    await anna.page.getByText('快捷记账-中').waitFor()
    await anna.setHost('homeScreen.widgets', JSON.stringify([{ widgetId: '1', size: 'small', id: 0 }]))
    // The app looks whenever somebody comes back.
    for (const isAway of [true, false]) await anna.setHost('background', isAway)
    await anna.tap('返回')
  },
}
const look = async () => {
  await assistant(anna).waitFor({ state: 'hidden' })
  await anna.tap('返回')
}

test.each([
  ['deposit', '累计攒入金额', ['往小金库攒一笔', '记一笔账', '看看攒钱日历']],
  ['plan_expense', '预算使用进度', ['记一笔账', '看看本月预算', '看看收支报表']],
  ['record_life', '累计备注数', ['记一笔账', '评论一笔账单', '翻翻账单流水']],
  ['form_habit', '累计账单天数', ['记一笔账', '翻翻账单流水', '把小组件放上桌面']],
])('each task of the goal "%s" can be done where it leads, and pays once', async (goal, figure, names) => {
  // The savings tab hasn't been open since.
  await anna.open()
  await anna.seesHome()
  await begin(anna, annasNumber, goal)
  await anna.sees(figure)
  const before = await pointsOf(anna)
  for (const name of names) {
    await task(anna, name).click()
    await (ways[name] ?? look)()
    await assistant(anna).waitFor()
    await task(anna, name).waitFor({ state: 'hidden' })
  }
  const earned = names.includes('往小金库攒一笔') ? 25 : 20
  await soon(async () => expect(await pointsOf(anna)).toBe(before + earned))
})

test('a day without expenses needs no bill, and a new day opens all tasks while another page lies above', async () => {
  await begin(anna, annasNumber, 'chat')
  await anna.tap('暂无支出')
  await task(anna, '记一笔账').waitFor({ state: 'hidden' })
  await task(anna, '看看收支报表').click()
  await anna.screen('报表').waitFor()
  world.runCommand('sample', 'fresh-tasks', annasNumber)
  await anna.tap('返回')
  for (const name of ['记一笔账', '翻翻账单流水', '看看收支报表']) await task(anna, name).waitFor()
})

test('points that could not be collected are asked for quietly by the next visit, and come once', async () => {
  await begin(anna, annasNumber, 'form_habit')
  const before = await pointsOf(anna)
  let asked = 0
  const collection = ({ pathname }: URL) => pathname === '/api/assistant/daily_task/receive'
  await anna.page.route(collection, (route) => {
    asked += 1
    return route.abort('connectionfailed')
  })
  await anna.tap('暂无支出')
  await anna.sees(announced)
  await announcement(anna).waitFor({ state: 'detached' })
  // Long enough for another round.
  await anna.page.waitForTimeout(2000)
  expect([asked, await announcement(anna).count(), await pointsOf(anna)]).toEqual([1, 0, before])

  await anna.page.unroute(collection)
  for (const _visit of [1, 2]) {
    await anna.tap('返回')
    await anna.openLocation('/assistant')
    await soon(async () => expect(await pointsOf(anna)).toBe(before + 10))
  }
  await anna.openLocation('/point_details')
  await anna.sees('记一笔账')
  await anna.tap('返回')
})

test('a video task turns over after its last video; one that is closed early changes nothing', async () => {
  const videos = tasks(anna, '福利任务')
  const video = anna.screen('激励视频')
  const start = () => task(anna, '看视频领金币').click()
  await anna.closeVideoEarly(start)
  await anna.page.waitForTimeout(500)
  await videos.getByText('单日 0/2').waitFor()
  for (const count of [1, 2]) {
    await start()
    await video.getByText('已获得奖励').waitFor()
    await anna.tap('关闭广告')
    await anna.answer('好的')
    if (count === 1) await videos.getByText('单日 1/2').waitFor()
  }
  await task(anna, '看视频领金币').waitFor({ state: 'hidden' })
  await videos.getByText('单日 0/1').waitFor()
  await task(anna, '看视频领现金').waitFor()
})

test('one person sees cards with points, the other one compact rows; a push at eight goes to whoever wants it', async () => {
  await begin(ben, bensNumber, 'form_habit')
  await begin(anna, annasNumber, 'form_habit')
  await tasks(anna).getByText('+10', { exact: true }).waitFor()
  expect(await tasks(ben).getByText('+10', { exact: true }).count()).toBe(0)

  await anna.chooseNotices({ enable: true, assistant: true, daily: {} })
  await ben.chooseNotices({ enable: true, assistant: false, daily: {} })
  for (const phone of [anna, ben]) await phone.setHost('background', true)
  const push = (phone: Phone) => phone.banner('今天的任务完成了0个')
  // The server itself may have told of today's.
  const remind = () => world.runCommand('bookRules', addDays(formatDate(new Date()), 1), '20:00')
  remind()
  await push(anna).waitFor()
  remind()
  await anna.page.waitForTimeout(3000)
  expect([await push(anna).count(), await push(ben).count()]).toEqual([1, 0])
  await push(anna).click()
  await assistant(anna).waitFor()
})

test('a profile that is completed from the host panel is saved, and leads home', async () => {
  await ben.setHost('background', false)
  await ben.openLocation('/user_complete')
  const form = ben.screen('完善信息')
  await form.getByLabel('昵称').fill('小本本')
  await ben.answer('生成计划')
  await form.waitFor({ state: 'detached' })
  await ben.seesHome()
  await ben.openLocation('/mine/userinfo')
  const nickname = ben.screen('个人信息').getByLabel('昵称')
  await soon(async () => expect(await nickname.inputValue()).toBe('小本本'))
})
