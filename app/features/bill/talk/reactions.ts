import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import type { FlowReactionModel } from '../../../../shared/records/bill'

function isSameReaction(one: FlowReactionModel, other: FlowReactionModel | undefined): boolean {
  return (
    other !== undefined &&
    one.id === other.id &&
    one.datetime === other.datetime &&
    one.emoji === other.emoji &&
    one.user_ids.join() === other.user_ids.join()
  )
}

export function areSameReactions(
  one: readonly FlowReactionModel[],
  other: readonly FlowReactionModel[],
): boolean {
  return one.length === other.length && one.every((reaction, index) => isSameReaction(reaction, other[index]))
}

const chipWidth = ({ user_ids }: FlowReactionModel) => (user_ids.length === 1 ? 62 : 80)
const addButtonWidth = 36
const gap = 8

interface ReactionRows {
  rows: FlowReactionModel[][]
  /** The add button ends the last row; otherwise it has a row of its own. */
  isAddInline: boolean
}

/** How chips and add button share the width. The width of a chip follows from its users alone. */
export function layOutReactions(reactions: readonly FlowReactionModel[], width: number): ReactionRows {
  const rows: FlowReactionModel[][] = []
  let used = 0
  for (const reaction of reactions) {
    if (reaction.user_ids.length === 0) continue
    const row = rows.at(-1)
    const wide = chipWidth(reaction)
    if (row && used + gap + wide <= width) {
      row.push(reaction)
      used += gap + wide
    } else {
      rows.push([reaction])
      used = wide
    }
  }
  return { rows, isAddInline: rows.length > 0 && used + gap + addButtonWidth <= width }
}

/** A row more or less counts, unless the add button has only moved into it or out of it. */
function hasRowChange(before: ReactionRows, after: ReactionRows): boolean {
  const difference = after.rows.length - before.rows.length
  if (difference === -1) return !(before.isAddInline && !after.isAddInline)
  if (difference === 1) return before.isAddInline || !after.isAddInline
  return difference !== 0
}

/** A row that disappears has nothing left to draw. */
export const RowAnimationType = enumeration('RowAnimationType', { appear: {}, disappear: {} })
type RowAnimationType = MemberOf<typeof RowAnimationType>

interface ReactionArrivals {
  /** Of the rows that come or go, by their place. */
  rowAnimations: ReadonlyMap<number, RowAnimationType>
  /** The chip that unfolds. */
  newChip: string | null
}

export const noArrivals: ReactionArrivals = { rowAnimations: new Map(), newChip: null }

function rowAnimationsOf(before: ReactionRows, after: ReactionRows): ReactionArrivals['rowAnimations'] {
  if (!hasRowChange(before, after)) return noArrivals.rowAnimations
  const [fewer, more] = [before.rows, after.rows].sort((one, other) => one.length - other.length)
  const type = more === after.rows ? RowAnimationType.appear : RowAnimationType.disappear
  return new Map(more?.map((_, place) => [place, type] as const).slice(fewer?.length))
}

/** The last chip, unless the rows that are full before it tell of another row. */
function newChipOf(before: ReactionRows, { rows }: ReactionRows): string | null {
  const [chip, previous] = rows.flat().reverse()
  if (!chip || !previous || rows.flat().length <= before.rows.flat().length) return null
  const full = rows.slice(
    0,
    rows.findIndex((row) => row.includes(previous)),
  )
  return hasRowChange(before, { rows: full, isAddInline: false }) ? null : chip.id
}

export function arrivalsOf(before: ReactionRows, after: ReactionRows): ReactionArrivals {
  return { rowAnimations: rowAnimationsOf(before, after), newChip: newChipOf(before, after) }
}
