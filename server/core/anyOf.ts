import { sql } from 'kysely'

/** A list of any length as one value: SQLite takes only so many, and would read a new query for each length. */
export const anyOf = <Value extends number | string = number>(values: Iterable<Value>) =>
  sql<Value>`(select value from json_each(${JSON.stringify([...values])}))`
