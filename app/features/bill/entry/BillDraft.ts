import { BillFlowModel, BillFlowRequest } from '../../../../shared/records/bill'
import { generateCompactUuid } from '../../../../shared/records/message'
import { lastLocationJson } from '../../../host/lastLocation'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiPost } from '../../../net/apiRequest'

/** A bill that the book doesn't have yet. However often it is sent, it is there once. */
export class BillDraft {
  private requestId = generateCompactUuid()
  /** Of the first try. If the phone has moved by the next one, that would pass for a corrected bill. */
  private position: ReturnType<typeof lastLocationJson> | null = null

  async save(request: BillFlowRequest): Promise<ApiResponse<BillFlowModel>> {
    this.position ??= lastLocationJson()
    const body = { ...BillFlowRequest.toJson(request), ...this.position }
    const reply = await apiPost('/api/flows', body, BillFlowModel, { requestId: this.requestId })
    // What it had made was deleted meanwhile: the next try makes another bill.
    if (reply.code === 404) {
      this.requestId = generateCompactUuid()
      this.position = null
    }
    return reply
  }
}
