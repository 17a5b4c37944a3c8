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

/** Whether the book has a bill that was found elsewhere. */
export const bookMarks = {
  in_book: lenient.flag,
  /** Why it may have it all the same, as the person reads it. */
  maybe_in_book: lenient.text,
}

export const BookMarkModel = record(bookMarks)
export type BookMarkModel = ValueOf<typeof BookMarkModel>

/** Of each bill of a list. */
export const BookMarksModel = record({ list: listOf(BookMarkModel) })
