import { CustomMessageType } from '../../../shared/records/chat'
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

export interface SaidCard extends Omit<StoredCard, 'isKeeper'>, Announced {
  bills?: number[]
  plans?: number[]
}

/**
 * The butler shows a card. The bills and plans that it names stand there as they are now, and follow each change:
 * "flow" and "ocr" show bills, "plan" and "save" plans; all else stands in `data`.
 */
export function sayCard(
  change: Change,
  tell: Tell,
  pairId: number,
  { bills, plans, isQuiet, ...card }: SaidCard,
) {
  const body = { ...card, isKeeper: true }
  const attributes = attributesOf({ isQuiet })
  return writeMessage(change, tell, { pairId, senderId: null, body, bills, plans, attributes })
}

/** A line under somebody's own account that leads to the chat's settings. Nobody else sees it. */
export function hintAt(change: Change, tell: Tell, pairId: number, senderId: number, content: string) {
  const link = { content, tip: '去设置 >', route: '/butler/im_setting' }
  const body = { kind: CustomMessageType.hint.value, data: { link }, isKeeper: false }
  return writeMessage(change, tell, { pairId, senderId, body, attributes: attributesOf({ isQuiet: true }) })
}
