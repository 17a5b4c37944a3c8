import { formatPlaceholders } from '../../../shared/placeholders'
import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import { appEventBus } from '../../core/AppEventBus'
import { apiDelete } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { userService } from '../account/UserService'
import { trackSavingCancel } from '../plan/trackSavingCancel'
import { BillChangeEvent } from './events'

/** Asks first. `done` runs once the server has removed it, or has none such any more; then all that shows it hears. */
export async function confirmDeleteBill(bill: BillFlowModel, done?: () => void): Promise<void> {
  const isSaving = flowTypeFromValue(bill.flow_type) === FlowType.store
  const { showCustomMessageDialog } = await import('../../ui/dialogs/CustomMessageDialog')
  const confirmed = await showCustomMessageDialog({
    title: isSaving ? '确定要取消存入吗？' : '确定要删除该条流水吗？',
    confirmText: '确定完成',
    buttons: 'both',
  })
  if (confirmed) await deleteBill(bill, done)
}

async function deleteBill({ id, flow_type, amount_user }: BillFlowModel, done?: () => void): Promise<void> {
  if (!id) return
  const isSaving = flowTypeFromValue(flow_type) === FlowType.store
  const path = formatPlaceholders(isSaving ? '/api/plan/record/%1' : '/api/flows/%1', [id])
  // The same name for each try: when the first answer was lost, the second tells that it is done.
  const reply = await runWithDelayedLoading(briefWait, () =>
    apiDelete(path, null, undefined, { requestId: `delete-${path}` }),
  )
  if (!reply.isSuccess && reply.code !== 404) return
  if (isSaving) trackSavingCancel(userService().isCurrentUserId(amount_user))
  done?.()
  appEventBus().fireEvent(new BillChangeEvent())
}
