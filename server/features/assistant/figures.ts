import { type RawBuilder, type SelectQueryBuilder, sql } from 'kysely'
import { addDays, formatDate } from '../../../shared/dates'
import type { BookMonth } from '../../../shared/months'
import type { Period } from '../../../shared/periods'
import { type Book, billsOf, daysOfMonth, isWithin } from '../../core/book'
import type { Database } from '../../core/database'
import type { Schema } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { enteredAnywhere } from '../bill/stretches'
import { budgetOf } from '../budget/store'
import { savings } from '../plan/store'
import { colorOf } from '../report/forms'

/** What the caller has done for a goal. */
export async function goalFigures(db: Database, book: Book, month: BookMonth) {
  return {
    ...(await enteredBy(db, book)),
    ...(await savedBy(db, book, month)),
    target_progress: await ownExpenses(db, book, month),
    ...(await chatDaysOf(db, book.userId)),
  }
}

/**
 * On how many days somebody has written to the butler, and how many of them follow each other up to now. Only the first
 * message of each day is looked up: there may be hundreds of thousands.
 */
async function chatDaysOf(db: Database, userId: number) {
  const firstAfter = (moment: RawBuilder<unknown>) => sql`(select min(at) from chat_message
    where sender_id = ${userId} and json_extract(body, '$.text') is not null and at > ${moment})`
  const endOfDay = sql`unixepoch(date(first / 1000, 'unixepoch', 'localtime', '+1 day'), 'utc') * 1000 - 1`
  const { rows } = await sql<{ day: string }>`
    with recursive written (first) as (
      select ${firstAfter(sql`0`)}
      union all
      select ${firstAfter(sql`max(first, ${endOfDay})`)} from written where first is not null
    )
    select date(first / 1000, 'unixepoch', 'localtime') as day from written where first is not null`.execute(
    db,
  )
  const days = new Set(rows.map(({ day }) => day))
  const today = formatDate(new Date())
  // Today isn't over.
  const last = days.has(today) ? today : addDays(today, -1)
  let count = 0
  while (days.has(addDays(last, -count))) count += 1
  return { consecutive_chat_days: count, total_chat_days: days.size }
}

/** In whatever book; what was brought from one into another counts once. */
async function enteredBy(db: Database, { userId }: Book) {
  const all = { total_account: 0, total_remark: 0, total_images: 0 }
  const days = new Set<string>()
  for await (const { some } of enteredAnywhere(db, userId)) {
    const ofDays = await some
      .where('copy_of', 'is', null)
      .select(['day', ({ fn }) => fn.countAll<number>().as('total_account')])
      .select([
        sql<number>`count(*) filter (where remark <> '')`.as('total_remark'),
        sql<number>`coalesce(sum(json_array_length(images)), 0)`.as('total_images'),
      ])
      .groupBy('day')
      .execute()
    for (const { day, ...figures } of ofDays) {
      days.add(day)
      for (const key of Object.keys(all) as (keyof typeof all)[]) all[key] += figures[key]
    }
  }
  return { ...all, total_account_days: days.size }
}

/** Into plans of whatever book and own vaults. What was taken out again had been put in. */
async function savedBy(db: Database, book: Book, month: BookMonth) {
  const inVaults = db
    .selectFrom('vault_record')
    .innerJoin('vault', 'vault.id', 'vault_id')
    .where('user_id', '=', book.userId)
    .where('amount', '>', 0)
    .select(['amount', 'at'])
  const sums = [await sumUp(db, inVaults, daysOfMonth(book, month))]
  const pairs = await db
    .selectFrom('plan')
    .select('pair_id')
    .distinct()
    .where('pair_id', 'in', db.selectFrom('pair_member').select('pair_id').where('user_id', '=', book.userId))
    .execute()
  for (const { pair_id } of pairs) {
    // Somebody may have saved much with each of many partners.
    await othersFirst()
    const inPlans = db
      .selectFrom(savings.as('deposit'))
      .where('plan_id', 'in', db.selectFrom('plan').select('id').where('plan.pair_id', '=', pair_id))
      .where('owner_id', '=', book.userId)
      .select(['amount', 'booked_on as at'])
    sums.push(await sumUp(db, inPlans, daysOfMonth(book, month)))
  }
  const sumOf = (key: keyof (typeof sums)[number]) => sums.reduce((sum, one) => sum + one[key], 0)
  return { total_deposit: sumOf('total_deposit'), monthly_deposit: sumOf('monthly_deposit') }
}

type Savings = SelectQueryBuilder<Schema, never, { amount: number; at: string }>

function sumUp(db: Database, savings: Savings, { from, until }: Period) {
  return db
    .selectFrom(savings.as('saving'))
    .select([
      sql<number>`coalesce(sum(amount), 0)`.as('total_deposit'),
      sql<number>`coalesce(sum(amount) filter (where at >= ${from} and at < ${until}), 0)`.as(
        'monthly_deposit',
      ),
    ])
    .executeTakeFirstOrThrow()
}

/** Beside the caller's own budget. */
async function ownExpenses(db: Database, book: Book, month: BookMonth) {
  const categories = await billsOf(db, book)
    .where(isWithin(daysOfMonth(book, month)))
    .where('flow_type', '=', 'expense')
    .where('owner_id', '=', book.userId)
    // The category is that of the newest bill, whose id is the largest.
    .select(({ fn }) => [fn.max('id').as('id'), fn.sum<number>('amount').as('expense')])
    .select(['category_id', 'category_name'])
    .groupBy('category_name')
    .execute()
  return {
    total_expense: categories.reduce((sum, { expense }) => sum + expense, 0),
    total_target: (await budgetOf(db, book, book.userId, month)).total,
    type_expense_list: categories.map(({ category_id, category_name, expense }) => ({
      color: colorOf(category_id, ''),
      expense,
      amount_type_name: category_name,
    })),
  }
}
