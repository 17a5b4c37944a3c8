import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect } from 'kysely'
import { expect, test } from 'vitest'
import { migrate } from '../migrate'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as scheduledBills from './0007-scheduled-bills'
import * as budgets from './0014-budgets'

test('what a pair wanted to spend at most becomes its shared budget', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  const before = { 1: firstBook, 7: scheduledBills }
  await migrate(db, before)
  sqlite.exec(`
    insert into pair (id, started_at) values (7, '');
    insert into month_target values (7, 2026, 11, 100, 0, 5), (7, 2026, 12, 100, 900, 5);
  `)
  await migrate(db, { ...before, 14: budgets })
  expect(await db.selectFrom('month_budget').selectAll().execute()).toEqual([
    { id: 1, pair_id: 7, owner_id: null, year: 2026, month: 12, total: 900 },
  ])
  expect(await db.selectFrom('month_target').select('income').execute()).toHaveLength(2)
  await db.destroy()
})
