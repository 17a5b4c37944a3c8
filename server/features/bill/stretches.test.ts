import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { aBill, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/** The longest time for which nobody else got a turn, as a part of all that the work took. */
async function longestPiece(work: () => Promise<unknown>): Promise<number> {
  const begin = performance.now()
  let [last, longest, isOver] = [begin, 0, false]
  const look = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    if (!isOver) setImmediate(look)
  }
  look()
  await work()
  isOver = true
  return longest / (performance.now() - begin)
}

test('others get their turn while a long list or an export is put together', async () => {
  const { anna } = await server.aPair()
  await anna.send('POST', '/api/flows', aBill({ date: '2025-01-01' }))
  const { db } = server.services
  const { id, ...row } = await db.selectFrom('bill').selectAll().executeTakeFirstOrThrow()
  const copied = Object.keys(row).filter((column) => !['day', 'request_id'].includes(column))
  const columns = sql.join(copied.map((column) => sql.ref(column)))
  await sql`insert into bill (day, request_id, ${columns})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 15000)
    select date('2025-01-01', '+' || (n % 365) || ' days'), n, ${columns} from number, bill where id = ${id}`.execute(
    db,
  )
  for (const path of [
    'expense?begin=2025-01-01&end=2025-12-31',
    'export?start_date=2000-01-01&end_date=2050-12-31',
  ]) {
    const headers = { Authorization: `Bearer ${anna.token}` }
    const call = async () => (await fetch(`${server.address}/api/flows/${path}`, { headers })).arrayBuffer()
    expect(await longestPiece(call), path).toBeLessThan(0.5)
  }
})
