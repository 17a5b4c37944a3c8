import { formatDate } from '../../../../shared/dates'
import type { DayStatusModel } from '../../../../shared/records/journal'
import { appRouter } from '../../../core/router'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { clearJournalDraft, loadJournalDraft } from '../journalStore'
import {
  checkInPath,
  type JournalCheckInArguments,
  type JournalEntrySource,
  JournalOwner,
} from './journalCheckInArguments'

export interface JournalCheckIn {
  day: Date
  /** The person's own of that day; none or one without an id when nothing was noted yet. */
  status: DayStatusModel | null
  source: JournalEntrySource
}

/** The way to every check-in. A half-written one of another day comes first, if the person wants to go on with it. */
export async function startJournalCheckIn(checkIn: JournalCheckIn): Promise<void> {
  const draft = loadJournalDraft()
  if (!draft) return openJournalCheckIn(checkIn, false)
  if (draft.date === formatDate(checkIn.day)) return openJournalCheckIn(checkIn, true)
  const goesOn = await showCustomMessageDialog({
    title: '是否使用草稿',
    content: '发现一篇钱包状态打卡草稿，是否继续编辑',
    confirmText: '继续编辑',
    cancelText: '不继续',
    buttons: 'both',
  })
  // Put away without an answer.
  if (goesOn === undefined) return
  if (!goesOn) clearJournalDraft()
  await openJournalCheckIn(checkIn, goesOn)
}

async function openJournalCheckIn({ day, status, source }: JournalCheckIn, useDraft: boolean): Promise<void> {
  if (!useDraft && !status?.id) {
    const { showJournalStatusSheet } = await import('./JournalStatusSheet')
    await showJournalStatusSheet({ day, owner: JournalOwner.self, source })
    return
  }
  const extra: Partial<JournalCheckInArguments> = {
    date: formatDate(day),
    title: status?.title ?? '',
    image: status?.image ?? '',
    type: JournalOwner.self,
    from: source,
  }
  await appRouter().push(checkInPath, extra)
}
