import { formatPlaceholders } from '../../../../shared/placeholders'
import {
  BillFlowModel,
  BillFlowRequest,
  type ChangeableField,
  changesWith,
} from '../../../../shared/records/bill'
import { TMMessageBodyType } from '../../../../shared/records/message'
import { yuanText } from '../../../core/amounts'
import { lastLocationJson } from '../../../host/lastLocation'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet, apiPut } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import { BookFollower } from '../../book/BookFollower'
import { billBelongOfAmountUser } from '../billBelongType'
import { billIsGone } from '../detail/openBillDetail'
import type { BillEditVM } from './BillEditVM'
import { billEditExtra, readBillEditArguments } from './billEditArguments'
import { buildBillFlowRequest } from './buildBillFlowRequest'

/** A bill of the book while it is edited. The partner may change it as well: what wasn't touched here follows. */
export class EditedBill {
  private readonly path: string
  /** As the book has it: what differs from it was changed here. */
  private original: BillFlowRequest
  /** Nothing of it comes into the editor any more. */
  leave = () => {}

  private readonly follower = new BookFollower<BillFlowModel>(
    {
      // A glance: the editor shows no comments, so they stay new.
      ask: (options) => apiGet(this.path, BillFlowModel, { glance: 1 }, options),
      show: (bill) => this.take(bill),
      forget: () => closeGonePage(this.editor),
      gone: () => closeGonePage(this.editor, billIsGone),
      concerns: ({ type }) => type === TMMessageBodyType.billState,
    },
    true,
  )

  constructor(
    id: string,
    private readonly editor: BillEditVM,
  ) {
    this.path = formatPlaceholders('/api/flows/%1', [encodeURIComponent(id)])
    this.original = editor.filledRequest()
  }

  async save(request: BillFlowRequest): Promise<ApiResponse<BillFlowModel>> {
    const changed = changedFields(this.original, request)
    const body = { ...BillFlowRequest.toJson(request), ...lastLocationJson(), changed }
    const reply = await apiPut(this.path, body, BillFlowModel)
    // The bill may be gone, or only its account.
    if (reply.code === 404) void this.follower.load()
    return reply
  }

  follow(): void {
    this.leave = this.follower.follow()
  }

  private take(bill: BillFlowModel): void {
    const { request, belongType, amountText } = this.editor
    const given = readBillEditArguments(billEditExtra(bill))
    const newest = { ...buildBillFlowRequest(given), amount: bill.amount, amount_user: bill.amount_user }
    const touched = changedFields(this.original, this.editor.filledRequest())
    // A sum that somebody is typing may be worth what the bill is: "12.50+".
    if (amountText.value === yuanText(this.original.amount)) amountText.value = given.money
    if (!touched.includes('amount_user')) belongType.value = billBelongOfAmountUser(bill.amount_user)
    const kept = Object.fromEntries(touched.map((field) => [field, request.value[field]]))
    const { flow_type } = request.value
    request.value = { ...newest, ...kept }
    if (request.value.flow_type !== flow_type) this.editor.showKind()
    this.original = newest
  }
}

/** The fields that differ, each with those that make no sense without it. */
function changedFields(original: BillFlowRequest, now: BillFlowRequest): ChangeableField[] {
  const fields = Object.keys(changesWith) as ChangeableField[]
  const differing = fields.filter((field) => JSON.stringify(original[field]) !== JSON.stringify(now[field]))
  const words = new Set(differing.map((field) => changesWith[field]))
  return fields.filter((field) => words.has(changesWith[field]))
}
