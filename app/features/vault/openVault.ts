import type { VaultModel } from '../../../shared/records/vault'
import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'

export const vaultIsGone = '这个小金库已经注销了'

/** Leads to where one is made. `from` names the place that asked. */
export function openNewVault(from: string): Promise<void> {
  const page = appRouter().push<void>('/vault', { from })
  trackEvent('xjk_built_ck')
  return page
}

/** Shows one. Its page begins with what is known already. */
export function openVaultDetail(vault: VaultModel): Promise<void> {
  return appRouter().push('/vault/detail', { ...vault })
}
