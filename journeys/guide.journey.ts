import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let dora: Phone

inOneWorld(async (started) => {
  world = started
  dora = await world.phone('dora')
  await dora.agreeToPrivacy()
  await dora.enterCode(await dora.askForCode('13800000009'))
  await dora.tap('好的')
})

const question = (text: string) => dora.page.getByRole('main', { name: '小助手' }).getByText(text)

test('in the middle of the questions only help opens, and the guide stays where it is', async () => {
  await dora.answerMascot('我要努力攒下一笔钱')
  await question('你希望的攒钱频率是').waitFor()
  for (const page of ['/bill', '/contact_customer']) await dora.openLocation(page)
  await dora.sees('一对一为您解决问题')
  await dora.tap('返回')
  await question('你希望的攒钱频率是').waitFor()
})

test('who steps back and answers anew has only the new answers', async () => {
  const { clock } = dora.page
  await dora.answerMascot('每天都攒', '我每天要攒30块', '希望，我很难长期坚持')
  await question('对了，你知道').waitFor()
  await dora.tap('回到上一步')
  await question('你希望我们来帮助你').waitFor()
  await dora.tap('回到上一步')
  await question('你希望每天能够攒下多少钱呢').waitFor()
  await dora.answerMascot('我每天要攒50块')

  // While the mascot says that it has understood.
  await dora.button('不希望，我是一个自律的人').click()
  await clock.install()
  // It never goes back, however long the phone has taken until here.
  await clock.pauseAt(Date.now() + 20_000)
  await dora.tap('下一步')
  await clock.runFor(1000)
  await question('原来如此').waitFor()
  await dora.tap('回到上一步')
  await clock.runFor(10_000)
  await question('你希望我们来帮助你').waitFor()
  await clock.resume()
})

test('answers that found no server are sent later; a profile without a name comes back', async () => {
  await dora.answerMascot('不希望，我是一个自律的人', '不知道')
  await world.killServer()
  await dora.answerMascot('通过记账分享彼此的生活')
  await dora.sees('请检查网络连接~')
  await world.startServer()

  const saves: unknown[] = []
  dora.page.on('request', (call) => call.method() === 'PATCH' && saves.push(call.url()))
  const name = dora.page.getByLabel('昵称')
  await name.fill(' ')
  await dora.tap('下一步')
  await dora.sees('昵称不可为空')
  await name.fill('朵拉')
  // Nobody types that fast: the button takes no tap yet.
  await dora.page.waitForTimeout(550)
  await dora.button('下一步').dblclick()
  await dora.tap('查看计划')
  expect(saves).toHaveLength(1)
  await dora.sees('每天攒￥50')
  expect(await dora.page.getByText('每天攒￥30').count()).toBe(0)

  // Without a goal every page would lead back to the guide.
  await dora.tap('下一步')
  await dora.tap('去完成')
  await dora.button('保存').waitFor()
  for (const page of ['专属计划', '首页']) {
    await dora.tellApp({ type: 'systemBack' })
    await dora.page.getByRole('main', { name: page }).waitFor()
  }
  await dora.openLocation('/assistant')
  await dora.sees('努力攒下一笔钱')
})
