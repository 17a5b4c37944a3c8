import { FeedAdView } from '../../host/FeedAdView'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import styles from './FeedAdPage.module.css'

export function FeedAdPage({ close }: { close(): void }) {
  return (
    <div className={styles.page}>
      <TitledPageScaffold title="信息流广告" onBack={close}>
        <FeedAdPlatformView />
      </TitledPageScaffold>
    </div>
  )
}

/** Drawn by the phone. */
function FeedAdPlatformView() {
  return (
    <div className={styles.ad}>
      <FeedAdView />
    </div>
  )
}
