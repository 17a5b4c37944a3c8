import { lenient, objectOf, optionalObjectOf, record, strict } from '../../../../shared/record'
import { BillFlowModel, BillFlowRequest } from '../../../../shared/records/bill'
import { generateCompactUuid } from '../../../../shared/records/message'
import { centsOfYuan } from '../../../core/amounts'
import type { Unsaved } from '../../../core/Unsaved'
import { lastLocationJson } from '../../../host/lastLocation'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet, apiPost } from '../../../net/apiRequest'
import { evaluateAmountExpression } from '../../../ui/keypad/amountCalculator'
import { whileWaitingLong } from '../../../ui/loading'
import { unsaved } from '../../account/unsaved'

interface TypedBill {
  request: BillFlowRequest
  amountText: string
}
const StoredBill = record({
  request: objectOf(BillFlowRequest),
  amountText: strict.text,
  /** None before the first try to save it. */
  requestId: strict.optionalText,
})

/** None where it is gone since. */
const SavedBill = record({ is_saved: lenient.flag, bill: optionalObjectOf(BillFlowModel) })

/** Only the answer got lost. What was corrected since then isn't there. */
async function isInBook({ request, amountText }: TypedBill, request_id: string | null): Promise<boolean> {
  const reply = await apiGet('/api/flows/saved', SavedBill, { request_id })
  const { is_saved = false, bill = null } = reply.dataOnSuccess ?? {}
  const amount = centsOfYuan(Number(evaluateAmountExpression(amountText)))
  return (
    is_saved &&
    (!bill ||
      (bill.amount === amount &&
        bill.amount_type === request.amount_type &&
        bill.remark === (request.remark ?? '')))
  )
}

/** A bill that the book doesn't have yet. However often it is sent, it is there once. */
export class BillDraft {
  private requestId = generateCompactUuid()
  /** Of the first try. If the phone has moved by the next one, that would pass for a corrected bill. */
  private place: ReturnType<typeof lastLocationJson> | null = null
  private hasFailed = false
  private unsaved: Unsaved<TypedBill & { requestId: string | null }> | null = null

  /** What was typed when the app ended, or somebody was signed out. From now on it is kept for the next time. */
  async takeUp(place: string): Promise<TypedBill | null> {
    const stored = unsaved(place, StoredBill)
    const typed = stored.value
    const isSaved = typed?.requestId && (await whileWaitingLong(() => isInBook(typed, typed.requestId)))
    this.unsaved = stored
    if (isSaved) {
      stored.forget()
      return null
    }
    if (typed?.requestId) {
      this.requestId = typed.requestId
      this.place = {}
    }
    return typed
  }

  keep(typed: TypedBill | null): void {
    if (typed) this.unsaved?.keep({ ...typed, requestId: this.place && this.requestId })
    else this.unsaved?.forget()
  }

  /** What the person has tried to save in vain is there the next time. */
  leave(): void {
    if (!this.hasFailed) this.forget()
  }

  forget(): void {
    this.unsaved?.forget()
    this.unsaved = null
  }

  async save(request: BillFlowRequest): Promise<ApiResponse<BillFlowModel>> {
    this.place ??= lastLocationJson()
    const typed = this.unsaved?.value
    if (typed) this.keep(typed)
    const body = { ...BillFlowRequest.toJson(request), ...this.place }
    const reply = await apiPost('/api/flows', body, BillFlowModel, { requestId: this.requestId })
    this.hasFailed = !reply.isSuccess
    // What it had made was deleted meanwhile: the next try makes another bill.
    if (reply.code === 404) {
      this.requestId = generateCompactUuid()
      this.place = null
    }
    if (reply.isSuccess) this.forget()
    return reply
  }
}
