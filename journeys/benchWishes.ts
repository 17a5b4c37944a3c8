import type { Phone } from './Phone'
import type { World } from './world'

const wishes = 200

/** ms of a frame while a pond full of wishes opens. */
export async function measurePond(world: World, phone: Phone): Promise<number> {
  const { page } = phone
  const db = await world.database()
  const { pair_id } = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('ended_at', 'is', null)
    .executeTakeFirstOrThrow()
  const wish = { pair_id, cover: '/fenmo/cover/1.png', target: 10_000 }
  const many = Array.from({ length: wishes }, (_, index) => ({ ...wish, title: `第${index + 1}个心愿` }))
  await db.insertInto('wish').values(many).execute()
  await phone.open()
  await phone.seesHome()
  await phone.savingsTab.click()
  const arrow = phone.button('展开心愿池')
  await arrow.waitFor()
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const frame = await arrow.evaluate(async (button) => {
    button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    const start = performance.now()
    let frames = 0
    for (; performance.now() < start + 1000; frames += 1) await new Promise(requestAnimationFrame)
    return (performance.now() - start) / frames
  })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  return frame
}
