import { readJsonInt } from '../../../shared/json'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { userService } from '../account/UserService'

/** What the partner has just done to this plan; nothing when the message is about something else. */
export function partnersChangeOf(planId: number, { type, raw }: TMMessage): 'changed' | 'gone' | null {
  if (type !== TMMessageBodyType.saveChange || readJsonInt(raw, 'planId') !== planId) return null
  if (userService().isCurrentUserId(readJsonInt(raw, 'userId'))) return null
  return states[readJsonInt(raw, 'state')] ?? null
}

const states: Record<number, 'changed' | 'gone'> = { 2: 'changed', 3: 'gone' }
