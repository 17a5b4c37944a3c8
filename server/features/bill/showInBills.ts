import type { Api } from '../../core/Api'
import { bookOf, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Bill } from '../../core/schema'
import { billChanged } from './messages'
import { allDays, type Bills, stretchesOf } from './stretches'

type Shown = Partial<Pick<Bill, 'category_name' | 'category_icon' | 'asset_name' | 'asset_icon'>>

/**
 * Bills keep names and pictures of what they belong to as text. After one of these has changed all bills follow, some at
 * a time, and the partner of whoever has changed it hears of them. Done again it changes nothing.
 */
export async function showInBills(
  api: Api,
  userId: number,
  billsIn: (db: Database) => Bills,
  shownNow: (change: Change) => Promise<Shown | undefined>,
): Promise<void> {
  for await (const stretch of stretchesOf(billsIn(api.services.db), allDays)) {
    await api.change(async (change, tell) => {
      const shown = await shownNow(change)
      if (!shown) return
      const { numUpdatedRows } = await change
        .updateTable('bill')
        .set(shown)
        .where('id', 'in', billsIn(change).where(isWithin(stretch)).select('id'))
        .where(({ eb, or }) =>
          or(Object.entries(shown).map(([column, value]) => eb(column as keyof Shown, '!=', value))),
        )
        .executeTakeFirstOrThrow()
      const { partner } = await bookOf(change, userId)
      if (numUpdatedRows > 0 && partner) await tell(partner.id, billChanged(0))
    })
  }
}
