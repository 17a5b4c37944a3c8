import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { Kysely, Migrator, SqliteDialect, type Transaction } from 'kysely'
import * as firstBook from './migrations/0001-first-book'
import * as phoneReports from './migrations/0002-phone-reports'
import * as waysToSignIn from './migrations/0004-ways-to-sign-in'
import * as pairingsEnd from './migrations/0005-pairings-end'
import * as talkAboutBills from './migrations/0006-talk-about-bills'
import * as scheduledBills from './migrations/0007-scheduled-bills'
import * as signInsWait from './migrations/0008-sign-ins-wait'
import type { Schema } from './schema'

export type Database = Kysely<Schema>
/** Inside a transaction only this may be used: the database itself waits for its end, for ever. */
export type Change = Transaction<Schema>

/** In their order. A migration that has run anywhere never changes again. */
const migrations = {
  '0001-first-book': firstBook,
  '0002-phone-reports': phoneReports,
  '0004-ways-to-sign-in': waysToSignIn,
  '0005-pairings-end': pairingsEnd,
  '0006-talk-about-bills': talkAboutBills,
  '0007-scheduled-bills': scheduledBills,
  '0008-sign-ins-wait': signInsWait,
}

/** Opens the book, brings older data up to date, and makes it when there is none. `null` keeps it in memory. */
export async function openDatabase(folder: string | null): Promise<Database> {
  if (folder) mkdirSync(folder, { recursive: true })
  const sqlite = new Sqlite(folder ? join(folder, 'book.db') : ':memory:')
  sqlite.pragma('journal_mode = WAL')
  // What was confirmed survives even a power cut.
  sqlite.pragma('synchronous = FULL')
  sqlite.pragma('foreign_keys = ON')
  sqlite.pragma('busy_timeout = 5000')
  // SQLite's own `lower` knows only the letters a to z.
  sqlite.function('lower_case', { deterministic: true }, (text) => String(text).toLowerCase())
  const db = new Kysely<Schema>({ dialect: new SqliteDialect({ database: sqlite }) })
  const migrator = new Migrator({
    db,
    provider: { getMigrations: async () => migrations },
    // Work that was done side by side may bring an earlier number later.
    allowUnorderedMigrations: true,
  })
  const { error } = await migrator.migrateToLatest()
  if (error) throw error
  return db
}
