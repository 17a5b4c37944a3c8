import type { BillFlowModel, BillFlowRequest } from '../../../shared/records/bill'

/** A bill that isn't saved yet, as the editor has left it. */
export const withEdits = (bill: BillFlowModel, edited: BillFlowRequest): BillFlowModel => ({
  ...bill,
  datetime: edited.date ?? '',
  flow_time: edited.flow_time ?? '',
  flow_type: edited.flow_type ?? '',
  amount: edited.amount,
  amount_type: edited.amount_type ?? '',
  amount_type_id: edited.amount_type_id ?? 0,
  amount_type_icon: edited.amount_type_icon ?? '',
  amount_user: edited.amount_user,
  asset_id: edited.asset_id,
  asset_name: edited.asset_name ?? '',
  asset_icon: edited.asset_icon ?? '',
  remark: edited.remark ?? '',
  images: edited.images,
})
