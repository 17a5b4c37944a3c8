import { type Field, lenient, listOf, record, type ValueOf } from '../record'
import { HistorySelectRangeType } from './billChoices'

const { optionalInt, optionalText } = lenient

const pairing = {
  both_count: optionalInt,
  end_date: optionalText,
  match_id: optionalInt,
  self_avatar: optionalText,
  self_count: optionalInt,
  self_id: optionalInt,
  self_nickname: optionalText,
  start_date: optionalText,
  ta_avatar: optionalText,
  ta_count: optionalInt,
  ta_id: optionalInt,
  ta_nickname: optionalText,
  total_count: optionalInt,
  self_gender: optionalInt,
  ta_gender: optionalInt,
}

/** Chosen on the phone, and never in the JSON. */
const range: Field<HistorySelectRangeType> = {
  read: () => HistorySelectRangeType.me,
  write: () => undefined,
}

/** A pairing that has ended, and whose bills of it are to be brought back. */
export const MatchHistoryModel = record(
  {
    ...pairing,
    /** In which its bills were entered. */
    currency_code: optionalText,
    range,
  },
  { written: Object.keys(pairing) as (keyof typeof pairing)[] },
)
export type MatchHistoryModel = ValueOf<typeof MatchHistoryModel>

export const MatchHistoryListModel = record({ histories: listOf(MatchHistoryModel) })
