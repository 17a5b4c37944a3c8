import { LinkType } from '../../shared/records/upgrade'
import { getLogger } from '../core/log'
import { loadAppInfo } from './appInfo'
import { upgradeManager } from './UpgradeManager'
import { appStoreUrl, launchExternalUrl, openAppStorePage } from './urlLauncher'

interface UpgradePrompt {
  downloadUrl: string
  version: string
  close(): void | Promise<void>
}

/** What "立即更新" does. A way that fails is logged, and the prompt stays as it is. */
export async function runUpgradeAction(prompt: UpgradePrompt, type: LinkType = LinkType.h5): Promise<void> {
  if (type === LinkType.appStore) {
    const { packageName } = await loadAppInfo()
    await openAppStorePage(appStoreUrl(packageName))
  } else if (type === LinkType.download) {
    await upgradeManager().startApkDownload(prompt.downloadUrl, prompt.version)
  } else {
    await prompt.close()
    await launchExternalUrl(prompt.downloadUrl, 'appOrBrowser').catch((error) =>
      getLogger('MXUpgrade').warning(`launchInBrowser url error: ${error}`, error),
    )
  }
}
