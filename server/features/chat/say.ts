import type { Tell } from '../../core/Api'
import type { Change } from '../../core/database'
import type { StoredCard } from './cards'
import { writeMessage } from './store'

interface Announced {
  /** No phone announces it, as where a text tells the same. */
  isQuiet?: boolean
}

const attributesOf = ({ isQuiet }: Announced) => (isQuiet ? { em_ignore_notification: true } : {})

/** The butler writes to the two people of a pairing. Gives the id of the message. */
export function sayText(change: Change, tell: Tell, pairId: number, text: string, how: Announced = {}) {
  return writeMessage(change, tell, { pairId, senderId: null, body: { text }, attributes: attributesOf(how) })
}

/**
 * The butler shows a card. The bills and plans that it names stand there as they are now, and follow each change:
 * "flow" and "ocr" show bills, "plan" a plan; all else stands in `data`.
 */
export function sayCard(
  change: Change,
  tell: Tell,
  pairId: number,
  {
    bills,
    plans,
    isQuiet,
    ...card
  }: Omit<StoredCard, 'isKeeper'> & Announced & { bills?: number[]; plans?: number[] },
) {
  const body = { ...card, isKeeper: true }
  return writeMessage(change, tell, {
    pairId,
    senderId: null,
    body,
    attributes: attributesOf({ isQuiet }),
    ...(bills && { bills }),
    ...(plans && { plans }),
  })
}
