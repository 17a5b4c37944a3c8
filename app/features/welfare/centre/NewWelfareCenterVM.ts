import { readJsonMap, readJsonString, readJsonStringList } from '../../../../shared/json'
import { generateCompactUuid } from '../../../../shared/records/message'
import { EarningItemModel, WelfareHomeV2Model } from '../../../../shared/records/welfare'
import { AnswerOrder } from '../../../core/AnswerOrder'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { appRouter } from '../../../core/router'
import { commonStore } from '../../../core/stores'
import { apiGet, apiPost } from '../../../net/apiRequest'
import { Retry } from '../../../net/Retry'
import { briefWait, runWithDelayedLoading, whileOpening } from '../../../ui/loading'
import { showOneShotLottieDialog } from '../../../ui/motion/OneShotLottieDialog'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { adHelper } from '../../ad/AdHelper'
import { countVideo } from '../../ad/countVideo'
import { watchRewardedAd } from '../../ad/watchRewardedAd'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { EarningHistoryTabType, earningTabTypeFromName } from '../earnings/earnings'
import { WithdrawSuccessEvent } from '../events'
import { showRewardReceiveDialog } from '../RewardReceiveDialog'
import { showExplanation } from '../showExplanation'

const homePath = '/api/reward/v2/homepage'

/** The welfare centre: what somebody has earned, and the cash pool. */
export class NewWelfareCenterVM extends BaseViewModel {
  readonly home = new Observable(WelfareHomeV2Model.fromJson({}))
  /** ms since the epoch; 0 while no period runs. */
  readonly poolEndsAt = new Observable(0)
  /** What was kept tells nothing about the time that is left. */
  readonly isTimeKnown = new Observable(false)
  /** What lies in the pool as it shows: at first what the person saw last, so that it counts up from there. */
  readonly poolTotal: Observable<number>
  /** The sums of the first load stand still, later ones roll. */
  readonly isStill = new Observable(true)
  /** Nothing has come yet, and the server can't be reached. */
  readonly hasFailed = new Observable(false)
  readonly rules: readonly string[]
  private readonly config = getOnlineConfig('online_earning_config', {})
  private readonly userId = userService().currentUserId() ?? 0
  private readonly order = new AnswerOrder()
  private readonly retry = new Retry(() => this.loadWelfareHome())
  private isAdBusy = false

  constructor(private readonly from: string) {
    super()
    this.poolTotal = new Observable(commonStore().lastCashPoolAmount(this.userId))
    this.rules = readJsonStringList(this.config, 'rule')
  }

  override initViewModel(): void {
    const { home, poolEndsAt, isTimeKnown, poolTotal, isStill, hasFailed } = this
    this.watchObservables([home, poolEndsAt, isTimeKnown, poolTotal, isStill, hasFailed])
    trackEvent('earn_center_show', { from: this.from })
    const reload = () => void this.loadWelfareHome()
    // Another welfare centre may lie below this one.
    const [bus, key] = [appEventBus(), `NewWelfareCenterVM${generateCompactUuid()}`]
    this.keep(
      bus.subscribeEvent(WithdrawSuccessEvent, reload, `${key}WithdrawSuccess`),
      // What showed without the server may be old.
      bus.subscribeEvent(LiveStreamOpenedEvent, reload, `${key}LiveStreamOpened`),
      () => this.retry.stop(),
    )
    void this.loadWelfareHome({ showLoading: true })
  }

  get isLoaded(): boolean {
    return this.order.hasAnswer
  }

  async loadWelfareHome({ showLoading = false, isAsked = false } = {}): Promise<void> {
    this.isStill.value = showLoading
    const answer = this.order.ask()
    const ask = () => apiGet(homePath, WelfareHomeV2Model, undefined, { isAsked })
    const reply = await (showLoading ? whileOpening(ask) : ask())
    if (this.disposed) return
    this.retry.heed(reply)
    const home = reply.dataOnSuccess
    this.hasFailed.value = !home && !this.isLoaded
    if (!home || answer.isLate()) return
    answer.take()
    this.home.value = home
    const { id, countdown, total } = home.cash_pool
    if (!reply.isKept) {
      this.poolEndsAt.value = countdown > 0 ? Date.now() + countdown * 1000 : 0
      this.isTimeKnown.value = true
      await this.checkCashPoolPayout()
      if (answer.isLate()) return
      if (id >= 1) commonStore().saveLastCashPoolId(this.userId, id)
    }
    this.poolTotal.value = total
  }

  /** Tells once what a period has brought that ended since the last visit. */
  private async checkCashPoolPayout(): Promise<void> {
    const seen = commonStore().lastCashPoolId(this.userId)
    if (seen === this.home.value.cash_pool.id) return
    const reply = await apiGet(`/api/reward/v2/cash/earning/${seen}`, EarningItemModel)
    const earning = reply.dataOnSuccess
    if (earning && earning.amount > 0)
      await this.showCashPoolPayout(earning, `第${seen}期瓜分现金成功！\n恭喜获得`)
  }

  private async showCashPoolPayout(
    { amount, earning_type, tag }: EarningItemModel,
    title: string,
  ): Promise<void> {
    const type = earningTabTypeFromName(earning_type)
    await showOneShotLottieDialog(type === EarningHistoryTabType.cash ? 'redPacket' : 'coin')
    await showRewardReceiveDialog({ amount, type, tag, title })
  }

  /** Another video for a better place. */
  async watchAdForPoolTask(): Promise<void> {
    if (!this.isTimeKnown.value) return this.loadWelfareHome({ isAsked: true })
    if (this.isAdBusy || this.poolEndsAt.value - Date.now() < 1000) return
    trackEvent('earn_center_ck', { action: '看广告完成任务' })
    this.isAdBusy = true
    try {
      const reply = await countVideo(
        `uncounted_video_${this.userId}_${this.home.value.cash_pool.id}`,
        () => watchRewardedAd(adHelper().rewardedWelfareScene, ADScenarioEnum.welfareAdTask),
        (requestId) => this.countPoolTask(requestId),
      )
      if (!reply?.isSuccess) return
      showToast('任务完成+1')
      void this.loadWelfareHome()
    } finally {
      this.isAdBusy = false
    }
  }

  private countPoolTask(requestId: string) {
    const path = `/api/reward/v2/task/${this.home.value.cash_pool.id}`
    return runWithDelayedLoading(briefWait, () => apiPost(path, {}, null, { requestId }))
  }

  readonly onPoolAmountAnimationEnd = (): void =>
    commonStore().saveLastCashPoolAmount(this.userId, this.poolTotal.value)

  openMyEarnings(): void {
    trackEvent('earn_center_ck', { action: '提现' })
    void appRouter().push('/welfare_center/my_earning')
  }

  openCashPoolHistory(): void {
    trackEvent('earn_center_ck', { action: '历史瓜分记录' })
    void appRouter().push('/welfare_center/divided_bonus_history')
  }

  explainEstimate(): void {
    const division = readJsonMap(this.config, 'division_dialog')
    showExplanation(readJsonString(division, 'title'), readJsonString(division, 'content'))
  }
}
