import { reminderHint } from '../../../../shared/records/notifySettings'
import { setUserProperties } from '../../../core/analytics'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../../ui/toast'
import { unsavedText } from '../../account/unsaved'
import { NotifySetVM } from './NotifySetVM'
import { firstReminderTime } from './notifySettings'
import {
  pickReminderTarget,
  type ReminderTarget,
  reminderTargetOfUser,
  userIdOfReminderTarget,
} from './ReminderTarget'
import { pickReminderTime } from './ReminderTimeSheet'

const longestReminder = 30

/** The daily reminder to keep the book. */
export class DailyReminderVM extends NotifySetVM {
  get target(): ReminderTarget {
    return reminderTargetOfUser(this.settings.value.daily.notify_user)
  }

  get time(): string {
    return this.settings.value.daily.time ?? firstReminderTime
  }

  async setDailyReminderEnabled(enable: boolean): Promise<void> {
    await this.change({ daily: { enable } })
    setUserProperties({ is_remind_granted: this.settings.value.daily.enable })
  }

  setDailyReminderTarget(target: ReminderTarget): Promise<boolean> {
    return this.change({ daily: { notify_user: userIdOfReminderTarget(target) } })
  }

  setDailyReminderTime(time: string): Promise<boolean> {
    return this.change({ daily: { time } })
  }

  setDailyReminderContent(content: string): Promise<boolean> {
    return this.change({ daily: { content } })
  }

  switchReminder(on: boolean): void {
    if (this.settings.value.enable) void this.setDailyReminderEnabled(on)
    else showToast('请先打开通知权限')
  }

  async editTarget(): Promise<void> {
    if (this.isOff()) return
    await this.setDailyReminderTarget(await pickReminderTarget(this.target))
  }

  async editTime(): Promise<void> {
    if (this.isOff()) return
    const current = this.time
    const time = await pickReminderTime(current)
    if (time !== current) await this.setDailyReminderTime(time)
  }

  editContent(): void {
    if (this.isOff()) return
    const unsaved = unsavedText('reminder')
    void showKeyboardInputSheet({
      hintText: this.settings.value.daily.content ?? reminderHint,
      maxLength: longestReminder,
      unsaved,
      // It stays open until the server has the text.
      onSubmit: async (text) => {
        if (text.trim() === '' || !(await this.setDailyReminderContent(text))) return
        unsaved.forget()
        dismissOverlay(keyboardInputTag)
      },
    })
  }

  /** Says so, too. */
  private isOff(): boolean {
    const isOff = this.settings.value.daily.enable === false
    if (isOff) showToast('请先打开每天提醒记账')
    return isOff
  }
}
