import { isJsonObject } from '../../../shared/json'
import { AssetAccountModel } from '../../../shared/records/asset'
import { getLogger } from '../../core/log'
import { type StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { readStoredRecord } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { currentLoginToken } from '../account/LoginAuthStore'
import { userStore } from '../account/UserStore'

const key = 'select_asset_count_info'

/** Counts the loads: an answer that comes after a newer question is old. */
const loads = single(() => ({ asked: 0 }))

/** Remembers the account on which new bills are booked unless another is chosen. */
export async function loadLatestAsset(): Promise<void> {
  const token = currentLoginToken()
  const number = ++loads().asked
  const { dataOnSuccess: reply, isKept } = await apiGet('/api/asset/latest')
  // A late answer must not leave anything to whoever signs in next.
  if (!reply || isKept || number !== loads().asked || token !== currentLoginToken()) return
  try {
    const { asset } = reply
    if (isJsonObject(asset)) storeSelectedAssetAccount(userStore(), AssetAccountModel.fromJson(asset))
    else if (asset) throw new TypeError(`no account: ${JSON.stringify(asset)}`)
    else storeSelectedAssetAccount(userStore(), null)
  } catch (error) {
    getLogger('BillCommonHelper').severe(`load latest asset error: ${error}`, error)
  }
}

export function storeSelectedAssetAccount(store: StoreBox, account: AssetAccountModel | null): void {
  setStoreValue(account ? AssetAccountModel.toJson(account) : '', key, store)
}

export const readSelectedAssetAccount = () => readStoredRecord(userStore(), key, AssetAccountModel)
