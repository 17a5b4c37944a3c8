import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { SharePanel } from '../../../ui/sheets/SharePanel'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './ReceiptShareSheet.module.css'

const tag = 'receiptShareDialog'
const close = () => dismissOverlay(tag)

/** Shows the picture and the apps that may take it. */
export async function showReceiptShareDialog(picture: Blob): Promise<void> {
  const address = URL.createObjectURL(picture)
  await showOverlay(
    <section className={styles.sheet} aria-label="分享小票">
      <TapGuard className={styles.picture} aria-label="关闭" onTap={close}>
        <img src={address} alt="小票" />
      </TapGuard>
      <SharePanel makePicture={async () => picture} onClose={close} />
    </section>,
    { tag, align: 'bottom' },
  )
  URL.revokeObjectURL(address)
}
