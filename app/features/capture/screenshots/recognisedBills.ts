import { formatDate, secondPattern } from '../../../../shared/dates'
import { BillFlowModel, FlowType } from '../../../../shared/records/bill'
import type { OcrBillItem } from '../../../../shared/records/capture'
import { shortenRecognisedName } from '../unsavedBills'

/** What was read becomes a bill of whoever has sent the screenshots. */
export function recognisedBill(item: OcrBillItem, userId: number | null): BillFlowModel {
  return {
    ...BillFlowModel.fromJson({
      in_book: item.in_book,
      maybe_in_book: item.maybe_in_book,
      doubt: item.doubt,
    }),
    tempId: item.id,
    flow_type: (item.amount < 1 ? FlowType.expense : FlowType.income).value,
    amount: Math.abs(item.amount),
    remark: shortenRecognisedName(item.name),
    datetime: item.datetime || formatDate(new Date(), secondPattern),
    amount_type: item.type,
    amount_type_icon: item.amount_type_icon,
    amount_type_id: item.amount_type_id,
    amount_user: userId,
    action_uid: userId,
  }
}
