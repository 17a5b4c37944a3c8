import { lenient, listOf, record, strict } from '../../../shared/record'
import { type BillFlowModel, BillFlowRequest } from '../../../shared/records/bill'
import { generateCompactUuid } from '../../../shared/records/message'
import { unsaved } from '../account/unsaved'

const Checked = record({
  list: strict.text,
  requestId: strict.text,
  edits: listOf(BillFlowRequest),
  /** By their `tempId`. */
  leftOut: lenient.texts,
})

/** What somebody has corrected and left out in a list of found bills. It outlives the app until they are saved. */
export class CheckedBills {
  /** All tries to save them are one import: however often it is sent, each bill is there once. */
  requestId = generateCompactUuid()
  private edits: BillFlowRequest[] = []
  private readonly unsaved
  private isDone = false

  /** `list` tells it from others that were found in the same way. */
  constructor(
    way: string,
    private readonly list: string,
  ) {
    this.unsaved = unsaved(way, Checked)
  }

  get isBegun(): boolean {
    return this.unsaved.value?.list === this.list
  }

  /** The bills as they were left. */
  takeUp(
    bills: readonly BillFlowModel[],
    edit: (bill: BillFlowModel, edited: BillFlowRequest) => BillFlowModel,
  ): readonly BillFlowModel[] {
    const last = this.unsaved.value
    if (last?.list !== this.list) return bills
    this.requestId = last.requestId
    this.edits = last.edits
    return bills.map((bill) => {
      const edited = last.edits.find(({ id }) => id === bill.tempId)
      return { ...(edited ? edit(bill, edited) : bill), isSelected: !last.leftOut.includes(bill.tempId) }
    })
  }

  /** Of a list that is to be taken up. */
  leaveOut(ids: string[]): void {
    const last = this.unsaved.value
    if (last) this.unsaved.keep({ ...last, leftOut: [...last.leftOut, ...ids] })
  }

  correct(edited: BillFlowRequest): void {
    this.edits = [...this.edits.filter(({ id }) => id !== edited.id), edited]
  }

  keep(bills: readonly BillFlowModel[]): void {
    if (this.isDone) return
    const leftOut = bills.filter(({ isSelected }) => !isSelected).map(({ tempId }) => tempId)
    this.unsaved.keep({ list: this.list, requestId: this.requestId, edits: this.edits, leftOut })
  }

  /** They were saved, or the person doesn't want them. */
  forget(): void {
    this.isDone = true
    this.unsaved.forget()
  }
}
