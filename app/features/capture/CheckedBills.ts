import { addDays } from '../../../shared/dates'
import { lenient, listOf, record, strict } from '../../../shared/record'
import { type BillFlowModel, BillFlowRequest } from '../../../shared/records/bill'
import { type BookMarkModel, BookMarksModel } from '../../../shared/records/billFile'
import { generateCompactUuid } from '../../../shared/records/message'
import type { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { apiPost } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { userStore } from '../account/UserStore'
import { unsaved } from '../account/unsaved'
import { presentOwner } from '../bill/billBelongType'
import { toBillFlowRequest } from './unsavedBills'

const Checked = record({
  list: strict.text,
  requestId: strict.text,
  /** Into whose book the request brings them. */
  match: lenient.int,
  edits: listOf(BillFlowRequest),
  /** And picked though something speaks against them: each by `tickOf`. */
  leftOut: lenient.texts,
})

/** Why a bill that was found isn't picked by itself; empty when nothing speaks against it. */
export const reasonAgainst = ({ in_book, maybe_in_book, doubt }: BillFlowModel) =>
  in_book ? '账本里已有' : maybe_in_book || doubt

/** Once something else speaks against a bill, a tick says nothing any more. */
const tickOf = (bill: BillFlowModel) => [bill.tempId, reasonAgainst(bill)].filter(Boolean).join(' ')

const dayOf = ({ datetime }: BillFlowModel) => datetime.slice(0, 10)

const presentMatch = () => userStore().readMatchInfo()?.id ?? 0

interface FoundList {
  /** How its bills were found. */
  way: string
  /** Tells it from others that were found in the same way. */
  id: string
  /** The bill as the editor has left it. */
  edit(bill: BillFlowModel, edited: BillFlowRequest): BillFlowModel
}

/**
 * Bills that were found elsewhere, while somebody checks them. What was corrected and picked outlives the app until they
 * are saved, whatever has come into the book meanwhile.
 */
export class CheckedBills {
  /** As they stand now. */
  readonly bills = new Observable<readonly BillFlowModel[]>([])
  /** By `tempId`, like the rest. */
  private found = new Map<string, BillFlowModel>()
  private edits = new Map<string, BillFlowRequest>()
  /** Those that are picked though something speaks against them, or left out though nothing does. */
  private turned = new Set<string>()
  /** What the book has by now. */
  private marks = new Map<string, BookMarkModel>()
  /** All tries to save them are one import: however often it is sent, each bill is there once. */
  private importId = generateCompactUuid()
  private readonly unsaved
  /** The phone has room for them: once they aren't there any more, somebody has dealt with them. */
  private isKept = false
  private isDone = false

  constructor(private readonly list: FoundList) {
    this.unsaved = unsaved(list.way, Checked)
  }

  get requestId(): string {
    return this.importId
  }

  /** Somebody has looked at them before. */
  get isBegun(): boolean {
    return this.unsaved.value?.list === this.list.id
  }

  /** Another window of this phone has saved or dropped them. */
  get isGone(): boolean {
    return this.isKept && !this.isBegun
  }

  async takeUp(found: readonly BillFlowModel[]): Promise<void> {
    this.found = new Map(found.map((bill) => [bill.tempId, bill]))
    const last = this.unsaved.value
    if (last && this.isBegun) {
      this.isKept = true
      if (last.match === presentMatch()) this.importId = last.requestId
      this.edits = new Map(last.edits.map((edited) => [edited.id ?? '', edited]))
      this.turned = new Set(last.leftOut)
      this.marks = await this.lookInBook(found.map((bill) => this.asChecked(bill)))
    }
    this.bills.value = found.map((bill) => this.asChecked(bill))
  }

  pick(bills: readonly BillFlowModel[], isPicked: boolean): void {
    for (const bill of bills) {
      if (isPicked === (reasonAgainst(bill) === '')) this.turned.delete(tickOf(bill))
      else this.turned.add(tickOf(bill))
      bill.isSelected = isPicked
    }
    this.keep()
  }

  /** Nothing but the book speaks against a bill any more that somebody has gone through. */
  async correct(edited: BillFlowRequest): Promise<void> {
    const id = edited.id ?? ''
    this.edits.set(id, edited)
    this.marks.delete(id)
    this.show(id)
    this.keep()
    const day = (edited.date ?? '').slice(0, 10)
    const days = [day, day && addDays(day, 1)]
    const marks = await this.lookInBook(this.bills.value.filter((bill) => days.includes(dayOf(bill))))
    const mark = marks.get(id)
    if (!mark || this.edits.get(id) !== edited) return
    this.marks.set(id, mark)
    this.show(id)
  }

  keep(): void {
    if (this.isDone || this.isGone) return
    this.isKept = this.unsaved.keep({
      list: this.list.id,
      requestId: this.importId,
      match: presentMatch(),
      edits: [...this.edits.values()],
      leftOut: [...this.turned],
    })
  }

  /** Closes the page that still shows them though they are gone. */
  leaveGone(page: BaseViewModel): void {
    this.forget()
    closeGonePage(page, '这些账单已经处理过了')
  }

  /** They were saved, or the person doesn't want them. */
  forget(): void {
    this.isDone = true
    if (this.isBegun) this.unsaved.forget()
  }

  /** Without an answer nothing is known. */
  private async lookInBook(bills: readonly BillFlowModel[]): Promise<Map<string, BookMarkModel>> {
    const list = bills.map((bill) => {
      const { flow_type, amount, date, flow_time } = toBillFlowRequest(bill)
      return { flow_type, amount, datetime: `${date} ${flow_time?.slice(11)}` }
    })
    const options = { requestId: this.requestId, isAsked: false }
    const reply = await apiPost('/api/flows/import/check', { list }, BookMarksModel, options)
    const marks = reply.dataOnSuccess?.list ?? []
    return new Map(marks.map((mark, index) => [bills[index]?.tempId ?? '', mark]))
  }

  private show(id: string): void {
    const found = this.found.get(id)
    const now = found && this.asChecked(found)
    this.bills.value = this.bills.value.map((bill) => (now && bill.tempId === id ? now : bill))
  }

  private asChecked(found: BillFlowModel): BillFlowModel {
    const edited = this.edits.get(found.tempId)
    const bill = edited ? this.corrected(found, edited) : found
    const mark = this.marks.get(bill.tempId)
    const isNews = !bill.in_book && (mark?.in_book || mark?.maybe_in_book)
    const marked = { ...bill, ...(isNews && mark), amount_user: presentOwner(bill.amount_user) }
    return { ...marked, isSelected: (reasonAgainst(marked) === '') !== this.turned.has(tickOf(marked)) }
  }

  private corrected(found: BillFlowModel, edited: BillFlowRequest): BillFlowModel {
    const bill = { ...this.list.edit(found, edited), doubt: '' }
    const isSame =
      bill.flow_type === found.flow_type && bill.amount === found.amount && dayOf(bill) === dayOf(found)
    return isSame ? bill : { ...bill, in_book: false, maybe_in_book: '' }
  }
}

/** Of lists that are gone. */
export const forgetChecked = (way: string) => unsaved(way, Checked).forget()
