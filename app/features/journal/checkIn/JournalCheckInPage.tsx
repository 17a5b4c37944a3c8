import { BottomButtonBar } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { GrowingField } from '../../../ui/GrowingField'
import edit from '../../../ui/icons/edit.svg'
import star from '../../../ui/icons/star.svg'
import { LoadStatePageScaffold, LoadStateView } from '../../../ui/LoadStatePageScaffold'
import { RoundedImage } from '../../../ui/pictures'
import blank from '../../../ui/pictures/wallet-blank.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { runWhenMatched } from '../../match/openPartnerMatch'
import styles from './JournalCheckInPage.module.css'
import type { JournalCheckInVM } from './JournalCheckInVM'
import { JournalSectionHeader } from './JournalSectionHeader'
import { JournalEntrySource } from './journalCheckInArguments'
import { LinkedBillsSection } from './LinkedBillsSection'

interface Props {
  viewModel: JournalCheckInVM
}

/** A tap beside the note puts the phone's keyboard away. */
const leaveField = () => document.activeElement instanceof HTMLElement && document.activeElement.blur()

/** How somebody's wallet was on a day, in a picture, a keyword, a few words and the bills that belong to it. */
export function JournalCheckInPage({ viewModel }: Props) {
  useObservable(viewModel)
  const { isOwn, given } = viewModel
  const loadState = viewModel.loadState.value
  // Whatever is written before would have to give way to what was written earlier.
  const isLoaded = loadState === 'done'
  return (
    <LoadStatePageScaffold
      title={viewModel.title}
      onBack={() => void viewModel.leaveJournalCheckIn()}
      resizesForKeyboard
    >
      <div className={styles.page}>
        <div onClickCapture={leaveField}>
          <StatusHeader viewModel={viewModel} canChange={isOwn && isLoaded} />
        </div>
        {isLoaded ? (
          <>
            <NoteSection viewModel={viewModel} />
            <div onClickCapture={leaveField}>
              <LinkedBillsSection viewModel={viewModel} />
            </div>
          </>
        ) : (
          <LoadStateView hasFailed={loadState === 'error'} retry={() => viewModel.retry()} />
        )}
      </div>
      {isOwn && isLoaded && (
        <BottomButtonBar onTap={() => runWhenMatched(() => viewModel.saveJournal())}>
          {given.from === JournalEntrySource.dialog ? '完成打卡' : '保存打卡'}
        </BottomButtonBar>
      )}
    </LoadStatePageScaffold>
  )
}

function StatusHeader({ viewModel, canChange }: Props & { canChange: boolean }) {
  useObservable(viewModel.note)
  const { image, title } = viewModel.status
  const picture = (
    <RoundedImage source={image} width={72} placeholder={<img src={blank} alt="" width={72} height={72} />} />
  )
  const keyword = <span className={classes(styles.keyword, 'medium17_444444')}>{title}</span>
  if (!canChange) {
    return (
      <header className={styles.status}>
        <span className={styles.picture}>{picture}</span>
        {keyword}
      </header>
    )
  }
  return (
    <header className={styles.status}>
      <TapGuard
        className={styles.picture}
        aria-label="更换钱包状态"
        onTap={() => runWhenMatched(() => viewModel.changeJournalStatus())}
      >
        {picture}
      </TapGuard>
      <TapGuard
        className={styles.rename}
        aria-label={`修改关键词 ${title}`}
        onTap={() => runWhenMatched(() => viewModel.editJournalKeyword())}
      >
        {keyword}
        <img src={edit} alt="" width={16} height={16} />
      </TapGuard>
    </header>
  )
}

function NoteSection({ viewModel }: Props) {
  const { content = '' } = useObservable(viewModel.note)
  return (
    <section className={styles.card} aria-label="状态记录">
      <JournalSectionHeader icon={star} title="状态记录" />
      <GrowingField
        className={styles.note}
        aria-label="状态记录"
        rows={5}
        maxLength={1000}
        placeholder="来记录一下今天的事情吧～"
        readOnly={!viewModel.isOwn}
        value={content}
        onChange={({ target }) => viewModel.updateJournalNote(target.value)}
      />
    </section>
  )
}
