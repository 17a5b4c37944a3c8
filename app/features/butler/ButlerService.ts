import { isJsonObject } from '../../../shared/json'
import { formatPlaceholders } from '../../../shared/placeholders'
import { ButlerClaimResult, ButlerInfo, type ButlerTask } from '../../../shared/records/butler'
import type { TMMessage } from '../../../shared/records/message'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { Observable } from '../../core/Observable'
import { single } from '../../core/single'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiGet, apiPost, apiPut } from '../../net/apiRequest'
import { Retry } from '../../net/Retry'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { imService } from '../chat/IMService'
import { butlerStore } from './ButlerStore'
import { ButlerChangedEvent, ButlerRedDotEvent, ButlerRefreshEvent } from './events'

const path = '/api/keeper'

/** Holds the butler that the two look after; the pages, the figure and the home page read it here. */
export class ButlerService {
  /** None while no butler state is known. */
  readonly butlerStateStream = new Observable<ButlerInfo | null>(butlerStore().readSavedButlerInfo())
  /** ms since the epoch: the end of the incubation by this phone's clock. */
  private hatchesAt = hatchingOf(this.currentButlerInfo)
  private loadedAt = 0
  /** Another one for each butler: what was asked about a former one doesn't count. */
  private order = new AnswerOrder()
  private readonly retry = new Retry(() => this.refreshButlerState())

  private readonly dotRetry = new Retry(() => this.fetchButlerRedDot())

  constructor() {
    imService().addMessageHandler((message) => this.onMessage(message), 'butler_info_change_mq')
  }

  get currentButlerInfo(): ButlerInfo | null {
    return this.butlerStateStream.valueOrNull
  }

  /** Until somebody may knock. */
  secondsToHatching(): number {
    return Math.max(0, Math.ceil((this.hatchesAt - Date.now()) / 1000))
  }

  /** The state as the server has it now; the former one when it can't be reached. */
  async fetchButlerState(): Promise<ButlerInfo | null> {
    await this.refreshButlerState()
    return this.currentButlerInfo
  }

  /** For a figure on a page that may have asked just now. */
  async recentButlerState(): Promise<ButlerInfo | null> {
    return Date.now() - this.loadedAt < 1000 ? this.currentButlerInfo : this.fetchButlerState()
  }

  /** The same for who has to know whether it came: none when the server can't be reached. */
  async refreshButlerState(): Promise<ButlerInfo | null> {
    const { order } = this
    const answer = order.ask()
    const reply = await apiGet(path, ButlerInfo)
    const { dataOnSuccess: info } = reply
    if (order !== this.order) return userService().isLoggedIn() ? this.refreshButlerState() : null
    this.retry.heed(reply)
    if (!info) return null
    if (answer.isLate()) return this.currentButlerInfo
    answer.take()
    this.loadedAt = Date.now()
    this.hatchesAt = hatchingOf(info)
    this.butlerStateStream.value = info
    butlerStore().saveButlerInfo(info)
    appEventBus().fireEvent(new ButlerChangedEvent(info))
    appEventBus().fireEvent(new ButlerRefreshEvent())
    return info
  }

  /** The partnership has ended, or somebody has signed out. */
  resetButlerState(): void {
    this.order = new AnswerOrder()
    this.loadedAt = 0
    this.dotRetry.stop()
    this.butlerStateStream.value = null
    butlerStore().removeSavedButlerInfo()
    appEventBus().fireEvent(new ButlerRefreshEvent())
  }

  async fetchButlerRedDot(): Promise<void> {
    const reply = await apiGet(`${path}/dot`)
    if (userService().isLoggedIn()) this.dotRetry.heed(reply)
    const { dataOnSuccess: dots } = reply
    if (!isJsonObject(dots) || typeof dots.mood !== 'boolean' || typeof dots.satiety !== 'boolean') return
    appEventBus().fireEvent(new ButlerRedDotEvent(dots.satiety, dots.mood))
  }

  /** For both people. Gives something only when the new state is here too. */
  async claimButler(): Promise<ButlerClaimResult | null> {
    const { dataOnSuccess: result } = await apiPost(path, {}, ButlerClaimResult)
    return result && (await this.refreshButlerState()) && result
  }

  /** Somebody knocks at the egg. */
  async hatchButler(): Promise<ButlerInfo | null> {
    await runWithDelayedLoading(briefWait, () => apiPut(`${path}/break`, {}))
    return this.fetchButlerState()
  }

  /** A video was watched to its end. */
  async completeButlerTask({ task_id }: ButlerTask, requestId: string): Promise<ApiResponse<unknown>> {
    const task = formatPlaceholders(`${path}/task/%1`, [task_id])
    const reply = await apiPut(task, {}, null, { requestId })
    showToast(reply.isSuccess ? '任务完成，请领取奖励！' : '任务失败')
    await this.fetchButlerState()
    return reply
  }

  /** True when it was paid. */
  async claimButlerTaskReward({ task_id }: ButlerTask): Promise<boolean> {
    const reward = formatPlaceholders(`${path}/task/reward/%1`, [task_id])
    const { isSuccess } = await apiGet(reward, null, undefined, { isAsked: true })
    if (isSuccess) void this.fetchButlerRedDot()
    await this.fetchButlerState()
    return isSuccess
  }

  private onMessage({ type }: TMMessage): void {
    if (type.name === 'butlerChange') void this.fetchButlerState()
    if (type.name === 'butlerRedDotState') void this.fetchButlerRedDot()
  }
}

const hatchingOf = (info: ButlerInfo | null) => Date.now() + (info?.hatch_time ?? 0) * 1000

export const butlerService = single(() => new ButlerService())
