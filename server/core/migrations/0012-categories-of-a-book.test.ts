import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect } from 'kysely'
import { expect, test } from 'vitest'
import { migrate } from '../migrate'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as waysToSignIn from './0004-ways-to-sign-in'
import * as scheduledBills from './0007-scheduled-bills'
import * as categoriesOfABook from './0012-categories-of-a-book'

test('each book gets categories of its own, and its bills keep theirs', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  const before = { 1: firstBook, 4: waysToSignIn, 7: scheduledBills }
  await migrate(db, before)
  const bill = (id: number, pair: number | null, author: number, category: number) =>
    `insert into bill values (${id}, ${pair}, ${author}, ${author}, null, 'expense', 100, ${category}, '', '', '',
      '2026-12-01', '2026-12-01', 0, null, '', '', '[]', ${id});`
  sqlite.exec(`
    insert into user (id, nickname, match_code, registered_at)
      values (1, 'Anna', '1', ''), (2, 'Ben', '2', ''), (3, 'Cleo', '3', '');
    insert into pair (id, started_at) values (7, '');
    insert into pair_member values (7, 1, null), (7, 2, null);
    ${bill(1, 7, 1, 2)} ${bill(2, 7, 2, 2)} ${bill(3, null, 3, 2)} ${bill(4, 7, 1, 0)}
  `)
  await migrate(db, { ...before, 12: categoriesOfABook })

  const categories = sqlite.prepare(
    `select bill.id, category.pair_id, category.user_id, category.name
      from bill join category on category.id = category_id order by bill.id`,
  )
  expect(categories.all()).toEqual([
    { id: 1, pair_id: 7, user_id: null, name: '购物' },
    { id: 2, pair_id: 7, user_id: null, name: '购物' },
    { id: 3, pair_id: null, user_id: 3, name: '购物' },
  ])
  expect(sqlite.pragma('foreign_key_check')).toEqual([])
  await db.destroy()
})
