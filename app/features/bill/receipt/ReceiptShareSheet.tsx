import { shareManager } from '../../../host/ShareManager'
import qq from '../../../ui/icons/chat-qq.svg'
import wechat from '../../../ui/icons/chat-wechat.svg'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import styles from './ReceiptShareSheet.module.css'

const tag = 'receiptShareDialog'
const close = () => dismissOverlay(tag)

/** Shows the picture and the apps that may take it. */
export async function showReceiptShareDialog(picture: Blob): Promise<void> {
  const address = URL.createObjectURL(picture)
  await showOverlay(<ReceiptShareSheet picture={picture} address={address} />, { tag, align: 'bottom' })
  URL.revokeObjectURL(address)
}

const apps = [
  { channel: 'wechat_chat', label: '微信', name: '微信', icon: wechat },
  { channel: 'tencent_chat', label: 'QQ', name: 'qq', icon: qq },
]

function ReceiptShareSheet({ picture, address }: { picture: Blob; address: string }) {
  const shareTo = async (channel: string, name: string) => {
    const shares = shareManager()
    if (!(await shares.isChannelInstalled(channel))) {
      return showToast(`分享失败,没有找到可供${name}分享的应用~~`)
    }
    await shares.shareImageTo(channel, new Uint8Array(await picture.arrayBuffer()))
  }
  return (
    <section className={styles.sheet} aria-label="分享小票">
      <TapGuard className={styles.picture} aria-label="关闭" onTap={close}>
        <img src={address} alt="小票" />
      </TapGuard>
      <div className={styles.panel}>
        <h2 className="regular15_999999">分享给小伙伴吧</h2>
        <div className={styles.apps}>
          {apps.map(({ channel, label, name, icon }) => (
            <TapGuard key={channel} onTap={() => shareTo(channel, name)}>
              <img src={icon} alt="" width={48} height={48} />
              {label}
            </TapGuard>
          ))}
        </div>
        <TapGuard className={`${styles.cancel} regular15_999999`} onTap={close}>
          取消
        </TapGuard>
      </div>
    </section>
  )
}
