import type { ReactNode } from 'react'
import { generateCompactUuid } from '../../../../shared/records/message'
import {
  RewardAuthModel,
  WelfareHomeModel,
  type WithdrawCaseModel,
  type WithdrawChoiceModel,
  WithdrawOptionsModel,
} from '../../../../shared/records/welfare'
import { AnswerOrder } from '../../../core/AnswerOrder'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { appRouter } from '../../../core/router'
import { single } from '../../../core/single'
import { apiDelete, apiGet, apiPost } from '../../../net/apiRequest'
import { RequestIds } from '../../../net/RequestIds'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { briefWait, runWithDelayedLoading, whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { WithdrawSuccessEvent } from '../events'
import { showExplanation } from '../showExplanation'
import { AlipayAuthService } from './AlipayAuthService'
import { type EarningHistoryTabType, wholeCoins } from './earnings'
import { showBindingPrompt, showWithdrawConfirmDialog, whyToBind } from './withdrawDialogs'

const log = getLogger('withDraw_logger')

/**
 * Withdrawals that the server may have booked, by their amount: their answers got lost. The next try of an amount is the
 * same one, so that what was told as failed leaves only once.
 */
const requestIds = single(() => new RequestIds())

/** What somebody has earned, and the way to get it. Cash is cents, coins are hundredths of one. */
export class WithdrawViewModel extends BaseViewModel {
  readonly coins = new Observable(0)
  readonly cash = new Observable(0)
  readonly choices = new ObservableList<WithdrawChoiceModel>()
  /** What others have withdrawn. */
  readonly cases = new ObservableList<WithdrawCaseModel>()
  /** 0 for none, negative for everything. */
  readonly selectedAmount = new Observable(0)
  /** Empty while none is bound. */
  readonly alipayAccount = new Observable('')
  /** Nothing is known of the balance, and the server can't be reached. */
  readonly hasFailed = new Observable(false)
  private isSubmitting = false
  private readonly balanceOrder = new AnswerOrder()

  get cashBalanceYuan(): number {
    return this.cash.value / 100
  }

  get coinBalanceWhole(): number {
    return wholeCoins(this.coins.value)
  }

  override initViewModel(): void {
    this.watchObservables([
      this.coins,
      this.cash,
      this.choices,
      this.cases,
      this.selectedAmount,
      this.alipayAccount,
      this.hasFailed,
    ])
    trackEvent('earn_profit_show')
    const load = () => void this.loadAll()
    const key = `WithdrawViewModel${generateCompactUuid()}LiveStreamOpened`
    this.keep(appEventBus().subscribeEvent(LiveStreamOpenedEvent, load, key))
    load()
  }

  async loadAll(): Promise<void> {
    await Promise.all([this.loadWithdrawOptions(), this.loadRewardBalance(), this.loadRewardAuth()])
  }

  async loadRewardBalance(): Promise<void> {
    const { balanceOrder } = this
    const answer = balanceOrder.ask()
    const { dataOnSuccess: home, isKept } = await apiGet('/api/reward/homepage', WelfareHomeModel)
    this.hasFailed.value = !home && !balanceOrder.hasAnswer
    // In an answer that was kept the last withdrawal is missing.
    if (!home || answer.isLate() || (isKept && balanceOrder.hasAnswer)) return
    answer.take()
    this.cash.value = home.cash
    this.coins.value = home.coins
    // Whatever is withdrawn next was earned later.
    if (home.cash === 0 && !isKept) requestIds().forgetAll()
  }

  async loadWithdrawOptions(): Promise<void> {
    const { dataOnSuccess: options } = await apiGet('/api/reward/withdraw/choices', WithdrawOptionsModel)
    if (!options) return
    this.choices.replaceObservableList(options.choices)
    this.cases.replaceObservableList(options.cases)
  }

  async loadRewardAuth({ isAsked = false } = {}): Promise<void> {
    const reply = await apiGet('/api/reward/auth', RewardAuthModel, undefined, { isAsked })
    if (reply.dataOnSuccess) this.alipayAccount.value = reply.dataOnSuccess.alipay_phone_number
  }

  selectAmount(amount: number): void {
    trackEvent('earn_profit_ck', { action: '提现框' })
    this.selectedAmount.value = amount
  }

  openEarningRecords({ value }: EarningHistoryTabType): void {
    trackEvent('earn_profit_ck', { action: value === 'coin' ? '金币' : '现金' })
    void appRouter().push('/welfare_center/earning_history', { tabType: value })
  }

  explainRules(): void {
    trackEvent('earn_profit_ck', { action: '规则' })
    showExplanation('福利中心规则', getOnlineConfig('welfare_center_rule', ''))
  }

  /** One at a time, until its reply is in. */
  async submitWithdrawal(): Promise<void> {
    if (this.isSubmitting) return
    this.isSubmitting = true
    try {
      await this.withdrawSelected()
    } finally {
      this.isSubmitting = false
    }
  }

  private async withdrawSelected(): Promise<void> {
    const [cash, amount] = [this.cash.value, this.selectedAmount.value]
    if (cash === 0 || amount === 0 || amount > cash) {
      log.info('可提现余额不足')
      showToast('可提现余额不足')
      return
    }
    log.info(`withdraw submit: ${this.alipayAccount.value}`)
    if (!this.alipayAccount.value && !(await this.confirmAlipayBinding(whyToBind))) return
    const account = this.alipayAccount.value
    if (account && (await showWithdrawConfirmDialog(account, amount))) await this.finishWithdrawal()
  }

  /** Whether an account is bound afterwards. The prompt shows the reason. */
  async confirmAlipayBinding(reason: ReactNode): Promise<boolean> {
    if (!(await showBindingPrompt(reason))) return false
    if (await new AlipayAuthService().startAlipayAuth()) {
      await runWithDelayedLoading(briefWait, () => this.loadRewardAuth({ isAsked: true }))
      log.info('alipay bind success')
      return true
    }
    log.severe('alipay bind failed')
    showToast('授权失败')
    return false
  }

  private async finishWithdrawal(): Promise<void> {
    if (!(await this.requestWithdrawal())) return
    void showCustomMessageDialog({
      title: '提交成功',
      content: '提现申请处理中，预计24小时内到账。',
      confirmText: '好的',
    })
    appEventBus().fireEvent(new WithdrawSuccessEvent())
  }

  async requestWithdrawal(): Promise<boolean> {
    const amount = this.selectedAmount.value
    const requestId = requestIds().idFor(String(amount))
    const { isSuccess, isAnswered } = await whileLoading(() =>
      apiPost('/api/reward/withdraw', { amount }, null, { requestId }),
    )
    if (isAnswered) requestIds().noteAnswer(String(amount))
    if (!isSuccess) return false
    void this.loadRewardBalance()
    void this.loadWithdrawOptions()
    return true
  }

  async unbindAlipayAccount(): Promise<void> {
    if (!this.alipayAccount.value) return
    const isConfirmed = await showCustomMessageDialog({
      title: '温馨提示',
      content:
        '每个啾朵口袋账号1个月内仅能绑定两次支付宝账号，解除后可能无法绑定新的支付宝账号，确认要继续吗？',
      confirmText: '确认解绑',
      cancelText: '我再想想',
      buttons: 'both',
    })
    if (!isConfirmed) return
    const reply = await runWithDelayedLoading(briefWait, () => apiDelete('/api/reward/auth/alipay'))
    if (!reply.isSuccess) {
      log.severe('cancel auth failed')
      showToast('解除绑定失败')
      return
    }
    this.alipayAccount.value = ''
    await this.loadRewardAuth()
    log.info(`cancel auth success ：${JSON.stringify(reply)};alipayNumber: ${this.alipayAccount.value}`)
    showToast('解除绑定成功')
  }
}
