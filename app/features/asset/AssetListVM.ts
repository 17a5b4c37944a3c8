import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { moved } from '../../ui/ReorderList'
import { assetAccountsController } from './AssetAccountsController'

/** All accounts of the person. */
export class AssetListVM extends BaseViewModel {
  private readonly controller = assetAccountsController()
  /** Others show them too, so they don't end with this page. */
  readonly netAssets = this.controller.netAssets
  readonly accounts = this.controller.accounts
  readonly loadState = this.controller.loadState

  override initViewModel(): void {
    trackEvent('asset_show')
  }

  retry(): Promise<void> {
    return this.controller.fetchAssetAccounts()
  }

  moveAssetAccount(from: number, to: number): Promise<void> {
    this.accounts.replaceObservableList(moved(this.accounts.items, from, to))
    return this.controller.saveAssetOrder()
  }

  openAssetEditorForAdd(): void {
    void appRouter().push('/asset/account_add', { from: '资产管理-添加账户' })
  }
}
