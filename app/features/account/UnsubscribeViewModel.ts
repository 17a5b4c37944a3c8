import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'

/** The page closes with true once the terms are read and no vault is left. */
export class UnsubscribeViewModel extends BaseViewModel {
  readonly hasRead = new Observable(false)
  /** Asked once per visit. */
  private hasNoVault: Promise<boolean> | null = null

  override initViewModel(): void {
    this.watchObservables([this.hasRead])
  }

  async confirm(): Promise<void> {
    this.hasNoVault ??= whileLoading(isWithoutVault)
    if (await this.hasNoVault) appRouter().popPageOf(this, true)
    else showToast('请先注销账号下的所有小金库')
  }
}

/** Not when the server doesn't say so. */
async function isWithoutVault(): Promise<boolean> {
  const list = (await apiGet('/api/vaults')).dataOnSuccess?.list
  return Array.isArray(list) && list.length === 0
}
