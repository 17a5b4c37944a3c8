import { type Field, objectOf, record, strict, type ValueOf } from '../record'

/** What a reminder without words of its own says. */
export const usualReminder = '今天别忘了记账哦'
const hint = '点击输入 未输入默认提醒'
/** In the field for the words while there are none. */
export const reminderHint = `${hint}"${usualReminder}"`

/** The hint is nobody's words. */
const words: Field<string | null> = {
  read: strict.optionalText.read,
  write: (text) => (text?.startsWith(hint) ? '' : (text ?? '')),
}

/** The daily reminder to keep the book. */
export const DailyReminderModel = record({
  enable: strict.optionalFlag,
  /** None for both partners. */
  notify_user: strict.optionalInt,
  /** HH:mm */
  time: strict.optionalText,
  content: words,
})
export type DailyReminderModel = ValueOf<typeof DailyReminderModel>

/** The kinds of things that a phone may tell, each with a switch and a column of that name. */
const switches = {
  /** Each bill that the partner enters. */
  every_time: strict.optionalFlag,
  self_vault_store: strict.optionalFlag,
  ta_vault_store: strict.optionalFlag,
  vault_auto_store: strict.optionalFlag,
  comment: strict.optionalFlag,
  check_in_challenge: strict.optionalFlag,
  birthday: strict.optionalFlag,
  /** How far the assistant's goal has come. */
  assistant: strict.optionalFlag,
}
export type NotifyKind = keyof typeof switches
export const notifyKinds = Object.keys(switches) as NotifyKind[]

/** What somebody wants to be told by the phone. */
export const NotifySettingsModel = record({
  /** Without it nothing is told, whatever else is on. */
  enable: strict.optionalFlag,
  ...switches,
  daily: objectOf(DailyReminderModel),
})
export type NotifySettingsModel = ValueOf<typeof NotifySettingsModel>
