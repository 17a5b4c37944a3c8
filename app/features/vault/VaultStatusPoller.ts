import { formatPlaceholders } from '../../../shared/placeholders'
import { VaultOpenStatusModel } from '../../../shared/records/vault'
import { getLogger } from '../../core/log'
import { appLifecycleDetector } from '../../host/AppLifecycleDetector'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiGet } from '../../net/apiRequest'
import { dismissLoadingDialog, showLoadingDialog } from '../../ui/loading'

const pollEvery = 1000
const mostPolls = 9
const [failed, succeeded] = [2, 3]

interface Outcome {
  onSuccess(): void
  /** With what went wrong, if anybody has said it. */
  onFailure(message: string): void
}

/**
 * Asks how something ended in Alipay, once a second from the return to the app. Who takes longer is told so: what they
 * confirm later is found when they come back again, or before they ask for the same once more.
 */
export class VaultStatusPoller {
  private readonly log = getLogger('VaultStatusPoller')
  private readonly path: string
  private pollCount = 0
  private wasLeft = false
  private timer: ReturnType<typeof setInterval> | null = null
  /** The server has last answered. */
  private isReached = true
  private hasGivenUp = false
  private isFinished = false
  private endListening = () => {}

  constructor(
    statusPath: string,
    id: number,
    private readonly outcome: Outcome,
  ) {
    this.path = formatPlaceholders(statusPath, [id])
  }

  /** From now on, as the person is about to leave the app. */
  startVaultStatusPolling(): void {
    this.endListening = appLifecycleDetector().listen((isInBackground) => {
      if (isInBackground) {
        this.wasLeft = true
        this.log.info('App 进入后台，暂停轮询')
        this.pause()
      } else if (this.wasLeft) this.resume()
    })
  }

  /** Whether the same may be asked for once more: not where it has been done meanwhile, or nobody can tell. */
  async mayAskAnew(): Promise<boolean> {
    if (this.isFinished) return true
    const { isAnswered, dataOnSuccess: status } = await this.askStatus(true)
    return isAnswered && status?.status !== succeeded
  }

  /** A reply that is still on its way changes nothing. */
  stopVaultStatusPolling(): void {
    this.isFinished = true
    this.endListening()
    this.pause()
  }

  private resume(): void {
    if (this.isFinished || this.timer) return
    this.log.info('App 回到前台，恢复轮询')
    this.pollCount = 0
    this.timer = setInterval(() => this.poll(), pollEvery)
    // Whoever has been told so doesn't wait any more.
    if (this.hasGivenUp) void this.askStatus()
    else showLoadingDialog()
  }

  private pause(): void {
    if (!this.timer) return
    clearInterval(this.timer)
    this.timer = null
    if (!this.hasGivenUp) dismissLoadingDialog()
  }

  private poll(): void {
    this.pollCount += 1
    if (this.pollCount > mostPolls) this.giveUp()
    else {
      this.log.info(`第 ${this.pollCount} 次轮询`)
      void this.askStatus()
    }
  }

  private async askStatus(isAsked = false): Promise<ApiResponse<VaultOpenStatusModel>> {
    const stretch = this.timer
    const reply = await apiGet(this.path, VaultOpenStatusModel, undefined, { isAsked })
    if (this.isFinished || this.timer !== stretch) return reply
    this.isReached = reply.isAnswered
    const status = reply.dataOnSuccess
    if (status?.status === succeeded) this.succeed()
    else if (status?.status === failed) this.fail(status.error_msg || 'status error')
    else if (!status && reply.isAnswered) this.fail(reply.msg)
    return reply
  }

  /** It may be confirmed all the same, or have been. */
  private giveUp(): void {
    if (!this.hasGivenUp) this.outcome.onFailure(this.isReached ? '轮询超时，结束' : '网络错误，请稍后再试')
    this.pause()
    this.hasGivenUp = true
  }

  private succeed(): void {
    this.log.info('状态成功 ✅')
    this.end(() => this.outcome.onSuccess())
  }

  private fail(message: string): void {
    this.log.info(`状态失败 ❌: ${message}`)
    this.end(() => this.outcome.onFailure(message))
  }

  /** Once, whatever is told meanwhile. The person still sees that something is going on until all is told. */
  private end(tell: () => void): void {
    this.isFinished = true
    tell()
    this.stopVaultStatusPolling()
  }
}
