import type { Api } from '../../core/Api'

export function vaultRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/vaults', {}, async ({ caller }) => ({
    list: await db.selectFrom('vault').select(['id', 'name']).where('user_id', '=', caller.id).execute(),
  }))
}
