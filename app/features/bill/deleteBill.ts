import { formatPlaceholders } from '../../../shared/placeholders'
import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import { trackEvent } from '../../core/analytics'
import { apiDelete } from '../../net/apiRequest'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { userService } from '../account/UserService'

/** Asks first. `done` runs once the server has removed it. */
export async function confirmDeleteBill(bill: BillFlowModel, done: () => void): Promise<void> {
  const isSaving = flowTypeFromValue(bill.flow_type) === FlowType.store
  const confirmed = await showCustomMessageDialog({
    title: isSaving ? '确定要取消存入吗？' : '确定要删除该条流水吗？',
    confirmText: '确定完成',
    cancelText: '取消',
    buttons: 'both',
  })
  if (confirmed) await deleteBill(bill, done)
}

async function deleteBill({ id, flow_type, amount_user }: BillFlowModel, done: () => void): Promise<void> {
  if (!id) return
  const isSaving = flowTypeFromValue(flow_type) === FlowType.store
  const path = formatPlaceholders(isSaving ? '/api/plan/record/%1' : '/api/flows/%1', [id])
  if (!(await apiDelete(path)).isSuccess) return
  if (isSaving) trackEvent('saving_cancel', { deposit_self: userService().isCurrentUserId(amount_user) })
  done()
}
