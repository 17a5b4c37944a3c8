import { formatPlaceholders } from '../../../shared/placeholders'
import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import { appEventBus } from '../../core/AppEventBus'
import { apiDelete } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { speak } from '../../ui/speak'
import { userService } from '../account/UserService'
import { trackSavingCancel } from '../plan/trackSavingCancel'
import { BillChangeEvent } from './events'

const ofBills = {
  question: '确定要删除该条流水吗？',
  content: (_bill: BillFlowModel) => '',
  path: '/api/flows/%1',
  /** With the path it names the call: when the first answer was lost, the second try tells that it is done. */
  name: 'delete',
}
const ofEarlierBooks = {
  ...ofBills,
  question: '这笔账单在已经结束的账本里',
  content: ({ asset_name }: BillFlowModel) => `它会留在那里。要从“${asset_name}”中移除吗？`,
  // Its book may come back, and somebody delete it there.
  name: 'take-off',
}
const waysToDelete = new Map<FlowType, typeof ofBills>([
  [FlowType.store, { ...ofBills, question: '确定要取消存入吗？', path: '/api/plan/record/%1' }],
  [
    FlowType.record,
    { ...ofBills, content: ({ asset_name }) => `“${asset_name}”的余额会像没有这次调整一样。` },
  ],
  [
    FlowType.transfer,
    {
      ...ofBills,
      question: '确定要删除这笔转账吗？',
      content: ({ asset_name }) => `${asset_name.replace(' → ', '和')}的余额会变回转账之前的样子。`,
      path: '/api/asset/transfer/%1',
    },
  ],
])

/** The account of a bill that can't be opened any more goes on without it. */
export const confirmTakingOffAccount = (bill: BillFlowModel) =>
  confirmDeleteBill(bill, undefined, ofEarlierBooks)

/** Asks first, and ends with the answer. `done` runs once the server has removed it, or has none such any more; then all that shows it hears. */
export async function confirmDeleteBill(
  bill: BillFlowModel,
  done?: () => void,
  way = waysToDelete.get(flowTypeFromValue(bill.flow_type)) ?? ofBills,
): Promise<void> {
  const { showCustomMessageDialog } = await import('../../ui/dialogs/CustomMessageDialog')
  const confirmed = await showCustomMessageDialog({
    title: way.question,
    content: way.content(bill),
    confirmText: '确定完成',
    buttons: 'both',
  })
  if (confirmed) void deleteBill(bill, way, done)
}

async function deleteBill(
  { id, flow_type, amount_user }: BillFlowModel,
  way: typeof ofBills,
  done?: () => void,
): Promise<void> {
  if (!id) return
  const type = flowTypeFromValue(flow_type)
  const path = formatPlaceholders(way.path, [id])
  const reply = await runWithDelayedLoading(briefWait, () =>
    apiDelete(path, null, undefined, { requestId: `${way.name}-${path}` }),
  )
  if (!reply.isSuccess && reply.code !== 404) return
  if (type === FlowType.store) trackSavingCancel(userService().isCurrentUserId(amount_user))
  speak(type === FlowType.store ? '已取消存入' : '已删除')
  done?.()
  appEventBus().fireEvent(new BillChangeEvent({ deletedId: id }))
}
