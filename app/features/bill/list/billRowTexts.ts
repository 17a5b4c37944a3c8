import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import {
  type BillFlowModel,
  FlowType,
  flowTypeFromValue,
  isAssetEntry,
} from '../../../../shared/records/bill'
import { amountText, formatWholeYuan } from '../../../core/amounts'
import { getLogger } from '../../../core/log'
import { userService } from '../../account/UserService'

/** Who shows the texts, as the log names it. */
type Card = 'BillItemDetailWidget' | 'AutoBillItemDetailWidget'

/** Below a bill's title stands whose it is, with the day before that, or only the time. */
export type SubtitleMode = 'owner' | 'dayAndOwner' | 'time'

export function titleOf(bill: BillFlowModel, card?: Card): string {
  const { plan_name, flow_type, remark, amount_type } = bill
  if (plan_name) return sanitizeUtf16(`${plan_name}攒钱计划`, 'remark', card)
  const isSaving = flowTypeFromValue(flow_type) === FlowType.store
  return isSaving ? '存钱计划' : sanitizeUtf16(remark || amount_type, 'remark', card)
}

export function subtitleOf(bill: BillFlowModel, mode: SubtitleMode, card?: Card): string {
  const { amount_user, action_uid, flow_time, datetime } = bill
  const time = flow_time || datetime
  const moment = parseLocalDateTime(time)
  if (mode === 'time') {
    const shown = time ? moment : new Date()
    return shown ? formatDate(shown, 'HH:mm') : '00:00'
  }
  const day = mode === 'dayAndOwner' && moment ? `${formatDate(moment, 'M.d')} · ` : ''
  const nickname = userService().profileForUserId(amount_user)?.nickname || '共同'
  const isHelped = amount_user !== null && action_uid && action_uid !== amount_user
  const owner = sanitizeUtf16(nickname, 'subtitle_nickname', card)
  const desc = sanitizeUtf16(kindOf(bill), 'subtitle_desc', card)
  const tip = sanitizeUtf16(isHelped ? '(帮)' : '', 'subtitle_tip', card)
  return sanitizeUtf16(`${day}${owner} ${desc} ${tip}`, 'subtitle_final', card)
}

function kindOf({ flow_type, from, to }: BillFlowModel): string {
  const type = flowTypeFromValue(flow_type)
  const balance = (cents: number) => formatWholeYuan(cents, { compact: false })
  return type === FlowType.record ? `${balance(from)} 调整至 ${balance(to)}` : type.label
}

/** What has only moved an account shows which way it went, any other kind has its own sign. */
export function signedAmount({ amount, flow_type }: BillFlowModel): string {
  const way = amount < 0 ? '-' : '+'
  const sign = isAssetEntry({ flow_type }) ? way : flowTypeFromValue(flow_type).sign
  return `${sign}${amountText(Math.abs(amount))}`
}

/** Half a character, left over from a cut text, would break the line. */
export function sanitizeUtf16(text: string, scene: string, card: Card = 'BillItemDetailWidget'): string {
  if (text.isWellFormed()) return text
  getLogger(card).warning(`sanitize invalid utf16, scene=${scene}`)
  return text.replace(/\p{Surrogate}/gu, '')
}
