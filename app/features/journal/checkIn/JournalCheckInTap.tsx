import type { ButtonHTMLAttributes } from 'react'
import { formatDate } from '../../../../shared/dates'
import type { DayStatusModel } from '../../../../shared/records/journal'
import { appRouter } from '../../../core/router'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { claimJournalDraft, journalDraft } from '../journalStore'
import {
  checkInPath,
  type JournalCheckInArguments,
  type JournalEntrySource,
  JournalOwner,
} from './journalCheckInArguments'

interface JournalCheckIn {
  day: Date
  /** The person's own of that day; none or one without an id when nothing was noted yet. */
  status: DayStatusModel | null
  source: JournalEntrySource
}

interface Props extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> {
  /** Looked up with the tap: the day's status may have changed since the page was drawn. None while nobody knows it. */
  checkIn(): JournalCheckIn | null
}

/** The only way to somebody's own wallet status of a day, also to a new one. */
export function JournalCheckInTap({ checkIn, ...button }: Props) {
  return <TapGuard {...button} onTap={() => runWhenMatched(() => startJournalCheckIn(checkIn()))} />
}

/** A half-written one of another day comes first, if the person wants to go on with it. */
async function startJournalCheckIn(checkIn: JournalCheckIn | null): Promise<void> {
  if (!checkIn) return showToast('数据加载中')
  const claimed = await claimJournalDraft()
  const draft = claimed && journalDraft(claimed.place)
  const written = draft?.value
  const isOfOtherDay = written && written.date !== formatDate(checkIn.day)
  const goesOn = isOfOtherDay ? await askToGoOn() : Boolean(written)
  if (isOfOtherDay && goesOn === false) draft.forget()
  claimed?.letGo()
  // Put away without an answer.
  if (goesOn === undefined) return
  // Another window may have left one, too.
  if (isOfOtherDay && !goesOn) return startJournalCheckIn(checkIn)
  await openJournalCheckIn(checkIn, goesOn)
}

const askToGoOn = () =>
  showCustomMessageDialog({
    title: '是否使用草稿',
    content: '发现一篇钱包状态打卡草稿，是否继续编辑',
    confirmText: '继续编辑',
    cancelText: '不继续',
    buttons: 'both',
  })

/** A day without a status begins with the choice of one, which leads to the same page. */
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
