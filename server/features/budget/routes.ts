import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { monthQuery } from '../bill/rules'
import { targetsOf } from './targets'

export function budgetRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/targets', { query: monthQuery }, async ({ caller, query }) =>
    targetsOf(db, await bookOf(db, caller.id), query),
  )
}
