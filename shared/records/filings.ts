import { lenient, record, type ValueOf } from '../record'

/** The numbers under which the authorities know the app; empty for one that it doesn't have. */
export const Filings = record({
  algorithm: lenient.text,
  model: lenient.text,
  site: lenient.text,
  /** Where they are looked up. */
  page: lenient.text,
})
export type Filings = ValueOf<typeof Filings>
