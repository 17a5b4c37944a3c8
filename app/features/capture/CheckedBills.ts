import { lenient, listOf, record, strict } from '../../../shared/record'
import { type BillFlowModel, BillFlowRequest, withEdits } from '../../../shared/records/bill'
import { mayBeBooked } from '../../../shared/records/billFile'
import { generateCompactUuid } from '../../../shared/records/message'
import { unsaved } from '../account/unsaved'

const Checked = record({
  list: strict.text,
  requestId: strict.text,
  edits: listOf(BillFlowRequest),
  /** By their `tempId`. */
  leftOut: lenient.texts,
  /** Those that were picked all the same, each with what spoke against it: by now something else may. */
  pickedAnyway: lenient.texts,
})

/** Why a bill that was found isn't picked by itself; empty when nothing speaks against it. */
export const reasonAgainst = ({ in_book, doubt }: BillFlowModel) => (in_book ? '账本里已有' : doubt)

const withReason = (bill: BillFlowModel) => `${bill.tempId} ${reasonAgainst(bill)}`

/** Whoever corrects a bill wants it. But only on another day, or with another sum, is it another one than the book has. */
export function correctedBill(bill: BillFlowModel, edited: BillFlowRequest): BillFlowModel {
  const corrected = withEdits(bill, edited)
  const dayOf = ({ datetime }: BillFlowModel) => datetime.slice(0, 10)
  const isSame = corrected.amount === bill.amount && dayOf(corrected) === dayOf(bill)
  if (!reasonAgainst(bill) || (isSame && mayBeBooked(bill))) return corrected
  return { ...corrected, in_book: false, doubt: '', isSelected: true }
}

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

  /** The bills as they were left. What has come into the book since then isn't picked any more. */
  takeUp(
    bills: readonly BillFlowModel[],
    edit: (bill: BillFlowModel, edited: BillFlowRequest) => BillFlowModel,
  ): readonly BillFlowModel[] {
    const last = this.unsaved.value
    if (last?.list !== this.list) return bills
    this.requestId = last.requestId
    this.edits = last.edits
    const edits = new Map(last.edits.map((edited) => [edited.id, edited]))
    const leftOut = new Set(last.leftOut)
    const pickedAnyway = new Set(last.pickedAnyway)
    return bills.map((found) => {
      const edited = edits.get(found.tempId)
      const bill = edited ? edit(found, edited) : found
      const isSelected = reasonAgainst(bill) ? pickedAnyway.has(withReason(bill)) : !leftOut.has(bill.tempId)
      return { ...bill, isSelected }
    })
  }

  correct(edited: BillFlowRequest): void {
    this.edits = [...this.edits.filter(({ id }) => id !== edited.id), edited]
  }

  keep(bills: readonly BillFlowModel[]): void {
    if (this.isDone) return
    const { list, requestId, edits } = this
    const leftOut = bills
      .filter((bill) => !bill.isSelected && !reasonAgainst(bill))
      .map(({ tempId }) => tempId)
    const pickedAnyway = bills.filter((bill) => bill.isSelected && reasonAgainst(bill)).map(withReason)
    this.unsaved.keep({ list, requestId, edits, leftOut, pickedAnyway })
  }

  /** They were saved, or the person doesn't want them. */
  forget(): void {
    this.isDone = true
    this.unsaved.forget()
  }
}
