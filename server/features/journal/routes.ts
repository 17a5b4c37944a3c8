import { addDays, daysFrom, daysInMonth, padTwoDigits, parseDate } from '../../../shared/dates'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api, Call, Tell } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { type Book, bookOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import type { Bill, JournalEntry } from '../../core/schema'
import { shownBills } from '../bill/shownBill'
import { changedEntry, newEntry } from './rules'
import { statuses } from './statuses'
import { entriesOf, linkedBills, offeredBills, saveEntry } from './store'

export function journalRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/journal/status', {}, async ({ origin }) => ({
    list: statuses.map(({ image_male, image_female, ...status }) => ({
      ...status,
      image_male: shownAddress(image_male, origin),
      image_female: shownAddress(image_female, origin),
    })),
  }))

  /** A calendar month, whatever day the book's months begin on. Each day has an entry, in their order. */
  api.on('GET', '/api/journals', { query: monthQuery }, async ({ caller, query, origin }) => {
    const { year, month } = query
    const days = daysFrom(`${year}-${padTwoDigits(month)}-01`, 1, daysInMonth(year, month))
    const [from = ''] = days
    const book = await bookOf(db, caller.id)
    const entries = await entriesOf(db, book, { from, until: addDays(from, days.length) })
    return Object.fromEntries(
      days.map((day) => {
        const { self, ta } = sidesOf(
          book,
          entries.filter((entry) => entry.day === day),
        )
        const shown = {
          desc: describe(self, ta),
          self: shownStatus(self, origin),
          ta: shownStatus(ta, origin),
        }
        return [day, self || ta ? shown : null]
      }),
    )
  })

  api.on('GET', '/api/journal/:day', {}, async ({ caller, param, origin }) => {
    const day = param('day')
    if (!parseDate(day)) throw new Refusal('日期不正确')
    const book = await bookOf(db, caller.id)
    const { self, ta } = sidesOf(book, await entriesOf(db, book, { from: day, until: addDays(day, 1) }))
    const offered = book.pair ? await offeredBills(db, book, day) : []
    return {
      desc: describe(self, ta),
      self: await shownEntry(db, book, day, self, origin, offered),
      ta: await shownEntry(db, book, day, ta, origin),
    }
  })

  api.on('POST', '/api/journal', { body: newEntry }, (call) =>
    save(api, call, async (change, book) => {
      if (call.body.date > call.phoneTime) throw new Refusal('无法添加未来日期的状态哦')
      const owned = { user_id: call.caller.id, day: call.body.date }
      return saveEntry(change, book, owned, call.body, call.stored)
    }),
  )

  api.on('PUT', '/api/journal/:id{[0-9]+}', { body: changedEntry }, (call) =>
    save(api, call, async (change, book) => {
      const owned = await change
        .selectFrom('journal_entry')
        .select(['user_id', 'day'])
        .where('id', '=', Number(call.param('id')))
        .where('user_id', '=', call.caller.id)
        .executeTakeFirst()
      if (!owned) throw new Refusal('这条打卡记录已不存在，再次保存会新记一条', 404)
      return saveEntry(change, book, owned, call.body, call.stored)
    }),
  )
}

/** The partner sees it at once; the phone that has saved it follows by itself. */
function save(
  api: Api,
  call: Call<unknown, unknown>,
  write: (change: Change, book: Book) => Promise<number>,
): Promise<{ id: number }> {
  return api.once(call, async (change, tell: Tell) => {
    const book = await bookOf(change, call.caller.id)
    const id = await write(change, book)
    if (book.partner) await tell(book.partner.id, { type: TMMessageBodyType.journalChange })
    return { id }
  })
}

type Entry = JournalEntry | undefined

const sidesOf = ({ userId }: Book, entries: JournalEntry[]) => ({
  self: entries.find((entry) => entry.user_id === userId),
  ta: entries.find((entry) => entry.user_id !== userId),
})

/** "我：鼓鼓的，Ta：瘪了" */
const describe = (self: Entry, ta: Entry) =>
  [self && `我：${self.title}`, ta && `Ta：${ta.title}`].filter(Boolean).join('，')

const shownStatus = (entry: Entry, origin: string) => ({
  id: entry?.id ?? 0,
  title: entry?.title ?? '',
  image: entry ? shownAddress(entry.image, origin) : '',
  content: entry?.content ?? '',
})

async function shownEntry(
  db: Database,
  book: Book,
  day: string,
  entry: Entry,
  origin: string,
  offered?: Bill[],
) {
  const linked = entry ? await linkedBills(db, book, entry) : []
  return {
    ...shownStatus(entry, origin),
    date: day,
    default_title: entry?.default_title ?? '',
    status_id: entry?.status_id ?? 0,
    flow_ids: linked.map(({ id }) => id),
    flows: await shownBills(db, offered ?? linked, origin),
  }
}
