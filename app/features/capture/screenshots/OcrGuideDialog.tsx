import { BottomButtonBar } from '../../../ui/buttons'
import { showOverlay } from '../../../ui/overlay'
import picture from '../../../ui/pictures/feature-screenshots.svg'
import { adaptHeight } from '../../../ui/screen'
import styles from './OcrGuideDialog.module.css'

/** Says what screenshots can do. True when the person wants to try; nothing when they put it away. */
export function showOcrGuideDialog(): Promise<true | undefined> {
  return showOverlay<true>((close) => <OcrGuideDialog accept={() => close(true)} />, {
    tag: 'ocrGuideDialog',
    align: 'bottom',
  })
}

function OcrGuideDialog({ accept }: { accept(): void }) {
  return (
    <section className={styles.sheet} aria-label="截图一键导入账单">
      <div className={styles.content}>
        <h2 className="medium15_333333">截图一键导入账单</h2>
        <p className="regular14_666666">截图微信/支付宝等账单列表页，实现多笔账单快速记账。</p>
        <img src={picture} alt="" style={{ height: adaptHeight(207) }} />
      </div>
      <BottomButtonBar onTap={accept}>立即前往</BottomButtonBar>
    </section>
  )
}
