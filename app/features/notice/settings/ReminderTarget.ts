import { BillNotifyType } from '../../../../shared/records/billChoices'
import { showDayPickerSheet } from '../../../ui/pickers/DayPickerSheet'
import { userService } from '../../account/UserService'

/** Whom the daily reminder reminds. */
export const ReminderTarget = BillNotifyType
export type ReminderTarget = BillNotifyType

/** A former partner counts as nobody, and so as both. */
export function reminderTargetOfUser(id: number | null): ReminderTarget {
  const { self, ta, together } = ReminderTarget
  return [self, ta].find((target) => id !== null && userIdOfReminderTarget(target) === id) ?? together
}

export function userIdOfReminderTarget(target: ReminderTarget): number | null {
  if (target === ReminderTarget.together) return null
  const users = userService()
  return (target === ReminderTarget.self ? users.getUserInfo() : users.getFriendInfo())?.id ?? null
}

/** Closed without a choice, it gives the one that it began with. */
export async function pickReminderTarget(initial: ReminderTarget): Promise<ReminderTarget> {
  const items = ReminderTarget.members.map(({ label }) => label)
  const position = await showDayPickerSheet({ title: '关联方', items, initial: initial.position })
  return ReminderTarget.members[position ?? initial.position] ?? initial
}
