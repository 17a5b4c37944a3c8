import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

/** "http://192.168.1.5:5180/files/a.png" becomes "/files/a.png": each phone may reach the server elsewhere. */
export async function up(db: Kysely<Schema>): Promise<void> {
  for (const table of ['user', 'pair_member']) {
    const path = sql`substr(avatar, instr(substr(avatar, 9), '/') + 8)`
    await sql`update ${sql.table(table)} set avatar = ${path}
      where avatar like 'http%' and ${path} like '/files/%'`.execute(db)
  }
}
