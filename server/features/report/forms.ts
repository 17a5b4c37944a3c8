import { sql } from 'kysely'
import { addMonths } from '../../../shared/dates'
import type { Period } from '../../../shared/periods'
import { shownAddress } from '../../core/addresses'
import { type Book, billsOf, isWithin, listedKinds } from '../../core/book'
import type { Database } from '../../core/database'
import { othersFirst } from '../../core/Turns'
import { readAhead, requireFitting, stretchesOf } from '../bill/stretches'

/** Neighbours are told apart: categories that were made one after the other mostly stand together. */
const colors = [
  ...['8FC9F6', 'F6CB89', 'B2E695', 'FFA0A8', 'C7B5F4', 'FBDE73', '84DCD0', 'F5B5DC'],
  ...['A3B8F0', 'F2A98C', '9ED8A8', 'E2C290', 'B8D4E8', 'D9A6E0', 'CBE07E', 'F0919B'],
]

/** A book has more categories than colours: the next sixteen have them darker, then paler, as parts of black or white. */
const shades = [
  { part: 0, of: 0 },
  { part: 0.22, of: 0 },
  { part: 0.45, of: 255 },
]

const shaded = (color: string, { part, of }: { part: number; of: number }) =>
  color.replace(/../g, (hex) =>
    Math.round(Number.parseInt(hex, 16) * (1 - part) + of * part)
      .toString(16)
      .padStart(2, '0')
      .toUpperCase(),
  )

/** Always the same for a category, and for a savings plan, which has only its name. */
export function colorOf(categoryId: number, planName: string): string {
  const place = [...planName].reduce(
    (sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 65_521,
    categoryId,
  )
  const shade = shades[Math.floor(place / colors.length) % shades.length]
  return shaded(colors[place % colors.length] ?? '', shade ?? { part: 0, of: 0 })
}

/** What each owner had in each category or savings plan, by day or by calendar month. */
export async function formsOf(db: Database, book: Book, period: Period, byMonth: boolean, origin: string) {
  const forms: Awaited<ReturnType<typeof formsWithin>>[] = []
  const bills = billsOf(db, book)
  for await (const part of byMonth ? monthsOf(period) : stretchesOf(bills, period)) {
    if (byMonth) await readAhead(bills, part)
    forms.unshift(await formsWithin(db, book, part, byMonth, origin))
    requireFitting(forms.reduce((count, some) => count + some.length, 0))
  }
  return forms.flat()
}

/** The calendar months of a period, or its parts of them, the last one first. Others get their turn in between. */
async function* monthsOf({ from, until }: Period): AsyncGenerator<Period> {
  const firstDays = [from]
  for (let day = nextMonth(from); day < until; day = nextMonth(day)) firstDays.unshift(day)
  for (const [index, day] of firstDays.entries()) {
    await othersFirst()
    yield { from: day, until: firstDays[index - 1] ?? until }
  }
}

const nextMonth = (day: string) => addMonths(`${day.slice(0, 7)}-01`, 1)

async function formsWithin(db: Database, book: Book, period: Period, byMonth: boolean, origin: string) {
  const time = byMonth ? sql<string>`substr(day, 1, 7)` : sql<string>`day`
  const rows = await billsOf(db, book)
    .where(isWithin(period))
    .where('flow_type', 'in', listedKinds)
    // The columns that aren't grouped are those of the newest bill, whose id is the largest.
    .select(({ fn }) => [
      fn.max('id').as('id'),
      fn.sum<number>('amount').as('amount'),
      fn.countAll<number>().as('count'),
      time.as('time'),
    ])
    .select(['owner_id', 'flow_type', 'category_id', 'category_name', 'category_icon', 'flow_time'])
    .select('plan_name')
    .groupBy(['time', 'flow_type', 'owner_id', 'category_name', 'plan_name'])
    .orderBy('time')
    .execute()
  return rows.map((row) => ({
    id: row.id,
    amount: row.amount,
    amount_user: row.owner_id,
    flow_type: row.flow_type,
    amount_type: row.category_name,
    amount_type_id: row.category_id,
    amount_type_icon: shownAddress(row.category_icon, origin),
    amount_type_color: colorOf(row.category_id, row.plan_name),
    ...(byMonth ? { month: Number(row.time.slice(5)) } : { date: row.time }),
    flow_time: row.flow_time,
    amount_type_count: row.count,
    plan_name: row.plan_name,
    // People talk about bills, not about sums.
    comments: [],
    reactions: [],
  }))
}
