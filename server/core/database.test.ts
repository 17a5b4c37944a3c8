import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { sql } from 'kysely'
import { expect, test, vi } from 'vitest'
import { type Database, openDatabase } from './database'

test('a new book has been through every migration', async () => {
  const db = await openDatabase(null)
  const { rows } = await sql<{ name: string }>`select name from kysely_migration order by name`.execute(db)
  const files = readdirSync(new URL('./migrations/', import.meta.url))
  expect(rows.map(({ name }) => `${name}.ts`)).toEqual(
    files.filter((name) => !name.includes('.test.')).sort(),
  )
  await db.destroy()
})

test('a change is carried out although a command writes to the same book', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pocket-book-'))
  const [server, command] = [await openDatabase(folder), await openDatabase(folder)]
  const write = (db: Database) => sql`insert into note (x) values (1)`.execute(db)
  await sql`create table note (x)`.execute(server)
  // Here it would wait for the very change that waits for it.
  await sql`pragma busy_timeout = 0`.execute(command)
  await server.transaction().execute(async (change) => {
    await sql`select * from note`.execute(change)
    await expect(write(command)).rejects.toThrow('locked')
    await write(change)
  })
  await write(command)
  for (const db of [server, command]) await db.destroy()
  rmSync(folder, { recursive: true })
})

test('what was written during a copy of the book comes into it later, while nobody waits', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pocket-book-'))
  const db = await openDatabase(folder)
  await sql`create table note (x)`.execute(db)
  const write = (bytes: number) =>
    db.transaction().execute((change) => sql`insert into note values (zeroblob(${bytes}))`.execute(change))
  const waiting = async () => {
    const pages = sql<{ log: number; checkpointed: number }>`pragma wal_checkpoint(NOOP)`
    const { rows } = await pages.execute(db)
    return rows.reduce((sum, { log, checkpointed }) => sum + log - checkpointed, 0)
  }
  const copy = new Sqlite(join(folder, 'book.db'))
  copy.exec('begin; select * from note')
  await write(10_000_000)
  copy.close()
  await write(1)
  expect(await waiting()).toBeGreaterThan(2000)
  await vi.waitFor(async () => expect(await waiting()).toBeLessThan(10))
  await db.destroy()
  rmSync(folder, { recursive: true })
})
