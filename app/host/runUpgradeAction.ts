import { enumeration, type MemberOf } from '../../shared/enumeration'
import { getLogger } from '../core/log'
import { loadAppInfo } from './appInfo'
import { host } from './bridge'
import { launchExternalUrl, openAppStorePage } from './urlLauncher'

/** Where an upgrade leads. */
export const LinkType = enumeration('LinkType', {
  h5: { value: 'h5' },
  download: { value: 'download' },
  appStore: { value: 'appstore' },
})
export type LinkType = MemberOf<typeof LinkType>

export interface UpgradePrompt {
  downloadUrl: string
  version: string
  close(): void | Promise<void>
  /** When it has a place for the progress of a download. */
  showProgress?(): void
}

const log = getLogger('MXUpgrade')

/** What "立即更新" does. A way that fails is logged, and the prompt stays as it is. */
export async function runUpgradeAction(prompt: UpgradePrompt, type: LinkType = LinkType.h5): Promise<void> {
  if (type === LinkType.appStore) {
    const { packageName } = await loadAppInfo()
    await openAppStorePage(`market://details?id=${packageName}`)
  } else if (type === LinkType.download) {
    prompt.showProgress?.()
    await startApkDownload(prompt.downloadUrl, prompt.version)
  } else {
    await prompt.close()
    await launchExternalUrl(prompt.downloadUrl).catch((error) =>
      log.warning(`launchInBrowser url error: ${error}`, error),
    )
  }
}

async function startApkDownload(url: string, version: string): Promise<void> {
  const { appName } = await loadAppInfo()
  const download = { url, version, showToast: false, appName, showNotification: false }
  await host
    .invoke('mx_upgrade/channel', 'upgrade:download', download)
    .catch((error) => log.info(`android跳转下载失败：${error}`))
}
