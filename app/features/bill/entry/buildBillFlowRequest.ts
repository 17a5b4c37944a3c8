import {
  dayPattern,
  formatDate,
  minutePattern,
  parseDate,
  parseLocalDateTime,
} from '../../../../shared/dates'
import type { AssetAccountModel } from '../../../../shared/records/asset'
import { type BillFlowRequest, FlowType } from '../../../../shared/records/bill'
import { readSelectedAssetAccount } from '../../asset/latestAsset'
import type { BillEditArguments } from './billEditArguments'

/** The bill that the editor is opened on. A new one is of today, and booked on the account of the last. */
export function buildBillFlowRequest(given: BillEditArguments): BillFlowRequest {
  // What a recognised bill came with goes back with seconds.
  const written = (moment: Date | null, pattern: string) =>
    formatDate(moment ?? new Date(), moment && given.fromOCR ? `${minutePattern}:00` : pattern)
  const { linkedAccout: asset_name, linkedAccountId, linkedAccountIcon } = given
  return {
    id: null,
    date: written(parseLocalDateTime(given.time) ?? parseDate(given.time, 'yyyy-M-d'), dayPattern),
    flow_time: written(parseLocalDateTime(given.flowTime), minutePattern),
    // Both are filled in when it is saved.
    amount: 0,
    amount_user: null,
    flow_type: (given.type === '1' ? FlowType.income : FlowType.expense).value,
    amount_type: given.amountType ?? '',
    amount_type_id: given.amountTypeId,
    amount_type_icon: given.amountTypeIcon,
    remark: given.remark || null,
    auto: given.auto,
    images: given.images,
    comments: given.comments,
    reactions: given.reactions,
    ...(given.billID || asset_name
      ? { asset_name, asset_id: linkedAccountId || null, asset_icon: linkedAccountIcon }
      : assetFieldsOf(readSelectedAssetAccount())),
  }
}

export const assetFieldsOf = (account: AssetAccountModel | null) => ({
  asset_id: account?.id ?? null,
  asset_name: account?.name ?? '',
  asset_icon: account?.icon ?? '',
})
