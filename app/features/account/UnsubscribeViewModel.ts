import { VaultListModel } from '../../../shared/records/vault'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { userService } from './UserService'

/** The page closes with true once the terms are read and no vault is left. */
export class UnsubscribeViewModel extends BaseViewModel {
  readonly hasRead = new Observable(false)
  /** Asked until the server has said so, once per visit. */
  private hasNoVault: boolean | null = null

  override initViewModel(): void {
    this.watchObservables([this.hasRead])
  }

  async confirm(): Promise<void> {
    this.hasNoVault ??= await whileLoading(isWithoutVault)
    if (this.hasNoVault) appRouter().popPageOf(this, true)
    else if (this.hasNoVault === false) showToast('请先注销账号下的所有小金库')
  }
}

/** Those of the partner don't count. Nothing without a fresh answer of the server. */
async function isWithoutVault(): Promise<boolean | null> {
  const reply = await apiGet('/api/vaults', VaultListModel, { page: 0 }, { isAsked: true })
  const list = reply.isKept ? null : reply.dataOnSuccess?.list
  return list ? !list.some(({ user_id }) => userService().isCurrentUserId(user_id)) : null
}
