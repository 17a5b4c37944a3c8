import { z } from 'zod'
import type { Api } from '../../core/Api'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { VaultOperation } from '../../core/schema'
import { decide, linkIsGone, operationOf, questionOf, waiting } from './moveMoneyOnce'
import { yuan } from './store'

const opened = z.object({ number: z.string() })
const decided = opened.extend({ isConfirmed: z.boolean() })

/** Asked by the app's stand-in for Alipay, which knows only the number in its link. */
export function alipayRoutes(api: Api): void {
  const { hasStandIns, keys } = api.services
  if (!hasStandIns) return

  api.open('POST', '/stand-in/alipay/look', { body: opened }, ({ body }) =>
    api.change(async (change, tell) => {
      const operation = await operationOf(change, keys, body.number)
      const question = await questionOf(change, operation)
      const isOpen = operation.status === waiting
      if (operation.kind !== 'details') return { question, isOpen }
      if (!isOpen) throw new Refusal(linkIsGone)
      // Whoever finds the link later reads nothing.
      await decide(change, tell, operation, true)
      return { question: [question, ...(await lastMovements(change, operation))].join('\n'), isOpen: false }
    }),
  )

  api.open('POST', '/stand-in/alipay/decide', { body: decided }, ({ body }) =>
    api.change(async (change, tell) => {
      await decide(change, tell, await operationOf(change, keys, body.number), body.isConfirmed)
    }),
  )
}

/** Others needn't wait for an endless list. */
const mostShown = 1000

async function lastMovements(db: Database, { vault_id }: VaultOperation): Promise<string[]> {
  const records = await db
    .selectFrom('vault_record')
    .select(['amount', 'at', 'title'])
    .where('vault_id', '=', vault_id)
    .orderBy('id', 'desc')
    .limit(mostShown)
    .execute()
  return records.map(
    ({ amount, at, title }) => `${at} ${title} ${amount < 0 ? '-' : '+'}${yuan(Math.abs(amount))}`,
  )
}
