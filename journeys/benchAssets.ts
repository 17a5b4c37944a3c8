import { openDatabase } from '../server/core/database'
import type { Phone } from './Phone'
import type { World } from './world'

/** From the tap on an account that all bills of the book are booked on to its balance and this month's bills. */
export async function measureAssetMonth(world: World, phone: Phone, runs: number): Promise<number[]> {
  const db = await openDatabase(world.folder)
  const { author_id: user_id } = await db.selectFrom('bill').select('author_id').executeTakeFirstOrThrow()
  const asset = {
    name: '现金',
    type_name: '现金',
    icon: '/icons/asset/cash.svg',
    opening_balance: 0,
    sort: 1,
  }
  const { id: asset_id } = await db
    .insertInto('asset')
    .values({ ...asset, user_id })
    .returning('id')
    .executeTakeFirstOrThrow()
  await db.updateTable('bill').set({ asset_id }).execute()
  await db.destroy()

  await phone.openLocation('/asset')
  const page = phone.page.getByRole('main', { name: '资产账户' })
  const times = []
  for (let run = 0; run < runs; run += 1) {
    const row = phone.page.getByRole('button', { name: /^现金/ })
    await row.waitFor()
    // A button takes no second tap within half a second.
    await phone.page.waitForTimeout(600)
    const start = performance.now()
    await row.click()
    await page.getByRole('article').first().waitFor()
    times.push(performance.now() - start)
    await page.getByRole('button', { name: '返回' }).click()
    await page.waitFor({ state: 'detached' })
  }
  await phone.button('返回').click()
  return times
}
