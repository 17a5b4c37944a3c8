import { randomUUID } from 'node:crypto'
import { openDatabase } from '../server/core/database'
import type { NewBill } from '../server/core/schema'

/** Fills a server's book with copies of its first bill; what is different about each is given. */
export async function copyFirstBill(folder: string, copies: readonly Partial<NewBill>[]): Promise<void> {
  const db = await openDatabase(folder)
  const { id: _, ...bill } = await db.selectFrom('bill').selectAll().executeTakeFirstOrThrow()
  const bills = copies.map((copy) => ({ ...bill, request_id: randomUUID(), ...copy }))
  await db.transaction().execute(async (change) => {
    for (let start = 0; start < bills.length; start += 100)
      await change
        .insertInto('bill')
        .values(bills.slice(start, start + 100))
        .execute()
  })
  await db.destroy()
}
