import { type UpgradeModel, UpgradeType } from '../../../shared/records/upgrade'
import { runUpgradeAction } from '../../host/runUpgradeAction'
import { upgradeManager } from '../../host/UpgradeManager'
import { PrimaryButton } from '../../ui/buttons'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { RoundProgressBar } from '../../ui/marks'
import { showOverlay } from '../../ui/overlay'
import picture from '../../ui/pictures/new-version.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './UpgradeDialog.module.css'

interface Prompt {
  /** Comes by itself, once the home page is free. */
  waitsForHome: boolean
  /** Asked when its turn has come. */
  isWanted(): boolean
}

interface Props {
  offer: UpgradeModel
  /** Told before the prompt closes by "以后再说". */
  putOff(): void
  close(): void
}

/**
 * Tells what is new. An urgent version comes at once and leaves no other way than to take it; any other may wait for
 * the home page.
 */
export async function showUpgradeDialog(
  offer: UpgradeModel,
  putOff: () => void,
  { waitsForHome, isWanted }: Prompt,
): Promise<void> {
  const show = async () => {
    if (!isWanted()) return
    upgradeManager().forgetProblem()
    await showOverlay((close) => <UpgradeDialog offer={offer} putOff={putOff} close={close} />, {
      tag: 'UpgradeDialog',
      maskDismiss: false,
      backDismiss: false,
      keepSingle: true,
    })
  }
  const isUrgent = offer.pop_windows === UpgradeType.force
  await showQueuedDialog(show, isUrgent ? { priority: 'high' } : { waitsForHome })
}

function UpgradeDialog({ offer, putOff, close }: Props) {
  const { title, content, version, android_link: downloadUrl, android_link_type: linkType } = offer
  const { progress, problem } = useObservable(upgradeManager().download)
  return (
    <section className={styles.card} aria-label={title}>
      <img src={picture} alt="" width={287} height={140} />
      <h2 className="medium17_333333">{title}</h2>
      <p className={styles.content}>{content.replaceAll('\\n', '\n')}</p>
      <div className={styles.action}>
        {progress === null ? (
          <PrimaryButton
            style={{ background: cssColor(offer.button_color), color: cssColor(offer.text_color) }}
            onTap={() => runUpgradeAction({ downloadUrl, version, close }, linkType)}
          >
            立即更新
          </PrimaryButton>
        ) : progress === 1 ? (
          <PrimaryButton onTap={() => upgradeManager().startNewVersion()}>打开新版本</PrimaryButton>
        ) : (
          <>
            <p className="regular13_666666" role="status">
              下载中 {Math.floor(progress * 100)}%
            </p>
            <RoundProgressBar label="下载进度" value={progress} fill={cssColor(offer.progress_color)} />
          </>
        )}
        {problem && <p className={styles.problem}>{problem}</p>}
      </div>
      {offer.pop_windows !== UpgradeType.force && (
        <TapGuard
          className={styles.later}
          onTap={() => {
            putOff()
            close()
          }}
        >
          以后再说
        </TapGuard>
      )}
    </section>
  )
}

/** The offer names alpha first, a style sheet last. */
function cssColor(argb: string): string | undefined {
  return /^[0-9a-f]{8}$/i.test(argb) ? `#${argb.slice(2)}${argb.slice(0, 2)}` : undefined
}
