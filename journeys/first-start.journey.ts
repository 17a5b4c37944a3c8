import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import { type Phone, savingEveryDay } from './Phone'
import type { World } from './world'

let world: World

inOneWorld(async (started) => {
  world = started
})

const [annasNumber, dorasNumber, emilsNumber] = ['13800000001', '13800000021', '13800000022']

async function signIn(phone: Phone, number: string): Promise<void> {
  await phone.agreeToPrivacy()
  await phone.enterCode(await phone.askForCode(number))
}

test('a new phone leads from the feature pages to a goal, a first bill and the assistant', async () => {
  world.changeSettings(({ onlineParameters }) => {
    onlineParameters.auto_bind_tumo_quiely = true
  })
  const dora = await world.phone('dora')
  await dora.tap('同意')
  await dora.sees('你买游戏TA买包？双人消费PK图来了')
  await dora.tap('开始体验')
  await dora.button('获取验证码').waitFor()
  await dora.open()
  await dora.enterCode(await dora.askForCode(dorasNumber))

  await dora.tap('好的')
  await dora.answerMascot(...savingEveryDay.slice(0, -1), '我不想和搭子一起记账')
  await dora.page.getByLabel('昵称').fill('朵拉')
  await dora.tap('下一步')
  await dora.tap('查看计划')
  for (const text of ['努力攒下一笔钱', '攒钱自律王者', '攒钱王者', '每天攒￥30']) await dora.sees(text)
  await dora.tap('下一步')

  await dora.tap('去完成')
  await dora.page.getByRole('button', { name: /^第一个任务/ }).click()
  await dora.tellApp({ type: 'systemBack' })
  await dora.screen('专属计划').waitFor()
  await dora.button(/^我的第一个任务/).click()
  await dora.button('保存').waitFor()
  await dora.page.waitForTimeout(350)
  await dora.fillBill({ category: '餐饮', amount: '12' })
  await dora.tap('保存')
  await dora.sees(/第一步达成啦/)
  await dora.tap('开始使用')

  await dora.bill('-¥12.00').waitFor()
  await dora.button('知道了').waitFor()
  // The one that the guide lays over the entry.
  await dora.button('助手任务').last().click()
  await dora.screen('小助手').getByText('努力攒下一笔钱').waitFor()
  await dora.tap('返回')
  await expect.poll(() => dora.figure('支出')).toBe('¥12.00')
  await dora.tap('我的')
  await dora.sees('小啾朵')
})

test('the guide begins anew until it is answered, on whichever phone', async () => {
  const emil = await world.phone('emil')
  await signIn(emil, emilsNumber)
  await emil.tap('好的')
  await emil.answerMascot('我要努力攒下一笔钱')
  await emil.sees('你希望的攒钱频率是？')
  await emil.open()
  await emil.button('好的').waitFor()

  const other = await world.phone('other')
  await signIn(other, emilsNumber)
  await other.tap('好的')
  await other.answerMascot(...savingEveryDay)
  await other.finishGuide('埃米')
  await emil.answer('确认')
  await emil.enterCode(await emil.askForCode(emilsNumber))
  await emil.seesHome()
})

test('whoever has a book but no goal is offered the guide once', async () => {
  world.runCommand('sample')
  world.runCommand('sample', 'goal', annasNumber, 'none')
  const anna = await world.phone('anna')
  await signIn(anna, annasNumber)
  await anna.button('好的').waitFor()
  await anna.tellApp({ type: 'systemBack' })
  await anna.cardGuide.click()
  await anna.open()
  await anna.seesHome()
  await anna.button('助手任务').click()
  await anna.button('好的').waitFor()
})

test('a guide that is offered late takes the place of no half-typed bill', async () => {
  const second = await world.phone('second')
  let answer = () => {}
  const isAnswered = new Promise<void>((done) => (answer = done))
  const isQuestion = (url: URL | string) => new URL(url).pathname === '/api/assistant/exists'
  await second.page.route(isQuestion, async (route) => {
    await isAnswered
    await route.continue()
  })
  await signIn(second, annasNumber)
  await second.cardGuide.click()
  await second.startBill()
  await second.fillBill({ category: '餐饮', amount: '12' })
  const reply = second.page.waitForResponse((response) => isQuestion(response.url()))
  answer()
  await (await reply).finished()
  await second.tap('保存')
  await second.seesHome()
})
