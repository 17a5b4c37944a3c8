import { type AssetAccountModel, NetAssetsModel } from '../../../shared/records/asset'
import { Observable } from '../../core/Observable'
import { ObservableList } from '../../core/ObservableList'
import { single } from '../../core/single'
import { apiGet, apiPut } from '../../net/apiRequest'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { BookFollower } from '../book/BookFollower'

/** The accounts of whoever is signed in, the same for all pages. Bills move them, so they follow the book. */
export class AssetAccountsController {
  /** What lies in all of them together, in cents. */
  readonly netAssets = new Observable(0)
  /** In the order that the person gave them. */
  readonly accounts = new ObservableList<AssetAccountModel>()
  readonly loadState = new Observable<NetLoadState>('loading')
  private following: { follower: BookFollower<NetAssetsModel>; end(): void } | null = null

  /** From the first use until the sign-out. */
  follow(): void {
    if (this.following) return
    const follower = new BookFollower<NetAssetsModel>({
      ask: (options) => apiGet('/api/assets', NetAssetsModel, undefined, options),
      show: ({ net_assets, list }) => {
        this.netAssets.value = net_assets
        this.accounts.replaceObservableList(list)
        this.loadState.value = 'done'
      },
      fail: () => {
        if (this.loadState.value === 'loading') this.loadState.value = 'error'
      },
      // They are a person's own, whatever becomes of the pairing.
      forget: null,
    })
    this.following = { follower, end: follower.follow() }
  }

  async fetchAssetAccounts(): Promise<void> {
    if (this.loadState.value === 'error') this.loadState.value = 'loading'
    await this.following?.follower.load({ isAsked: true })
  }

  async saveAssetOrder(): Promise<void> {
    const ids = this.accounts.items.map(({ id }) => id)
    await whileLoading(async () => {
      const reply = await apiPut('/api/asset/sort', { ids })
      // What was refused mustn't look done.
      if (!reply.isSuccess) return void this.following?.follower.load()
      await this.fetchAssetAccounts()
      showToast('修改成功')
    })
  }

  /** The next one on this phone finds nothing of them. */
  forget(): void {
    this.following?.end()
    this.following = null
    this.netAssets.value = 0
    this.accounts.clearList()
    this.loadState.value = 'loading'
  }
}

const controller = single(() => new AssetAccountsController())

export function assetAccountsController(): AssetAccountsController {
  const shared = controller()
  shared.follow()
  return shared
}

export const forgetAssetAccounts = () => controller().forget()
