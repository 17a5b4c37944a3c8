import { sql } from 'kysely'
import { addDays, dayPattern } from '../../../../shared/dates'
import type { Tell } from '../../../core/Api'
import { bookOf } from '../../../core/book'
import type { Change, Database } from '../../../core/database'
import type { Due } from '../../../core/everyMinute'
import type { RegularRule } from '../../../core/schema'
import { hasRoomOnAccounts, namedAsset } from '../../asset/store'
import { billBooked } from '../messages'
import { hasRoomForBills } from '../roomForBills'
import { addBill } from '../store'
import { dueDaysOf, laterOf } from './rules'

/** Books what every rule owes up to this day, also for days on which no server ran. Done again it adds nothing. */
export async function bookDueRules({ db, now, one }: Due): Promise<void> {
  const today = now.slice(0, dayPattern.length)
  let last = { id: 0, next_day: '' }
  for (let isMore = true; isMore; ) {
    const due = await dueRules(db, today)
      .select(['id', 'next_day'])
      .where(sql<boolean>`(next_day, id) > (${last.next_day}, ${last.id})`)
      .orderBy('next_day')
      .orderBy('id')
      .limit(foundAtOnce)
      .execute()
    for (const { id } of due)
      await one(`rule ${id}`, async (change, tell) => {
        const rule = await dueRules(change, today).selectAll().where('id', '=', id).executeTakeFirst()
        if (rule) await bookRule(change, tell, rule, today)
      })
    last = due.at(-1) ?? last
    isMore = due.length === foundAtOnce
  }
}

/** At midnight those of all people are due. */
const foundAtOnce = 1000

const dueRules = (db: Database, today: string) =>
  db
    .selectFrom('regular_rule')
    .where('next_day', '<=', today)
    .where(({ eb, or, ref }) => or([eb('end_day', 'is', null), eb('end_day', '>=', ref('next_day'))]))

/** The beginning of the `request_id` of each bill of a rule. No call can name one. */
export const bookedBy = (ruleId: number) => `regular ${ruleId} `

export async function bookRule(change: Change, tell: Tell, rule: RegularRule, today: string): Promise<void> {
  const book = await bookOf(change, rule.author_id)
  const { pair, partner } = book
  // Without the pairing it was made in a rule books nothing, also not later.
  const isInForce = (pair?.id ?? null) === rule.pair_id
  const asset = await namedAsset(change, rule.author_id, rule.asset_id)
  const due = isInForce ? dueDaysOf(rule, today) : []
  let last = 0
  const hasRoom =
    (await hasRoomForBills(change, book, due)) &&
    (!asset.asset_id || (await hasRoomOnAccounts(change, rule.author_id, due.length)))
  // A full book stays as it is: nobody is there to be told.
  for (const day of hasRoom ? due : []) {
    const bill = await addBill(change, {
      pair_id: rule.pair_id,
      author_id: rule.author_id,
      acted_by: rule.author_id,
      owner_id: rule.owner_id,
      flow_type: rule.flow_type,
      amount: rule.amount,
      category_id: rule.category_id,
      category_name: rule.category_name,
      category_icon: rule.category_icon,
      remark: rule.remark,
      day,
      flow_time: `${day} 00:00`,
      ...asset,
      images: '[]',
      regular: 1,
      request_id: bookedBy(rule.id) + day,
    })
    last = bill.id
  }
  // To both: neither app has done it. Of a whole year each loads the book only once.
  for (const user of [rule.author_id, partner?.id]) if (user && last) await tell(user, billBooked(last))
  await change
    .updateTable('regular_rule')
    .set({ next_day: laterOf(rule.next_day, addDays(today, 1)) })
    .where('id', '=', rule.id)
    .execute()
}
