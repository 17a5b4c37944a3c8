import { openDatabase } from '../server/core/database'
import type { Phone } from './Phone'
import type { World } from './world'

const noticesInGroup = 200

/** From the tap on "保存" to the push on the partner's phone, whose app is away. */
export async function measurePush(anna: Phone, ben: Phone, runs: number): Promise<number[]> {
  const times = []
  await ben.chooseNotices({ enable: true, every_time: true })
  await ben.setHost('background', true)
  for (let run = 1; run <= runs; run += 1) {
    await anna.startBill()
    await anna.fillBill({ category: '餐饮', amount: `${run}.22` })
    const start = performance.now()
    await anna.button('保存').click()
    await ben.banner(`¥${run}.22`).waitFor()
    times.push(performance.now() - start)
    await anna.seesHome()
  }
  await ben.setHost('background', false)
  await ben.chooseNotices({ enable: false })
  return times
}

/** From the tap on the bell to the first notice, with as many of each kind as are ever shown. */
export async function measureMessageCentre(world: World, phone: Phone, runs: number): Promise<number[]> {
  const db = await openDatabase(world.folder)
  const { user_id } = await db
    .selectFrom('identity')
    .select('user_id')
    .where('subject', '=', '+8613800000001')
    .executeTakeFirstOrThrow()
  for (const kind of ['message', 'system', 'campaign'] as const) {
    const notices = Array.from({ length: noticesInGroup }, (_, index) => ({
      user_id,
      kind,
      title: `通知 ${index}`,
      content: `内容 ${index}`,
      image: '/icons/banner/budget.svg',
      at: '2026-12-05 09:00:00',
    }))
    await db.insertInto('notice').values(notices).execute()
  }
  await db.destroy()

  const centre = phone.page.getByRole('main', { name: '通知', exact: true })
  const times = []
  for (let run = 0; run < runs; run += 1) {
    await phone.seesHome()
    await phone.page.waitForTimeout(600)
    const start = performance.now()
    await phone.page.getByRole('button', { name: /^通知/ }).click()
    await centre.getByText(`内容 ${noticesInGroup - 1}`).waitFor()
    times.push(performance.now() - start)
    await phone.tap('返回')
    await centre.waitFor({ state: 'detached' })
  }
  return times
}
