import { setTimeout as sleep } from 'node:timers/promises'
import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { deleteOlder } from './core/deleteOlder'
import { reportKeeper } from './features/operator/store'
import { startTestServer, type TestServer } from './testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const aReport = (id: number) => ({ id: `${id}`, kind: 'event', device_id: '', content: '{}', at: 0 })

test.each([
  {
    table: 'attempt',
    rows: 10_000,
    row: (id: number) => ({ kind: 'sms', subject: `${id}`, at: 0 }),
    clear: () => deleteOlder(server.services.db, 'attempt', 1),
  },
  {
    table: 'phone_report',
    rows: 4000,
    row: aReport,
    clear: () => reportKeeper(server.services.db, 1000)(null, [aReport(4000)]),
  },
] as const)(
  'of $table some hundred rows go at a time: each may lie at another place of a slow disk',
  async ({ table, rows, row, clear }) => {
    const { db } = server.services
    for (let first = 0; first < rows; first += 1000)
      await db
        .insertInto(table)
        .values(Array.from({ length: 1000 }, (_, index) => row(first + index)))
        .execute()
    await sql`create trigger ${sql.ref(`slow_${table}`)} after delete on ${sql.table(table)} begin
    delete from push where id = -(with recursive step (n) as (select 1 union all select n + 1 from step where n < 1000)
      select count(*) from step); end`.execute(db)
    const counts: number[] = [rows]
    let isOver = false
    const cleared = clear().then(() => {
      isOver = true
    })
    while (!isOver) {
      await sleep(0)
      const { count } = await db
        .selectFrom(table)
        .select(({ fn }) => fn.countAll<number>().as('count'))
        .executeTakeFirstOrThrow()
      counts.push(count)
    }
    await cleared
    expect(counts.at(-1)).toBeLessThan(10)
    expect(Math.max(...counts.slice(1).map((count, index) => (counts[index] ?? 0) - count))).toBeLessThan(
      1000,
    )
  },
)
