import { useEffect, useState } from 'react'
import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import { storeRating } from '../../host/storeRating'
import { PrimaryButton } from '../../ui/buttons'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { showOverlay } from '../../ui/overlay'
import title from '../../ui/pictures/rating-title.svg'
import { TapGuard } from '../../ui/TapGuard'
import styles from './RatingPromptDialog.module.css'

const content = '好评弹窗'

/** Asks how people like the app, once in a lifetime: only an answer closes it. */
export function showRatingPrompt({ waitsForHome = false } = {}): void {
  const show = () =>
    showOverlay((close) => <RatingPromptDialog close={close} />, { maskDismiss: false, backDismiss: false })
  void showQueuedDialog(show, { waitsForHome })
}

function RatingPromptDialog({ close }: { close(): void }) {
  const [openedAt] = useState(Date.now)
  useEffect(() => trackEvent('home_popcard_show', { content }), [])
  const answer = (action: string, next?: () => unknown) => () => {
    trackEvent('home_popcard_ck', { content, action, duration: Date.now() - openedAt })
    close()
    void next?.()
  }
  return (
    <section className={styles.dialog} aria-label="给个好评">
      <img src={title} alt="" width={215} height={97} />
      <div className={styles.card}>
        <p className="medium15_333333">{'感谢对啾朵口袋的支持\n给个好评吧～'}</p>
        <PrimaryButton className={styles.rate} onTap={answer('好评', () => storeRating().openStoreRating())}>
          好评鼓励
        </PrimaryButton>
        <div className={styles.others}>
          <TapGuard className="regular13_999999" onTap={answer('吐槽', () => appRouter().push('/sop_home'))}>
            我要吐槽
          </TapGuard>
          <TapGuard className="regular13_999999" onTap={answer('等下再说')}>
            等下再说
          </TapGuard>
        </div>
      </div>
    </section>
  )
}
