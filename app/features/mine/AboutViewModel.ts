import { BaseViewModel } from '../../core/BaseViewModel'
import { manifestValue } from '../../core/manifest'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { type AppInfo, loadAppInfo } from '../../host/appInfo'
import { openUrl } from '../../host/urlLauncher'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { upgradeService } from '../upgrade/UpgradeService'
import { type BuildInfo, loadBuildInfo, unknownBuild } from './buildInfo'

/** So many taps open what only developers look for. */
const secretTaps = 10

const filings = { 算法备案号: 'algorithm', 大模型备案号: 'model', 备案号: 'site' }

export class AboutViewModel extends BaseViewModel {
  readonly app = new Observable<AppInfo | null>(null)
  /** Shown in place of everything else, once somebody has looked for it. */
  readonly build = new Observable<BuildInfo | null>(null)
  /** Those that this server has. */
  readonly filingLines = Object.entries(filings)
    .map(([label, name]) => [label, manifestValue(`filings/${name}`)])
    .filter(([, number]) => number)
    .map((line) => line.join('：'))
  private iconTaps = 0
  private nameTaps = 0

  override initViewModel(): void {
    this.watchObservables([this.app, this.build])
    void loadAppInfo().then((app) => {
      this.app.value = app
    })
  }

  async checkUpdateFromAbout(): Promise<void> {
    const service = upgradeService()
    const hasUpdate = await runWithDelayedLoading(briefWait, () => service.checkForUpgrade({ isAsked: true }))
    if (hasUpdate) await service.showUpgradePrompt()
    else if (hasUpdate === false) showToast('当前已是最新版本', { replace: true })
  }

  onAboutIconTap(): void {
    this.iconTaps += 1
    if (this.iconTaps === secretTaps) void this.showBuild()
  }

  onAboutNameTap(): void {
    this.nameTaps += 1
    if (this.nameTaps >= secretTaps) void appRouter().push('/auto_home_screen')
  }

  async openFilingLookup(): Promise<void> {
    await openUrl(manifestValue('filings/page'))
  }

  private async showBuild(): Promise<void> {
    this.build.value = unknownBuild
    this.build.value = await loadBuildInfo()
  }
}
