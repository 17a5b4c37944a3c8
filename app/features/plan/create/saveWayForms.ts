import { addDays, addMonths, formatDate, parseDate } from '../../../../shared/dates'
import type { JsonObject } from '../../../../shared/json'
import { countPlanPeriods, lastPlanDay } from '../../../../shared/planPeriods'
import {
  fixedSaveTypes,
  increasingSaveTypes,
  SaveType,
  type SavingsPlanModel,
} from '../../../../shared/records/plan'
import { centsOfYuan, yuanText } from '../../../core/amounts'
import { FilledForm } from '../../../core/FilledForm'
import { Observable } from '../../../core/Observable'
import { pickStartDate } from '../../../ui/pickers/DateWheelPicker'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../../ui/sheets/NumberKeyboardDialog'
import { amountPerEnteredPeriod, incrementPlanTotal } from '../planAmounts'

const longestCount = 8

/** What somebody fills in for one way of saving. It is read only when it is shown or sent. */
export abstract class BaseSaveWayFactory {
  /** In yuan, as typed. */
  readonly amount: Observable<string>
  readonly start = new Observable(formatDate(new Date()))
  /** How many days, weeks or months. */
  readonly count: Observable<string>
  private readonly form: FilledForm

  abstract readonly description: string
  abstract readonly amountLabel: string
  abstract readonly summaryLabel: string
  /** What follows from the amount, in yuan. */
  abstract readonly summary: number | null

  constructor(
    readonly type: SaveType,
    amount: string,
  ) {
    this.amount = new Observable(amount)
    this.count = new Observable(String(type.periodsPerYear))
    this.form = new FilledForm([this.amount, this.start, this.count])
  }

  get isChanged(): boolean {
    return this.form.isChanged
  }

  /** The increasing ways run for a year. */
  get hasCount(): boolean {
    return !increasingSaveTypes.includes(this.type)
  }

  get complete(): boolean {
    return this.amount.value !== '' && this.lastDay !== null
  }

  /** None while something is missing, or when the plan would run longer than one can. */
  get lastDay(): string | null {
    if (!this.start.value || !this.count.value) return null
    return lastPlanDay(this.type, this.start.value, this.periods)
  }

  /** The day on which one more period would begin. */
  get endDate(): string | null {
    if (!this.lastDay) return null
    const [start, { periods }] = [this.start.value, this]
    if (this.type.unitLabel === '月') return addMonths(start, periods)
    return addDays(start, this.type.unitLabel === '周' ? 7 * periods : periods)
  }

  protected get periods(): number {
    return Number.parseInt(this.count.value, 10) || 1
  }

  protected get yuan(): number | null {
    return this.amount.value === '' ? null : Number(this.amount.value) || 0
  }

  abstract buildWayRequestBody(): JsonObject

  /** A plan that is made anew, if it was saved for in this way. */
  fillWayFormFromPlan(plan: SavingsPlanModel | null): void {
    if (plan?.method !== this.type) return
    this.amount.value = yuanText(this.hasCount ? plan.target : plan.unit)
    this.start.value = plan.start_time
    this.count.value = plan.start_time && plan.end_time ? String(countPlanPeriods(plan)) : ''
    this.form.begin()
  }

  onPeriodCountInputChanged(text: string): void {
    const digits = text.replaceAll(/\D/g, '').slice(0, longestCount)
    if (!digits.startsWith('0')) this.count.value = digits
  }

  openSaveWayAmountKeypad(field: Element | null = null): void {
    void showNumberKeyboardDialog({
      field,
      onChange: (text) => {
        this.amount.value = text
      },
      onConfirm: closeNumberKeyboard,
    })
  }

  async pickWayFormStartDate(): Promise<void> {
    const day = await pickStartDate(parseDate(this.start.value) ?? new Date())
    if (day) this.start.value = day
  }

  protected bodyOf(target: number, unit: number): JsonObject {
    return {
      target,
      unit,
      start_time: this.start.value,
      end_time: this.endDate,
      method: this.type.name,
    }
  }
}

/** Both save a target in equal amounts. */
export class FixedSaveWayForm extends BaseSaveWayFactory {
  readonly description: string = '设置存钱金额和持续周期，自动计算出每日双方各自需要存入的金额'
  readonly amountLabel: string = '存钱金额'
  readonly summaryLabel: string = `计划每${this.type.unitLabel}存入`

  constructor(type: SaveType) {
    super(type, '10000')
  }

  get summary(): number | null {
    return amountPerEnteredPeriod(this.type, this.yuan, this.count.value)
  }

  /** The last period takes what the others leave. */
  buildWayRequestBody(): JsonObject {
    const target = centsOfYuan(this.yuan ?? 0)
    const unit = Math.floor(target / this.periods)
    return { ...this.bodyOf(target, unit), ret: target - (this.periods - 1) * unit }
  }
}

/** The same, but everybody saves what and when they like. */
export class FreeSaveWayForm extends FixedSaveWayForm {
  override readonly description = '设置两人共同目标的存钱金额，每日自由打卡存入任意金额。'
  override readonly amountLabel = '共同目标金额'
  override readonly summaryLabel = '计划平均每日存入'
}

/** Each period asks for the first amount more than the one before. */
export class IncrementSaveWayForm extends BaseSaveWayFactory {
  readonly description = increasing.get(this.type)?.description ?? ''
  readonly amountLabel = '起始金额'
  readonly summaryLabel = '计划两人共同存入'

  constructor(type: SaveType) {
    super(type, increasing.get(type)?.first ?? '')
  }

  get summary(): number | null {
    return incrementPlanTotal(this.type, this.yuan)
  }

  buildWayRequestBody(): JsonObject {
    const unit = centsOfYuan(this.yuan ?? 0)
    return this.bodyOf(incrementPlanTotal(this.type, unit) ?? 0, unit)
  }
}

const increasing = new Map<SaveType, { first: string; description: string }>([
  [
    SaveType.increment_daily,
    {
      first: '1',
      description:
        '设置起始金额，情侣双方每天存入的金额阶梯递增，例如第一天双方分别存入1元，第二天分别存入2元，第三天分别存入3元......一直到365天分别存入365元，两人一年下来累积可存133590元',
    },
  ],
  [
    SaveType.increment_weekly,
    {
      first: '10',
      description:
        '设置起始金额，情侣双方每周存入的金额递增，例如第一周双方分别存入10元，第二周分别存入20元，第三周分别存入30元....一直到52周分别存入520元，两人一年下来累积可存27,560元',
    },
  ],
  [
    SaveType.increment_monthly,
    {
      first: '100',
      description:
        '设置起始金额，情侣双方每月存入的金额递增，例如第一月双方分别存入100元，第二月分别存入200元，第三月分别存入300元....一直到12月分别存入1200元，两人一年下来累积可存15,600元',
    },
  ],
])

export function saveWayFormOf(type: SaveType): BaseSaveWayFactory {
  if (increasingSaveTypes.includes(type)) return new IncrementSaveWayForm(type)
  return fixedSaveTypes.includes(type) ? new FixedSaveWayForm(type) : new FreeSaveWayForm(type)
}
