import { packageText } from '../../../core/texts/packageTexts'
import { showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './FeedbackDraftDialog.module.css'

/** Nothing when the person goes on writing. */
export function askAboutDraft(): Promise<boolean | undefined> {
  return showOverlay<boolean>(
    (close) => <FeedbackDraftDialog onNo={() => close(false)} onYes={() => close(true)} />,
    { tag: 'FeedbackDraftDialog', animation: 'fade', keepSingle: true },
  )
}

function FeedbackDraftDialog({ onNo, onYes }: { onNo(): void; onYes(): void }) {
  return (
    <section className={styles.dialog}>
      <p className="medium15_333333">{packageText('mx_sop', 'sopDraftTips')}</p>
      <div>
        <TapGuard className={styles.no} onTap={onNo}>
          {packageText('mx_sop', 'sopNo')}
        </TapGuard>
        <TapGuard className={styles.yes} onTap={onYes}>
          {packageText('mx_sop', 'sopYes')}
        </TapGuard>
      </div>
    </section>
  )
}
