import type { VaultModel } from '../../../shared/records/vault'
import { appRouter } from '../../core/router'

/** Its page begins with what is known already. */
export function openVault(vault: VaultModel): Promise<void> {
  return appRouter().push('/vault/detail', { ...vault })
}
