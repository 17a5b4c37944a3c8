import type { Selectable, Updateable } from 'kysely'
import { formatDate, minutePattern } from '../../../shared/dates'
import type { NotifyKind } from '../../../shared/records/notifySettings'
import type { Database } from '../../core/database'
import type { NotifySettingsTable } from '../../core/schema'

/**
 * What has no switch of its own: a daily reminder, which is switched by whoever has set it, a partner's call, the
 * chat, and that somebody has become the partner.
 */
const unswitchedKinds = ['daily', 'plan', 'chat', 'match'] as const
export type UnswitchedKind = (typeof unswitchedKinds)[number]
const hasNoSwitch = (kind: string): kind is UnswitchedKind =>
  (unswitchedKinds as readonly string[]).includes(kind)

/** Whether somebody's phone may tell such things. */
export async function wantsToHear(
  db: Database,
  userId: number,
  kind: NotifyKind | UnswitchedKind,
): Promise<boolean> {
  const settings = await notifySettingsOf(db, userId).executeTakeFirst()
  return settings?.enable === 1 && (hasNoSwitch(kind) || settings[kind] === 1)
}

export function notifySettingsOf(db: Database, userId: number) {
  return db.selectFrom('notify_settings').selectAll().where('user_id', '=', userId)
}

/** A reminder that is set after its time has passed begins the next day. */
export async function saveNotifySettings(
  db: Database,
  old: Selectable<NotifySettingsTable>,
  changes: Updateable<NotifySettingsTable>,
): Promise<void> {
  const minute = formatDate(new Date(), minutePattern)
  const isReminderSet = (['enable', 'remind', 'remind_at'] as const).some(
    (key) => (changes[key] ?? old[key]) !== old[key],
  )
  const reminded_until = isReminderSet && minute > old.reminded_until ? minute : old.reminded_until
  await db
    .updateTable('notify_settings')
    .set({ ...changes, reminded_until })
    .where('user_id', '=', old.user_id)
    .execute()
}
