import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect } from 'kysely'
import { expect, test } from 'vitest'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as waysToSignIn from './0004-ways-to-sign-in'

test('people keep their number, their sign-in and their place in the book', async () => {
  const sqlite = new Sqlite(':memory:')
  sqlite.pragma('foreign_keys = ON')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  await firstBook.up(db)
  sqlite.exec(`
    insert into user (id, phone, nickname, match_code, registered_at) values (7, '+8613800000001', 'Anna', '1', '');
    insert into session values ('hash', 7, '', null);
    insert into pair (id, started_at) values (3, '');
    insert into pair_member values (3, 7, null);
  `)
  await db.connection().execute((connection) => waysToSignIn.up(connection))

  expect(await db.selectFrom('identity').selectAll().execute()).toEqual([
    { user_id: 7, kind: 'phone', subject: '+8613800000001' },
  ])
  expect(await db.selectFrom('session').select('user_id').execute()).toEqual([{ user_id: 7 }])
  expect(sqlite.pragma('foreign_key_check')).toEqual([])
  expect(sqlite.pragma('foreign_keys', { simple: true })).toBe(1)
  const next = await db
    .insertInto('user')
    .values({ nickname: 'Ben', registered_at: '' })
    .returning('id')
    .executeTakeFirst()
  expect(next).toEqual({ id: 8 })
  await db.destroy()
})
