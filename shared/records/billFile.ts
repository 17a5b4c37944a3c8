import type { JsonObject } from '../json'
import { lenient, listOf, optionalListOf, type RecordType, record, type ValueOf } from '../record'

const asItIs: RecordType<JsonObject> = { fromJson: (json) => json, toJson: (json) => json }

/** What was found in a bill file: nothing of it is saved yet. Amounts are cents. */
export const ImportSummaryModel = record({
  expense: lenient.int,
  expense_count: lenient.int,
  income: lenient.int,
  income_count: lenient.int,
  /** Day by day. */
  list: optionalListOf(asItIs),
  /** What else stands in the file and makes no bill, as the person reads it. */
  left_out: lenient.texts,
})
export type ImportSummaryModel = ValueOf<typeof ImportSummaryModel>

/** Why a bill that was found may be in the book: people don't type the minute, and enter some a day late. */
export const doubtsByBook = { sameDay: '当天有同额账单', nextDay: '次日有同额账单' }

export const mayBeBooked = ({ in_book, doubt }: { in_book: boolean; doubt: string }) =>
  in_book || Object.values(doubtsByBook).includes(doubt)

/** Whether each bill of a list is in the book by now, or may be. */
export const BookedMarksModel = record({
  list: listOf(record({ in_book: lenient.flag, doubt: lenient.text })),
})
