import { type Field, objectOf, optionalListOf, record, required, strict, type ValueOf } from '../record'

/** All bills of a day in one category. */
export const ReceiptLineModel = record({
  amount_type: required(strict.text),
  count: required(strict.int),
  /** cents; negative for expenses */
  sub_total: strict.int,
})
export type ReceiptLineModel = ValueOf<typeof ReceiptLineModel>

const figure: Field<number | null> = strict.int
const lines: Field<ReceiptLineModel[] | null> = required(optionalListOf(ReceiptLineModel))

/** One owner's side of the receipt. Everything is unset when the server sent no such side. */
export const ReceiptDetailModel = record({
  amounts: lines,
  balance: figure,
  expense: figure,
  income: figure,
})
export type ReceiptDetailModel = ValueOf<typeof ReceiptDetailModel>

const noReceiptDetail: ReceiptDetailModel = {
  amounts: null,
  balance: null,
  expense: null,
  income: null,
}

const present = objectOf(ReceiptDetailModel)
const side: Field<ReceiptDetailModel> = {
  read: (json, key) => ((json[key] ?? null) === null ? noReceiptDetail : present.read(json, key)),
  write: present.write,
}

/** What a day brought and cost, as a shop would print it. */
export const ReceiptModel = record({
  date: strict.text,
  match_detail: side,
  other_detail: side,
  receipt_number: strict.text,
  self_detail: side,
  total_balance: strict.int,
  total_expense: strict.int,
  total_income: strict.int,
  total_store: strict.int,
  waiter: strict.text,
})
export type ReceiptModel = ValueOf<typeof ReceiptModel>
