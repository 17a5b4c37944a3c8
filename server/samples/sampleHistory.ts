import { addDays, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import { now } from '../core/moments'
import { addFirstCategories, bringCategories } from '../features/category/store'

const partners = [
  { nickname: '小林', gender: 2, daysAgo: 900, days: 60, isMascot: false },
  { nickname: '小啾朵', gender: 1, daysAgo: 830, days: 3, isMascot: true },
]

/** Category, remark and yuan; they take turns, as do their owners: oneself, the partner, both. */
const habits: [category: string, remark: string, yuan: number][] = [
  ['餐饮', '火锅', 168],
  ['交通', '地铁', 4],
  ['水果', '车厘子', 39.9],
  ['娱乐', '话剧', 280],
  ['工资', '', 9800],
]

/** Two pairings that have ended, long before the sample book. Gives the names of the partners. */
export async function addEarlierPartners(change: Change, userId: number): Promise<string[]> {
  const { nickname, gender } = await change
    .selectFrom('user')
    .select(['nickname', 'gender'])
    .where('id', '=', userId)
    .executeTakeFirstOrThrow()
  for (const { daysAgo, days, isMascot, ...face } of partners) {
    const first = addDays(formatDate(new Date()), -daysAgo)
    const ended_at = `${addDays(first, days)} 20:00:00`
    const partner = await change
      .insertInto('user')
      .values({ ...face, registered_at: now() })
      .returning('id')
      .executeTakeFirstOrThrow()
    const pair = await change
      .insertInto('pair')
      .values({
        started_at: `${first} 08:00:00`,
        term_ends_at: isMascot ? ended_at : null,
        is_term_end_told: 1,
      })
      .returning('id')
      .executeTakeFirstOrThrow()
    const ended = { pair_id: pair.id, ended_at, avatar: '' }
    await change
      .insertInto('pair_member')
      .values([
        { ...ended, user_id: userId, nickname, gender },
        { ...ended, user_id: partner.id, ...face },
      ])
      .execute()
    await addFirstCategories(change, partner.id)
    await bringCategories(change, pair.id, [partner.id])
    await addBills(change, pair.id, [userId, partner.id, null], first, days)
  }
  return partners.map(({ nickname }) => nickname)
}

async function addBills(
  change: Change,
  pair_id: number,
  owners: (number | null)[],
  first: string,
  days: number,
): Promise<void> {
  const categories = await change.selectFrom('category').selectAll().where('pair_id', '=', pair_id).execute()
  for (let day = 0; day < days; day += 1) {
    const [name, remark, yuan] = habits[day % habits.length] ?? ['餐饮', '', 20]
    const category = categories.find((one) => one.name === name)
    const owner_id = owners[day % owners.length] ?? null
    const author_id = owner_id ?? owners[0] ?? 0
    const date = addDays(first, day)
    await change
      .insertInto('bill')
      .values({
        pair_id,
        author_id,
        acted_by: author_id,
        owner_id,
        flow_type: category?.flow_type ?? 'expense',
        amount: Math.round(yuan * 100),
        category_id: category?.id ?? 0,
        category_name: name,
        category_icon: `/icons/${category?.picture}`,
        remark,
        day: date,
        flow_time: `${date} 12:30`,
        asset_name: '',
        asset_icon: '',
        images: '[]',
        request_id: crypto.randomUUID(),
      })
      .execute()
  }
}
