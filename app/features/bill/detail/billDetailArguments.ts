import { isJsonObject } from '../../../../shared/json'
import type { BillFlowModel, BillFlowRequest } from '../../../../shared/records/bill'
import { appRouter, type RouteState } from '../../../core/router'

/** The source that stands for the home page's card. */
export const fromReminder = '首页评论提醒'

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

/** On top of all pages. It follows what happens to the bill. */
export function isBillShown(id: number): boolean {
  const shown = appRouter().top?.state
  return shown?.path === path && shown.query.get('id') === String(id)
}

const isBillDetailExtra = (extra: unknown): extra is BillDetailExtra =>
  isJsonObject(extra) && isJsonObject(extra.item)

export function readBillDetailArguments({ extra, query }: RouteState): BillDetailArguments {
  if (isBillDetailExtra(extra)) return { ...extra, id: extra.item.id }
  return { id: Number.parseInt(query.get('id') ?? '', 10) || 0, date: query.get('date') ?? '' }
}
