import { isJsonObject } from '../../../../shared/json'
import { BillFlowModel, type BillFlowRequest } from '../../../../shared/records/bill'
import { appRouter, type RouteState } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'

/** The source that stands for the home page's card. */
export const fromReminder = '首页评论提醒'

/** The source that stands for the page of an account. */
export const fromAccount = '资产账户'

export const billIsGone = '账单不存在!'

/** What the page of a bill is opened with. */
export interface BillDetailExtra {
  /** The bill's day as the opener knows it. */
  date: string
  item: BillFlowModel
  /** Where the person came from. */
  source?: string
  /** Types a comment at once. */
  isAutoShowKeyboard?: boolean
  deleteSuccessCallback?(): void
  /** Told of the bill as it is now, each time it was loaded. */
  editSuccessCallback?(bill: BillFlowRequest): unknown
}

export interface BillDetailArguments extends Omit<BillDetailExtra, 'item'> {
  id: number
  /** None when only the address is known, as after a reload of the browser. */
  item?: BillFlowModel
}

const path = '/bill/select_transaction_details'

/** The address names the bill, so that it alone opens the page. */
export function openBillDetail(extra: BillDetailExtra): Promise<void> {
  const query = new URLSearchParams({ id: String(extra.item.id), date: extra.date })
  return appRouter().push(`${path}?${query}`, extra)
}

/** For a link or a notice, which only knows the bill's id. One that shows already isn't opened again. */
export async function openBillDetailById(
  id: number,
  { isAutoShowKeyboard = true, beforeOpening = () => {} } = {},
): Promise<void> {
  if (isBillShown(id)) return
  const item = await askForBill(id)
  if (!item) return
  beforeOpening()
  await openBillDetail({ date: item.datetime, item, source: '推送通知', isAutoShowKeyboard })
}

/** For somebody who wants to see it. Nothing when it is gone or can't be had, which the person is told. */
export async function askForBill(id: number): Promise<BillFlowModel | null> {
  const reply = await whileLoading(() => apiGet(`/api/flows/${id}`, BillFlowModel, {}, { isAsked: true }))
  if (reply.code === 404 && !reply.msg) showToast(billIsGone)
  return reply.dataOnSuccess
}

/** On top of all pages. It follows what happens to the bill. */
function isBillShown(id: number): boolean {
  const shown = appRouter().top?.state
  return shown?.path === path && shown.query.get('id') === String(id)
}

const isBillDetailExtra = (extra: unknown): extra is BillDetailExtra =>
  isJsonObject(extra) && isJsonObject(extra.item)

export function readBillDetailArguments({ extra, query }: RouteState): BillDetailArguments {
  if (isBillDetailExtra(extra)) return { ...extra, id: extra.item.id }
  return { id: Number.parseInt(query.get('id') ?? '', 10) || 0, date: query.get('date') ?? '' }
}
