import type { SelectQueryBuilder } from 'kysely'
import type { Period } from '../../../shared/periods'
import { billsOf, enteredKinds, isWithin, newestFirst } from '../../core/book'
import type { Database } from '../../core/database'
import { memoryFor } from '../../core/memory'
import { nextSize } from '../../core/nextSize'
import { Refusal } from '../../core/Refusal'
import { Shares } from '../../core/Shares'
import type { Bill, Schema } from '../../core/schema'
import { afterTurn, othersFirst } from '../../core/Turns'

export type Bills = SelectQueryBuilder<Schema, 'bill', object>

export const allDays: Period = { from: '', until: '~' }

/** So many bills are worked through at once, and those of the rest of a day. */
const usualSize = 1000
/** Where SQLite only looks at them. */
export const lookedThrough = 10_000
/** Bills of the first piece: where each has to come from the disk it takes a hundred times as long. */
const firstSize = 500
/** More take seconds to write and to read. */
const mostInAnswer = 20_000
/**
 * Characters of what people have written there, and of the addresses of pictures: of the latter a bill may have 2,000. A
 * month always has fewer, whatever the partner has filled it with.
 */
const longestInAnswer = 15_000_000

interface Stretch extends Period {
  /** The day before which the period has more, if it has. */
  rest: string | null
}

/** The last days of a period that have so many of the bills, or the whole period where there are fewer. */
export async function lastStretch(bills: Bills, { from, until }: Period, size = firstSize): Promise<Stretch> {
  const first = await bills
    .where(isWithin({ from, until }))
    .select('day')
    .orderBy('day', 'desc')
    .offset(size)
    .limit(1)
    .executeTakeFirst()
  return first && first.day > from ? { from: first.day, until, rest: first.day } : { from, until, rest: null }
}

/** What was done with many bills, step by step. */
export interface BillsChanged {
  /** Whose book it was. Another match may have begun since. */
  pair_id: number | undefined
  count: number
  rest: Stretch['rest']
}

/** A period in whole days, the last ones first. Others get their turn in between. */
export async function* stretchesOf(
  bills: Bills,
  { from, until }: Period,
  size = usualSize,
): AsyncGenerator<Period> {
  let some = firstSize
  for (let rest: string | null = until; rest !== null; ) {
    if (rest !== until) await othersFirst()
    const begin = performance.now()
    const stretch = await lastStretch(bills, { from, until: rest }, some)
    yield stretch
    rest = stretch.rest
    some = nextSize(some, begin, size)
  }
}

/** Before something reads the bills of a period in one piece: from the disk they come some at a time. */
export async function readAhead(bills: Bills, period: Period): Promise<void> {
  for await (const stretch of stretchesOf(bills, period, lookedThrough))
    await bills
      .where(isWithin(stretch))
      .select(({ fn }) => fn.max('remark').as('last'))
      .execute()
}

/** What somebody has entered in whatever book, some whole days of one at a time. */
export async function* enteredAnywhere(db: Database, userId: number): AsyncGenerator<{ some: Bills }> {
  const pairs = await db
    .selectFrom('pair_member')
    .select('pair_id as id')
    .where('user_id', '=', userId)
    .execute()
  for (const pair of [null, ...pairs]) {
    await othersFirst()
    const bills = billsOf(db, { userId, pair })
    for await (const stretch of stretchesOf(bills, allDays, lookedThrough)) {
      const own = bills.where('author_id', '=', userId).where('flow_type', 'in', enteredKinds)
      yield { some: own.where(isWithin(stretch)) }
    }
  }
}

export function requireFitting(count: number, length = 0): void {
  if (count > mostInAnswer || length > longestInAnswer) throw new Refusal('账单太多了，请选择更短的时间')
}

/** Bytes of the server's memory that lists take until they are written. Whoever has a long one may ask when many others do. */
const memory = new Shares({
  each: Number.POSITIVE_INFINITY,
  all: memoryFor(800 * 1024 * 1024, 0.4),
})
/** Of bills, as they are read and as they are shown. Their texts are there twice. */
export const memoryOf = (bills: Bill[]) => 2000 * bills.length + 4 * lengthOf(bills)

const lengthOf = (bills: Bill[]) =>
  bills.reduce((sum, { images, remark }) => sum + images.length + remark.length, 0)

/** For something long, until the answer with it is written. Whoever holds most is refused where there is too little for all. */
export function memoryForList() {
  let isTooMuch = false
  const share = memory.begin(crypto.randomUUID(), () => {
    isTooMuch = true
  })
  return {
    take(size: number): void {
      share.grow(size)
      if (isTooMuch) throw new Refusal('服务器繁忙，请稍后再试', 503)
    },
    end: () => afterTurn(share.end),
  }
}

/** More than a stretch of a book has. An account may have payments of many books on one day. */
const mostRead = 2000

/**
 * The bills of a period, the newest first, some whole days at a time or parts of one that has very many. Refused where one
 * answer can't hold them. Few bills that no index finds are looked for among `all`.
 */
export async function* listed(bills: Bills, period: Period, all?: Bills): AsyncGenerator<Bill[]> {
  let [count, length] = [0, 0]
  const room = memoryForList()
  try {
    for await (const stretch of all ? stretchesOf(all, period, lookedThrough) : stretchesOf(bills, period)) {
      const ofStretch = bills.where(isWithin(stretch)).selectAll().$call(newestFirst).limit(mostRead)
      for (let [read, isMore] = [0, true]; isMore; read += mostRead) {
        if (read > 0) await othersFirst()
        const some = await ofStretch.offset(read).execute()
        count += some.length
        length += lengthOf(some)
        requireFitting(count, length)
        room.take(memoryOf(some))
        yield some
        isMore = some.length === mostRead
      }
    }
  } finally {
    room.end()
  }
}
