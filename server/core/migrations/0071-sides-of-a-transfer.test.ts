import Sqlite from 'better-sqlite3'
import { Kysely, SqliteDialect } from 'kysely'
import { expect, test } from 'vitest'
import { migrate } from '../migrate'
import type { Schema } from '../schema'
import * as firstBook from './0001-first-book'
import * as waysToSignIn from './0004-ways-to-sign-in'
import * as talkAboutBills from './0006-talk-about-bills'
import * as callsCountOnce from './0009-calls-count-once'
import * as sidesOfATransfer from './0071-sides-of-a-transfer'

test('the entries of earlier transfers are tied together by the calls that made them', async () => {
  const sqlite = new Sqlite(':memory:')
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  const before = { 1: firstBook, 4: waysToSignIn, 6: talkAboutBills, 9: callsCountOnce }
  await migrate(db, before)
  const bill = (id: number, kind: string) =>
    `insert into bill (id, author_id, acted_by, flow_type, amount, category_id, category_name, category_icon, remark,
      day, flow_time, auto, asset_name, asset_icon, images, request_id)
      values (${id}, 1, 1, '${kind}', 100, 0, '', '', '', '2026-12-01', '', 0, '', '', '[]', ${id});`
  sqlite.exec(`
    insert into user (id, nickname, match_code, registered_at) values (1, 'Anna', '1', '');
    ${bill(1, 'expense')} ${bill(2, 'transfer')} ${bill(3, 'transfer')} ${bill(4, 'transfer')}
    insert into carried_out values
      (1, 'POST /api/flows', 'a', '', '1'), (1, 'POST /api/asset/transfer', 'b', '', '[2,3]');
  `)
  await migrate(db, { ...before, 71: sidesOfATransfer })
  expect(sqlite.prepare('select transfer_id from bill order by id').pluck().all()).toEqual([null, 2, 2, null])
  await db.destroy()
})
