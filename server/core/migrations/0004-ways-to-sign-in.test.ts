import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect } from 'kysely'
import { expect, test } from 'vitest'
import { migrate } from '../migrate'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as waysToSignIn from './0004-ways-to-sign-in'

test('people keep their number, their sign-in and their place in the book', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  await migrate(db, { first: firstBook })
  sqlite.exec(`
    insert into user (id, phone, nickname, match_code, registered_at) values (7, '+8613800000001', 'Anna', '1', '');
    insert into session values ('hash', 7, '', null);
    insert into pair (id, started_at) values (3, '');
    insert into pair_member values (3, 7, null);
  `)
  await migrate(db, { first: firstBook, second: waysToSignIn })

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

test('an update that breaks off leaves the book as it was', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  await migrate(db, { first: firstBook })
  const tables = () => sqlite.prepare('select sql from sqlite_master order by name').all()
  const before = tables()
  const failing = { up: () => Promise.reject(new Error('killed')) }
  await expect(migrate(db, { first: firstBook, second: waysToSignIn, third: failing })).rejects.toThrow(
    'killed',
  )
  expect(tables()).toEqual(before)
  await migrate(db, { first: firstBook, second: waysToSignIn })
  expect(tables()).not.toEqual(before)
  await db.destroy()
})
