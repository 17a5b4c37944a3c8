import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { getLogger } from '../../../core/log'
import { canOpenUrl, openUrl } from '../../../host/urlLauncher'
import douyin from '../../../ui/icons/share-douyin.svg'
import redbook from '../../../ui/icons/share-redbook.svg'
import { ShareChannelButton } from '../../../ui/marks'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { ShareSheet } from '../../../ui/sheets/SharePanel'
import { showToast } from '../../../ui/toast'
import styles from './ScreenShareDialog.module.css'

/** Their addresses open them where people post. */
const ShareTargetApp = enumeration('ShareTargetApp', {
  douyin: { label: '抖音', url: 'snssdk1128://main', icon: douyin },
  redbook: { label: '小红书', url: 'xhsdiscover://home', icon: redbook },
})
type ShareTargetApp = MemberOf<typeof ShareTargetApp>

const tag = 'BulterScreenShareDialog'

/** The picture lies in the album already: the person posts it there. */
export function showScreenShareDialog(): void {
  const sheet = (
    <ShareSheet className={styles.sheet} onCancel={closeScreenShareDialog}>
      {ShareTargetApp.members.map((app) => (
        <ShareChannelButton
          key={app.name}
          icon={app.icon}
          label={`分享到${app.label}`}
          onTap={() => openShareTargetApp(app)}
        />
      ))}
    </ShareSheet>
  )
  void showOverlay(sheet, { tag, align: 'bottom' })
}

const closeScreenShareDialog = () => dismissOverlay(tag)

async function openShareTargetApp({ label, url }: ShareTargetApp): Promise<void> {
  const isInstalled = await canOpenUrl(url)
  if (isInstalled && (await openUrl(url))) return
  getLogger('AppLog').info(`${label}跳转失败`)
  if (!isInstalled) showToast(`分享失败,没有找到可供${label}分享的应用~~`)
}
