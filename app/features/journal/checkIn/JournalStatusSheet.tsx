import type { CSSProperties } from 'react'
import { formatDate } from '../../../../shared/dates'
import type { JournalStatusOptionModel } from '../../../../shared/records/journal'
import { trackEvent } from '../../../core/analytics'
import { appRouter } from '../../../core/router'
import { RoundBackButton } from '../../../ui/buttons'
import { showOverlay } from '../../../ui/overlay'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { RoundedImage } from '../../../ui/pictures'
import mascot from '../../../ui/pictures/mascot.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import styles from './JournalStatusSheet.module.css'
import { JournalStatusSheetVM, statusImageForGender } from './JournalStatusSheetVM'
import {
  checkInPath,
  type JournalCheckInArguments,
  JournalEntrySource,
  type JournalOwner,
} from './journalCheckInArguments'

interface Sheet {
  day: Date
  owner: JournalOwner
  /** With it the picked status begins a check-in; without it whoever asks gets the status. */
  source?: JournalEntrySource
}

type Option = JournalStatusOptionModel

export async function showJournalStatusSheet({ day, owner, source }: Sheet): Promise<Option | undefined> {
  if (source) trackEvent('status_select_show', { from: source.label })
  const sheet = (close: (option?: Option) => void) => <JournalStatusSheet day={day} close={close} />
  const option = await showOverlay<Option>(sheet, { tag: 'JournalStatusSheet', align: 'bottom' })
  if (!source || !option) return option
  const extra: JournalCheckInArguments = {
    id: option.id,
    title: option.title,
    image: statusImageForGender(option),
    date: formatDate(day),
    type: owner,
    from: JournalEntrySource.dialog,
  }
  await appRouter().push(checkInPath, extra)
  return undefined
}

function JournalStatusSheet({ day, close }: { day: Date; close(option?: Option): void }) {
  const viewModel = useOwnViewModel(() => new JournalStatusSheetVM())
  const options = useObservable(viewModel.options)
  const hasFailed = useObservable(viewModel.loadState) === 'error'
  return (
    <section className={styles.sheet} aria-label="选择钱包状态">
      <div className={styles.back}>
        <RoundBackButton onTap={() => close()} />
      </div>
      <p className="medium17_333333">{formatDate(day, 'M月d日')}</p>
      <hr />
      <p className="regular13_999999">星期{'天一二三四五六'[day.getDay()]}</p>
      <h2 className="medium17_333333">今天的钱包是什么状态呢？</h2>
      {hasFailed ? (
        <LoadFailedNotice onRetry={() => viewModel.load()} />
      ) : (
        <div className={styles.ring}>
          <img src={mascot} alt="" width={104} height={104} />
          {options.map((option, index) => (
            <TapGuard
              key={option.id}
              className={styles.option}
              style={{ '--angle': `${index / options.length}turn` } as CSSProperties}
              onTap={() => close(option)}
            >
              <RoundedImage source={statusImageForGender(option)} width={60} placeholder={null} />
              <span className="regular14_333333">{option.title}</span>
            </TapGuard>
          ))}
        </div>
      )}
    </section>
  )
}
