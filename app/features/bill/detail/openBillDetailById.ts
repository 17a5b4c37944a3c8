import { BillFlowModel } from '../../../../shared/records/bill'
import { apiGet } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { openBillDetail } from './billDetailArguments'

/** For a link or a notice, which only knows the bill's id. A bill that is gone opens nothing. */
export async function openBillDetailById(id: number, { isAutoShowKeyboard = true } = {}): Promise<void> {
  const { dataOnSuccess: item } = await whileLoading(() =>
    apiGet(`/api/flows/${id}`, BillFlowModel, {}, { isAsked: true }),
  )
  if (!item) return
  await openBillDetail({ date: item.datetime, item, source: '推送通知', isAutoShowKeyboard })
}
