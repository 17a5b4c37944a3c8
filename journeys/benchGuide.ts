import { type Phone, savingEveryDay } from './Phone'
import type { World } from './world'

/** ms that the guide takes by itself, however fast somebody taps. */
const waits = {
  greeting: 4440 + 120,
  firstQuestion: 2320,
  nextQuestions: 4 * (300 + 300),
  statement: 300 + 300 + 320 + 1080 + 800 + 300,
  profile: 300 + 2320 + 480,
  plan: 2500 + 7800,
}
export const guideWaits = Object.values(waits).reduce((sum, wait) => sum + wait)

/** From the tap that signs somebody new in to the first saved bill, with every tap as soon as it can be made. */
export async function measureGuide(world: World, slowDown: (phone: Phone) => Promise<void>): Promise<number> {
  const phone = await world.phone('newcomer')
  await phone.page.emulateMedia({ reducedMotion: 'no-preference' })
  await slowDown(phone)
  await phone.agreeToPrivacy()
  const code = await phone.askForCode('13800000099')
  const start = performance.now()
  await phone.enterCode(code)
  await phone.tap('好的')
  await phone.answerMascot(...savingEveryDay)
  await phone.page.getByLabel('昵称').waitFor()
  for (const button of ['下一步', '查看计划', '下一步', '去完成']) await phone.tap(button)
  await phone.button(/第一个任务/).click()
  await phone.fillBill({ category: '餐饮', amount: '1' })
  await phone.tap('保存')
  await phone.page.getByRole('main', { name: '专属计划' }).waitFor()
  return performance.now() - start
}
