import type { JsonObject } from '../json'
import { lenient, listOf, objectOf, optionalListOf, record, required, strict, type ValueOf } from '../record'
import { BillFlowModel } from './bill'

const journalNote = record(
  {
    id: lenient.int,
    /** The day. */
    date: lenient.text,
    content: lenient.text,
    /** The keyword, and the one that the entry began with. */
    title: lenient.text,
    default_title: lenient.text,
    image: lenient.text,
    /** Of the status that was picked; 0 without one. */
    status_id: lenient.int,
    flow_ids: strict.optionalInts,
    /** What can be linked; the partner's are those that are. */
    flows: optionalListOf(BillFlowModel),
  },
  {
    written: ['id', 'content', 'date', 'image', 'title', 'default_title', 'status_id', 'flows', 'flow_ids'],
  },
)

/** How somebody's wallet was on a day. What isn't set isn't written. */
export type JournalNoteModel = Partial<ValueOf<typeof journalNote>>

const emptyNote = journalNote.fromJson({})

export const JournalNoteModel = {
  fromJson: (json: JsonObject): JournalNoteModel => journalNote.fromJson(json),
  toJson(note: JournalNoteModel): JsonObject {
    const json = Object.entries(journalNote.toJson({ ...emptyNote, ...note }))
    return Object.fromEntries(json.filter(([key]) => (note[key as keyof JournalNoteModel] ?? null) !== null))
  },
  /** For a later comparison: the status that was picked plays no part in it. */
  copy: ({ status_id: _, flows, flow_ids, ...note }: JournalNoteModel): JournalNoteModel => ({
    ...note,
    ...(flows && { flows: [...flows] }),
    ...(flow_ids && { flow_ids: [...flow_ids] }),
  }),
  /** Bills in another order are no difference, nor is another status with the same picture. */
  areEqual: (one: JournalNoteModel, other: JournalNoteModel): boolean =>
    compared.every((key) => one[key] === other[key]) &&
    haveSameItems(one.flows, other.flows) &&
    haveSameItems(one.flow_ids, other.flow_ids),
}

const compared = ['id', 'date', 'content', 'image', 'default_title', 'title'] as const

function haveSameItems(one: unknown[] | null | undefined, other: unknown[] | null | undefined): boolean {
  if (!one || !other) return !one === !other
  const texts = (items: unknown[]) => items.map((item) => JSON.stringify(item)).sort()
  return JSON.stringify(texts(one)) === JSON.stringify(texts(other))
}

/** Both partners' notes of a day. */
export const JournalNotePairModel = record({
  self: required(objectOf(journalNote)),
  ta: required(objectOf(journalNote)),
})
export type JournalNotePairModel = ValueOf<typeof JournalNotePairModel>

/** One partner's wallet on a day; without an entry the id is 0. */
export const DayStatusModel = record({
  id: strict.int,
  title: strict.text,
  image: strict.text,
  content: strict.text,
})
export type DayStatusModel = ValueOf<typeof DayStatusModel>

export const PairDayStatusModel = record({
  /** Both in one line. */
  desc: lenient.text,
  self: objectOf(DayStatusModel),
  ta: objectOf(DayStatusModel),
})
export type PairDayStatusModel = ValueOf<typeof PairDayStatusModel>

/** A way a wallet can be. */
export const JournalStatusOptionModel = record({
  id: lenient.id,
  title: lenient.text,
  image_male: lenient.text,
  image_female: lenient.text,
})
export type JournalStatusOptionModel = ValueOf<typeof JournalStatusOptionModel>

export const JournalStatusListModel = record({
  list: listOf(JournalStatusOptionModel, { refuseOther: true }),
})
