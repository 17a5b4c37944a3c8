import { isJsonObject } from '../../shared/json'
import { getLogger } from '../core/log'
import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { loadAppInfo } from './appInfo'
import { host } from './bridge'

/** How far the download of a new version has come, or why there is none any more. */
interface UpgradeDownload {
  /** 0 to 1; none while nothing is downloaded. */
  progress: number | null
  problem: string
}

const channel = 'mx_upgrade/channel'
const log = getLogger('MXUpgrade')
const unknownProblem = '下载错误'
const [cancelled, failed, finished] = [-1, -2, 2]

/** Has the phone download and install new versions. */
export class UpgradeManager {
  readonly download = new ValueNotifier<UpgradeDownload>({ progress: null, problem: '' })

  constructor() {
    host.handle(channel, () => null)
    host.handle('mx_upgrade/events', (_method, event) => this.follow(event))
  }

  /** False when the phone doesn't begin. */
  async startApkDownload(url: string, version: string): Promise<boolean> {
    this.show(0)
    const { appName } = await loadAppInfo()
    const download = { url, version, showToast: false, appName, showNotification: false }
    const isBegun = await host.invoke<boolean>(channel, 'upgrade:download', download).catch((error) => {
      log.info(`android跳转下载失败：${error}`)
      return false
    })
    if (!isBegun) this.fail(unknownProblem)
    return isBegun
  }

  /** Ends this one. */
  startNewVersion(): Promise<void> {
    return host.invoke(channel, 'upgrade:start')
  }

  /** That of an earlier offer says nothing about the next one. */
  forgetProblem(): void {
    if (this.download.value.problem) this.download.value = { progress: null, problem: '' }
  }

  private follow(event: unknown): void {
    if (!isJsonObject(event) || event.s === undefined) return
    const { s: status, c: current = 0, t: total = 1, m: message = unknownProblem } = event
    if (![status, current, total].every(Number.isFinite) || typeof message !== 'string') {
      const error = new TypeError(JSON.stringify(event))
      log.info(`error: ${error}`)
      this.fail(`error:${error}`)
    } else if (status === cancelled) this.fail('用户取消下载')
    else if (status === failed) this.fail(message)
    else if (status === finished) this.show(1)
    else if (Number(status) >= 0) this.show(Math.min(1, Number(current) / Math.max(1, Number(total))))
  }

  private show(progress: number): void {
    this.download.value = { progress, problem: '' }
  }

  private fail(problem: string): void {
    if (problem) log.warning(`download apk error: ${problem}`)
    this.download.value = { progress: null, problem }
  }
}

export const upgradeManager = single(() => new UpgradeManager())
