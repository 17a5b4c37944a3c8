import { BillFlowModel } from '../../../shared/records/bill'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'

/** For a link or a notice, which only knows the bill's id. A bill that is gone opens nothing. */
export async function openBillDetailById(id: number, { isAutoShowKeyboard = true } = {}): Promise<void> {
  const { dataOnSuccess: item } = await whileLoading(() => apiGet(`/api/flows/${id}`, BillFlowModel))
  if (!item) return
  const extra = { date: item.datetime, item, source: '推送通知', isAutoShowKeyboard }
  await appRouter().push('/bill/select_transaction_details', extra)
}
