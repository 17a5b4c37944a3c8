import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect, sql } from 'kysely'
import { expect, test } from 'vitest'
import { migrate } from '../migrate'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as waysToSignIn from './0004-ways-to-sign-in'
import * as scheduledBills from './0007-scheduled-bills'
import * as categoriesOfABook from './0012-categories-of-a-book'
import * as budgets from './0014-budgets'
import * as whoHasBroughtIt from './0074-who-has-brought-it'
import * as ownCategoriesStay from './0213-own-categories-stay'

test('each of two who share a book gets an own list, without the names that the other one has given', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  const before = { 1: firstBook, 4: waysToSignIn, 7: scheduledBills, 12: categoriesOfABook, 14: budgets }
  await migrate(db, before)
  for (const table of ['plan', 'wish', 'journal_entry']) sqlite.exec(`create table ${table} (id integer)`)
  await migrate(db, { ...before, 74: whoHasBroughtIt })
  sqlite.exec(`
    alter table category add column first_id integer;
    insert into user (id, nickname, match_code, registered_at)
      values (1, 'Anna', '1', ''), (2, 'Ben', '2', ''), (3, 'mascot', null, '');
    insert into pair (id, started_at) values (7, '');
    insert into pair_member values (7, 1, null), (7, 2, null);
  `)
  const food = await sql<{ id: number }>`select id from category where name = '餐饮'`.execute(db)
  const first = food.rows[0]?.id
  sqlite.exec(`
    insert into category (id, pair_id, flow_type, name, picture, sort, active, custom, made_by, first_id) values
      (901, 7, 'expense', '坏', 'x', 1, 1, 0, 2, ${first}), (902, 7, 'expense', '早茶', 'x', 2, 1, 1, 1, null),
      (903, 7, 'expense', '交通', 'x', 3, 1, 0, null, null);
  `)
  await migrate(db, { ...before, 74: whoHasBroughtIt, 213: ownCategoriesStay })
  const own = sqlite.prepare(
    `select group_concat(name || shared_id, ' ' order by shared_id) from category where user_id = ?`,
  )
  expect([1, 2, 3].map((id) => own.pluck().get(id))).toEqual([
    '餐饮901 早茶902 交通903',
    '坏901 交通903',
    null,
  ])
  await db.destroy()
})
