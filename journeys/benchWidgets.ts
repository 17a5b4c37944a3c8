import { AppWidgetType } from '../shared/records/widget'
import type { Phone } from './Phone'
import type { World } from './world'

/** From the tap on a widget's category to the editor: with the app in the background, and with the app closed. */
export async function measureWidget(world: World, phone: Phone, runs: number) {
  const db = await world.database()
  const category = await db
    .selectFrom('category')
    .innerJoin('pair_member', 'pair_member.pair_id', 'category.pair_id')
    .select(['category.id', 'pair_member.user_id'])
    .where('name', '=', '餐饮')
    .where('ended_at', 'is', null)
    .orderBy('pair_member.user_id')
    .executeTakeFirstOrThrow()
  const { id } = await db
    .insertInto('widget')
    .values({ user_id: category.user_id, number: 1, image: AppWidgetType.small1.image })
    .returning('id')
    .executeTakeFirstOrThrow()
  await db
    .insertInto('widget_category')
    .values({ widget_id: id, place: 0, category_id: category.id })
    .execute()
  await phone.setHost('homeScreen.widgets', JSON.stringify([{ widgetId: '1', size: 'small', id }]))

  const times = { background: [] as number[], closed: [] as number[] }
  for (let run = 0; run < runs; run += 1) {
    for (const state of ['background', 'closed'] as const) {
      await phone.openLocation('/home?tab=0')
      await phone.seesHome()
      const opener = phone.button('记一笔 餐饮')
      while ((await opener.count()) === 0) {
        await phone.tellApp({ type: state === 'background' ? 'openHomeScreen' : 'systemBack' })
        await phone.page.waitForTimeout(300)
      }
      await phone.page.waitForTimeout(600)
      const start = performance.now()
      await opener.click()
      await phone.button('保存').waitFor()
      times[state].push(performance.now() - start)
      await phone.page.waitForTimeout(600)
      await phone.tellApp({ type: 'systemBack' })
    }
  }
  return times
}
