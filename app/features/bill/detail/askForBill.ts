import { BillFlowModel } from '../../../../shared/records/bill'
import { apiGet } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'

/** For somebody who wants to see it. Nothing when it is gone or can't be had, which the person is told. */
export async function askForBill(id: number): Promise<BillFlowModel | null> {
  const reply = await whileLoading(() => apiGet(`/api/flows/${id}`, BillFlowModel, {}, { isAsked: true }))
  if (reply.code === 404) showToast('账单不存在!')
  return reply.dataOnSuccess
}
