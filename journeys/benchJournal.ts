import { daysFrom, daysInMonth, formatDate } from '../shared/dates'
import type { Phone } from './Phone'
import type { World } from './world'

const pictures = ['full', 'flat', 'fine', 'hurt', 'lucky', 'asleep']

/** From the tap to the last wallet of a calendar month in which both have noted each day. */
export async function measureJournalMonth(world: World, phone: Phone, runs: number): Promise<number[]> {
  const db = await world.database()
  const people = await db
    .selectFrom('pair_member')
    .select(['pair_id', 'user_id'])
    .where('ended_at', 'is', null)
    .execute()
  const now = new Date()
  const length = daysInMonth(now.getFullYear(), now.getMonth() + 1)
  const days = daysFrom(formatDate(now, 'yyyy-MM-01'), 1, length)
  const entries = people.flatMap((person) =>
    days.map((day, index) => ({
      ...person,
      day,
      title: '刚刚好',
      default_title: '刚刚好',
      image: `/icons/journal/${pictures[index % pictures.length]}-man.svg`,
      status_id: 3,
      content: '今天在家做饭，只买了一把葱。'.repeat(10),
    })),
  )
  await db
    .insertInto('journal_entry')
    .values(entries)
    .onConflict((twice) => twice.doNothing())
    .execute()
  const wallets = phone.page.getByRole('button', { name: /钱包 刚刚好$/ }).locator('img')
  const times = []
  for (let run = 0; run < runs; run += 1) {
    await phone.openLocation('/home?tab=0')
    const opener = phone.button('钱包状态')
    await opener.waitFor()
    await phone.page.waitForTimeout(600)
    const start = performance.now()
    await opener.click()
    await wallets.last().waitFor()
    times.push(performance.now() - start)
    await phone.tap('返回')
  }
  return times
}
