import type { JsonObject } from '../../../shared/json'
import { UpgradeModel, UpgradeType } from '../../../shared/records/upgrade'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { ValueNotifier } from '../../core/Observable'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { deviceInfoBox } from '../../core/stores'
import { loadAppInfo } from '../../host/appInfo'
import { apiPost } from '../../net/apiRequest'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'

/** Left as it came: who reads it knows what it means. */
const UpgradeStrategyData = { fromJson: (json: JsonObject) => json }

/** What this installation is. */
type UpgradeReportInfo = Awaited<ReturnType<typeof upgradeReportInfo>>

/** Which offers somebody has put off, by their id. */
const box = new StoreBox('upgrade.store')
const log = getLogger('MXUpgrade')

/** Asks for a newer version of the app, and tells of it. */
export class UpgradeService {
  readonly hasUpdate = new ValueNotifier(false)
  private reportInfo: UpgradeReportInfo | null = null
  private strategy: UpgradeModel | null = null

  /** An earlier answer is forgotten. */
  initUpgradeService(reportInfo: UpgradeReportInfo): void {
    this.reportInfo = reportInfo
    this.strategy = null
  }

  /** Nothing when there is no answer; somebody who has asked is told why. */
  async checkForUpgrade({ isAsked = false } = {}): Promise<boolean | undefined> {
    if (!this.reportInfo) log.info('未调用init方法进行初始化')
    const isAnswered = await this.fetchUpgradeStrategy(isAsked)
    this.hasUpdate.value = isAnswered && this.strategy !== null
    return isAnswered ? this.hasUpdate.value : undefined
  }

  /** Ends when the prompt has closed. */
  async showUpgradePrompt({ waitsForHome = false } = {}): Promise<void> {
    if (!this.hasUpdate.value || !this.strategy) return
    const { id, button_color, text_color, progress_color } = this.strategy
    for (const color of [button_color, text_color, progress_color])
      if (/[^0-9a-f]/i.test(color)) log.info(`model parse color error: ${color}`)
    const { showUpgradeDialog } = await import('./UpgradeDialog')
    // It may have been put off while it waited.
    const isWanted = () => !waitsForHome || this.shouldPromptUpgrade()
    await showUpgradeDialog(this.strategy, () => setStoreValue(true, id, box), { waitsForHome, isWanted })
  }

  /** Not for an offer that was put off, nor for one that waits until somebody asks. */
  shouldPromptUpgrade(): boolean {
    const { strategy } = this
    if (!this.hasUpdate.value || !strategy) return false
    return strategy.pop_windows !== UpgradeType.none && !getStoreValue(false, strategy.id, box)
  }

  private async fetchUpgradeStrategy(isAsked: boolean): Promise<boolean> {
    const options = { bizType: 'upgrade', isAsked }
    const reply = await apiPost('/api/strategies', this.reportInfo ?? {}, UpgradeStrategyData, options)
    if (!reply.isSuccess) log.info(reply.msg)
    else if (reply.data) this.strategy = UpgradeModel.fromJson(reply.data)
    return reply.isSuccess
  }
}

export const upgradeService = single(() => new UpgradeService())

/** At the start of the home page. */
export async function initUpgradeCheck(): Promise<void> {
  try {
    const service = upgradeService()
    service.initUpgradeService(await upgradeReportInfo())
    await service.checkForUpgrade()
    if (service.shouldPromptUpgrade()) await service.showUpgradePrompt({ waitsForHome: true })
  } catch (error) {
    log.warning(`checkAndInitUpgrade ${error}`, error)
  }
}

async function upgradeReportInfo() {
  const { packageName } = await loadAppInfo()
  const device = (name: string) => getStoreValue('', name, deviceInfoBox())
  const user = userService().getUserInfo()
  return {
    package_name: packageName,
    channel: device('from'),
    appv: device('appv'),
    registered_at: user?.registered_at,
    device_id: device('deviceid'),
    match_id: String(userStore().readMatchInfo()?.id ?? ''),
    user_id: String(user?.id ?? ''),
    biz: manifestValue('biz'),
  }
}
