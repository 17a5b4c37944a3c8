import type { ReactNode } from 'react'
import { shareManager } from '../../host/ShareManager'
import { classes } from '../classes'
import qq from '../icons/chat-qq.svg'
import wechat from '../icons/chat-wechat.svg'
import download from '../icons/download.svg'
import { ShareChannelButton } from '../marks'
import { saveImageToAlbum } from '../photos/album'
import { TapGuard } from '../TapGuard'
import { showToast } from '../toast'
import styles from './SharePanel.module.css'

const apps = [
  { channel: 'wechat_chat', label: '微信', name: '微信', icon: wechat },
  { channel: 'tencent_chat', label: 'QQ', name: 'qq', icon: qq },
]

interface Props {
  /** None when it can't be made. */
  makePicture(): Promise<Blob | null>
  canSave?: boolean
  /** Told where the picture goes before it is made, and when nobody gets it: "取消". */
  onChoose?(name: string): void
  onClose(): void
}

/** At the lower edge of the screen: who gets a picture. */
export function SharePanel({ makePicture, canSave = false, onChoose, onClose }: Props) {
  const shareTo = async (channel: string, name: string) => {
    const shares = shareManager()
    if (!(await shares.isChannelInstalled(channel))) {
      return showToast(`分享失败,没有找到可供${name}分享的应用~~`)
    }
    onChoose?.(name)
    const picture = await makePicture()
    if (picture) await shares.shareImageTo(channel, new Uint8Array(await picture.arrayBuffer()))
  }
  const save = async () => {
    onChoose?.('下载')
    const picture = await makePicture()
    if (picture) await saveImageToAlbum(picture)
  }
  const cancel = () => {
    onChoose?.('取消')
    onClose()
  }
  return (
    <ShareSheet onCancel={cancel}>
      {apps.map(({ channel, label, name, icon }) => (
        <ShareChannelButton key={channel} icon={icon} label={label} onTap={() => shareTo(channel, name)} />
      ))}
      {canSave && <ShareChannelButton icon={download} label="下载图片" onTap={save} />}
    </ShareSheet>
  )
}

/** Offers a few ways to share. */
export function ShareSheet({
  children,
  className,
  onCancel,
}: {
  children: ReactNode
  className?: string | undefined
  onCancel(): void
}) {
  return (
    <div className={classes(styles.panel, className)}>
      <h2 className="regular15_999999">分享给小伙伴吧</h2>
      <div className={styles.channels}>{children}</div>
      <TapGuard className={`${styles.cancel} regular15_999999`} onTap={onCancel}>
        取消
      </TapGuard>
    </div>
  )
}
