import { addDays, addMonths, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import type { User } from '../core/schema'
import { statuses } from '../features/journal/statuses'

/** For each of the statuses. */
const words = [
  '发工资啦，先把房租转过去，剩下的存起来！',
  '说好这周不喝奶茶的……',
  '买菜回来顺手带了一束花，家里一下子亮了。',
  '换季打折，两个人各添了一件外套。',
  '在旧外套口袋里翻出二十块！',
  '一整天没花钱，晚饭在家煮面，特别香。',
]
const longestAgo = 60
/** Nobody notes every day. */
const isNoted = (daysAgo: number, person: number) => (daysAgo * 7 + person * 3) % 5 < 3

/** How both wallets were in this month and the last, up to the day before yesterday. */
export async function addSampleJournal(change: Change, pair_id: number, people: [User, User]): Promise<void> {
  const today = formatDate(new Date())
  const first = addMonths(`${today.slice(0, 8)}01`, -1)
  for (let daysAgo = 2; daysAgo < longestAgo && addDays(today, -daysAgo) >= first; daysAgo += 1) {
    for (const [person, user] of people.entries())
      if (isNoted(daysAgo, person))
        await addEntry(change, pair_id, user, addDays(today, -daysAgo), daysAgo + person)
  }
}

async function addEntry(
  change: Change,
  pair_id: number,
  user: User,
  day: string,
  number: number,
): Promise<void> {
  const status = statuses[number % statuses.length]
  if (!status) return
  const { id } = await change
    .insertInto('journal_entry')
    .values({
      pair_id,
      user_id: user.id,
      day,
      title: status.title,
      default_title: status.title,
      image: user.gender === 1 ? status.image_male : status.image_female,
      status_id: status.id,
      content: words[number % statuses.length] ?? '',
    })
    .returning('id')
    .executeTakeFirstOrThrow()
  const bills = change
    .selectFrom('bill')
    .select(({ val }) => [val(id).as('entry_id'), 'id as bill_id'])
    .where('pair_id', '=', pair_id)
    .where('day', '=', day)
    .where('owner_id', '=', user.id)
    .limit(number % 3)
  await change.insertInto('journal_bill').columns(['entry_id', 'bill_id']).expression(bills).execute()
}
