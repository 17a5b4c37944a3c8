import { isJsonObject, jsonMapOf, readJsonMap, readJsonString } from '../../../shared/json'
import { AssetAccountModel } from '../../../shared/records/asset'
import { getLogger } from '../../core/log'
import { definePage, type FeaturePages, type RouteState } from '../../core/router'
import { AssetDetailPage } from './AssetDetailPage'
import { AssetDetailVM } from './AssetDetailVM'
import { AssetEditPage } from './AssetEditPage'
import { AssetEditVM } from './AssetEditVM'
import { AssetListVM } from './AssetListVM'
import { AssetManagePage } from './AssetManagePage'
import { AssetTransferPage } from './AssetTransferPage'
import { AssetTransferVM } from './AssetTransferVM'

/** Opened without one, as by its address, a page shows an empty account. */
function accountIn({ extra }: RouteState, key: string): AssetAccountModel {
  const account = isJsonObject(extra) ? extra[key] : undefined
  if (isJsonObject(account)) return AssetAccountModel.fromJson(account)
  getLogger('AppLog').warning(`${key} must be provided`)
  return AssetAccountModel.fromJson({})
}

export const pages: FeaturePages = {
  '/asset': definePage({ viewModel: () => new AssetListVM(), view: AssetManagePage }),
  '/asset/detail': definePage({
    viewModel: (state) => new AssetDetailVM(accountIn(state, 'itemInfo')),
    view: AssetDetailPage,
  }),
  '/asset/account_add': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      return new AssetEditVM(
        AssetAccountModel.fromJson(readJsonMap(given, 'item')),
        readJsonString(given, 'from'),
      )
    },
    view: AssetEditPage,
  }),
  '/asset/transfer': definePage({
    viewModel: (state) => new AssetTransferVM(accountIn(state, 'defaultTurnOutAccount')),
    view: AssetTransferPage,
  }),
}
