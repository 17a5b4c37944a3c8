import { BillFlowModel } from '../../../../shared/records/bill'
import { apiGet } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { isBillShown, openBillDetail } from './billDetailArguments'

/** For a link or a notice, which only knows the bill's id. One that shows already isn't opened again. */
export async function openBillDetailById(id: number, { isAutoShowKeyboard = true } = {}): Promise<void> {
  if (isBillShown(id)) return
  const { dataOnSuccess: item, code } = await whileLoading(() =>
    apiGet(`/api/flows/${id}`, BillFlowModel, {}, { isAsked: true }),
  )
  if (code === 404) showToast('账单不存在!')
  if (!item) return
  await openBillDetail({ date: item.datetime, item, source: '推送通知', isAutoShowKeyboard })
}
