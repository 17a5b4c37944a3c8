import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sql } from 'kysely'
import { startTestServer } from '../server/testing'

const people = 50_000

/** The server's time for the welfare centre while so many take part, and for giving each a share. */
export async function measureCashPool(runs: number): Promise<{ centre: number[]; division: number }> {
  const dataFolder = mkdtempSync(join(tmpdir(), 'pocket-bench-'))
  const server = await startTestServer({ dataFolder })
  const { db } = server.services
  const person = await server.aPerson()
  const open = async () => {
    const start = performance.now()
    await person.send('GET', '/api/reward/v2/homepage')
    return performance.now() - start
  }
  await open()
  const numbers = sql`with recursive number (value) as (select 1 union all select value + 1 from number where value < ${people})`
  await sql`${numbers} insert into user (nickname, registered_at) select '啾友' || value, '' from number`.execute(
    db,
  )
  await sql`insert into cash_pool_member (pool_id, user_id, tasks, last_task_at)
    select 1, id, 1 + id % 40, id from user`.execute(db)

  const centre = []
  for (let run = 0; run < runs; run += 1) centre.push(await open())
  await db.updateTable('cash_pool').set({ ends_at: Date.now() }).execute()
  const division = await open()
  await server.stop()
  rmSync(dataFolder, { recursive: true })
  return { centre, division }
}
