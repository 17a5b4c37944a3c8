import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { type VaultPlanModel, VaultPlayPeriod, VaultPlayWay } from '../../../shared/records/vault'
import { appEventBus } from '../../core/AppEventBus'
import { yuanText } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { FilledForm } from '../../core/FilledForm'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiPost } from '../../net/apiRequest'
import { evaluateAmountExpression } from '../../ui/keypad/amountCalculator'
import { showDayPickerSheet } from '../../ui/pickers/DayPickerSheet'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../ui/sheets/NumberKeyboardDialog'
import { showToast } from '../../ui/toast'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { AlipayViewModel } from './AlipayViewModel'
import { VaultRefreshEvent } from './events'
import {
  centsOfText,
  mostPerSaving,
  usualPlanAmount,
  usualPlanName,
  vaultPeriodPickerLabel,
  vaultPlanPeriodOf,
  vaultPlanTimes,
  vaultPlayWayOf,
} from './vaultPlans'

const longestName = 8

type PlanToRepeat = Pick<VaultPlanModel, 'name' | 'amount' | 'calendar_type' | 'plan_times'>

/** A plan by which a vault fills by itself. One that has ended can be begun again with its values. */
export class VaultPlanFormViewModel extends AlipayViewModel {
  readonly planName = new Observable('')
  /** Yuan as typed. */
  readonly amountText = new Observable('')
  readonly way = new Observable<VaultPlayWay>(VaultPlayWay.daily)
  readonly period = new Observable<VaultPlayPeriod>(VaultPlayPeriod.threeDays)

  private readonly form = new FilledForm([this.planName, this.amountText, this.way, this.period])

  constructor(
    private readonly vaultId: number,
    initialPlan: PlanToRepeat | null,
  ) {
    super()
    if (!initialPlan) return
    const { name, amount, calendar_type, plan_times } = initialPlan
    this.planName.value = name
    this.amountText.value = yuanText(amount)
    this.way.value = vaultPlayWayOf(calendar_type)
    this.period.value = vaultPlanPeriodOf(calendar_type, plan_times)
    this.form.begin()
  }

  override initViewModel(): void {
    this.watchObservables([this.planName, this.amountText, this.way, this.period])
    trackEvent('saveplan_built_show')
    void completeAssistantDailyTask(AssistantDailyTasks.createVaultPlan)
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  get planFormName(): string {
    return this.planName.value || usualPlanName
  }

  get planFormAmountText(): string {
    return this.amountText.value || usualPlanAmount()
  }

  typePlanName(text: string, isComposing = false): void {
    this.planName.value = isComposing ? text : [...text.replace(/\s/g, '')].slice(0, longestName).join('')
  }

  /** A week has no monthly saving. */
  async pickVaultPlanWay(): Promise<void> {
    const isWeek = this.period.value === VaultPlayPeriod.week
    const ways = VaultPlayWay.members.filter((way) => !isWeek || way !== VaultPlayWay.month)
    const items = ways.map(({ label }) => label)
    const initial = ways.indexOf(this.way.value)
    const index = await showDayPickerSheet({ title: '攒钱方式', items, initial })
    this.way.value = ways[index ?? initial] ?? this.way.value
  }

  async pickVaultPlanPeriod(): Promise<void> {
    const isMonthly = this.way.value === VaultPlayWay.month
    const periods = VaultPlayPeriod.members.filter((period) => !isMonthly || period !== VaultPlayPeriod.week)
    const items = periods.map(vaultPeriodPickerLabel)
    const initial = periods.indexOf(this.period.value)
    const index = await showDayPickerSheet({ title: '攒多久', items, initial })
    this.period.value = periods[index ?? initial] ?? this.period.value
  }

  async editVaultPlanAmount(): Promise<void> {
    await showNumberKeyboardDialog({
      allowNegative: true,
      calculatorOption: true,
      onChange: (text) => {
        if (canSaveAtOnce(text)) this.amountText.value = text
      },
      onConfirm: (value) => {
        if (canSaveAtOnce(value)) closeNumberKeyboard()
      },
    })
    // Of a sum that was refused a part may be left.
    this.amountText.value &&= evaluateAmountExpression(this.amountText.value) ?? ''
  }

  async createVaultPlan(): Promise<void> {
    const amount = centsOfText(this.planFormAmountText)
    if (amount <= 0) return showToast('攒入金额不能小于 0 哦~')
    const plan = {
      amount,
      name: this.planFormName,
      calendar_type: this.way.value.value,
      plan_type: 1,
      vault_id: this.vaultId,
      plan_times: vaultPlanTimes(this.period.value, this.way.value),
    }
    const isAsked = await this.confirmInAlipay(() => apiPost('/api/vault/plan', plan), {
      failure: '创建失败，请重试',
      statusPath: '/api/status/plan/create/%1',
      onSuccess: () => {
        showToast('创建成功')
        appEventBus().fireEvent(new VaultRefreshEvent())
        appRouter().popPageOf(this)
      },
    })
    if (isAsked) this.form.begin()
  }
}

function canSaveAtOnce(text: string): boolean {
  const isTooMuch = Number(evaluateAmountExpression(text)) > mostPerSaving
  if (isTooMuch) showToast('单日攒入金额最多2万元')
  return !isTooMuch
}
