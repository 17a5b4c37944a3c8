import { type Kysely, type Migration, sql } from 'kysely'
import type { Schema } from './schema'

/**
 * Brings the tables up to date, all or nothing: a server that is killed on the way finds its book as it was.
 * Work that was done side by side may bring an earlier number later.
 */
export async function migrate(db: Kysely<Schema>, migrations: Record<string, Migration>): Promise<void> {
  await db.connection().execute(async (connection) => {
    // Inside a transaction SQLite doesn't switch them, and with them on a table that is made anew takes along
    // everything that belongs to its rows.
    await sql`pragma foreign_keys = off`.execute(connection)
    await sql`begin immediate`.execute(connection)
    try {
      await sql`create table if not exists kysely_migration (
        name varchar(255) not null primary key, timestamp varchar(255) not null
      )`.execute(connection)
      const { rows } = await sql<{ name: string }>`select name from kysely_migration`.execute(connection)
      const done = new Set(rows.map(({ name }) => name))
      for (const [name, { up }] of Object.entries(migrations)) {
        if (done.has(name)) continue
        await up(connection)
        const entry = sql`insert into kysely_migration values (${name}, ${new Date().toISOString()})`
        await entry.execute(connection)
      }
      await sql`commit`.execute(connection)
    } catch (error) {
      await sql`rollback`.execute(connection)
      throw error
    } finally {
      await sql`pragma foreign_keys = on`.execute(connection)
    }
  })
}
