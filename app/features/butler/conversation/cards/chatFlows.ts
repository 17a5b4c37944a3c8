import { formatDate, parseLocalDateTime } from '../../../../../shared/dates'
import { groupBy } from '../../../../../shared/groupBy'
import { FlowType } from '../../../../../shared/records/bill'
import { CustomMessageType } from '../../../../../shared/records/chat'
import {
  type ChatFlowItem,
  ChatFlows,
  chatFlowToBillFlowModel,
} from '../../../../../shared/records/chatCards'
import { appRouter } from '../../../../core/router'
import { confirmDeleteBill } from '../../../bill/deleteBill'
import { openBillDetail } from '../../../bill/detail/openBillDetail'
import { billEditExtra } from '../../../bill/entry/billEditArguments'
import { trackManageManualShow } from '../../../bill/entry/trackManageManualShow'
import type { ImMessage } from '../../../chat/imTypes'
import { openSavingPlanDetail } from '../../../plan/savingsPlans'
import { kindOfMessage, readChatCardData } from '../keeperMessages'

/** The bills of one day. */
export interface ChatFlowGroup {
  /** Only the first one of a card has words of its own. */
  title: string
  date: string
  flows: ChatFlowItem[]
}

export const isOcrFlowMessage = (message: ImMessage) => kindOfMessage(message) === CustomMessageType.ocr

export const isChatFlowDeleted = ({ msg_status }: ChatFlowItem) => msg_status === 1

export function readChatFlowGroups(message: ImMessage): ChatFlowGroup[] {
  const { flows } = ChatFlows.fromJson(readChatCardData(message))
  const dayOf = ({ datetime }: ChatFlowItem) =>
    formatDate(parseLocalDateTime(datetime) ?? new Date(), 'yyyy.MM.dd')
  const action = flows[0]?.flow_type === FlowType.store ? '存钱成功' : '记账成功'
  const title = isOcrFlowMessage(message) ? '截图识别记账成功' : action
  return [...groupBy(flows, dayOf)].map(([date, flows], index) => ({
    title: index === 0 ? title : '',
    date,
    flows,
  }))
}

export function openChatFlowDetail(flow: ChatFlowItem): Promise<void> {
  return openBillDetail({
    date: flow.datetime,
    item: chatFlowToBillFlowModel(flow),
    source: '聊天页流水',
  })
}

/** What was saved changes with its plan. */
export function openChatFlowEditor(flow: ChatFlowItem): Promise<void> {
  if (flow.flow_type === FlowType.store) return openSavingPlanDetail(flow.plan_id)
  trackManageManualShow('编辑')
  return appRouter().push('/bill', billEditExtra(chatFlowToBillFlowModel(flow)))
}

export const confirmDeleteChatFlow = (flow: ChatFlowItem): Promise<void> =>
  confirmDeleteBill(chatFlowToBillFlowModel(flow))
