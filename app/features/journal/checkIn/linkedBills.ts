import { type BillFlowModel, type BillFlowRequest, withEdits } from '../../../../shared/records/bill'
import type { JournalNoteModel } from '../../../../shared/records/journal'

/** Selects the bill, or takes it out again. */
export function toggleBill(note: JournalNoteModel, id: number): JournalNoteModel {
  const ids = note.flow_ids ?? []
  return { ...note, flow_ids: ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id] }
}

/** An id whose bill has left the day doesn't count. */
export function isAllSelected({ flows, flow_ids }: JournalNoteModel): boolean {
  return Boolean(flows && flow_ids) && (flows ?? []).every(({ id }) => flow_ids?.includes(id))
}

export function toggleAllBills(note: JournalNoteModel): JournalNoteModel {
  const ids = note.flows?.map(({ id }) => id) ?? []
  return { ...note, flow_ids: isAllSelected(note) ? [] : ids }
}

/** Those that are still there. */
export function linkedIds({ flows, flow_ids }: JournalNoteModel): number[] {
  return flow_ids?.filter((id) => flows?.some((bill) => bill.id === id)) ?? []
}

export function withoutBill(note: JournalNoteModel, id: number): JournalNoteModel {
  return {
    ...note,
    flows: note.flows?.filter((bill) => bill.id !== id) ?? null,
    flow_ids: note.flow_ids?.filter((one) => one !== id) ?? null,
  }
}

/** A bill was saved elsewhere. It leaves the list with the day, and comes back with it, as selected as it was. */
export function withEditedBill(
  note: JournalNoteModel,
  opened: BillFlowModel,
  request: BillFlowRequest,
): JournalNoteModel {
  const flows = note.flows ?? []
  const listed = flows.find(({ id }) => id === opened.id)
  const edited = mergeEditedJournalBill(listed ?? opened, request)
  if (edited.datetime !== note.date) {
    return listed ? { ...note, flows: flows.filter((bill) => bill !== listed) } : note
  }
  if (!listed) return { ...note, flows: [edited, ...flows] }
  if (looksSame(listed, edited)) return note
  return { ...note, flows: flows.map((bill) => (bill === listed ? edited : bill)) }
}

/** A bill of the journal is edited like any other. */
export const mergeEditedJournalBill = withEdits

/** All that a row shows. */
const shown = [
  'amount',
  'amount_type',
  'amount_type_icon',
  'amount_user',
  'flow_type',
  'remark',
  'images',
] as const

const looksSame = (one: BillFlowModel, other: BillFlowModel) =>
  shown.every((key) => JSON.stringify(one[key]) === JSON.stringify(other[key]))
