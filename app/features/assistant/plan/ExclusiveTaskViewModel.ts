import { formatDate, secondPattern } from '../../../../shared/dates'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { BillEditScene } from '../../bill/entry/billEditArguments'
import { trackManageManualShow } from '../../bill/entry/trackManageManualShow'
import { BillSaveEvent } from '../../bill/events'
import { refreshHomeAppConfig } from '../../category/categoryConfig'
import { GuideStepViewModel } from '../guide/GuideStepViewModel'

/** From the open task to the mascot's praise: each step of the celebration, and how long it stands in ms. */
const celebration = {
  quiet: 520,
  filled: 1360 + 280,
  folded: 240,
  unfolded: 320 + 460,
  raised: 640,
  praised: 1520,
}
type Celebration = keyof typeof celebration
const steps = Object.keys(celebration) as Celebration[]
export const taskStages = ['open', ...steps] as const

interface Guide {
  areAnswersKept(): Promise<boolean>
  onFinish(): void
}

/** The first task of a plan: one bill. */
export class ExclusiveTaskViewModel extends GuideStepViewModel {
  readonly stage = new Observable<(typeof taskStages)[number]>('open')
  private readonly startTime = new Date()
  private billSaved = false
  /** From a tap until the editor has closed. */
  private isUnderWay = false

  constructor(private readonly guide: Guide) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.stage])
    trackEvent('assistant_guide_sjjh_show')
    const remember = () => {
      this.billSaved = true
    }
    this.keep(appEventBus().subscribeEvent(BillSaveEvent, remember, 'ExclusiveTaskPageBillSaveEvent'))
    // Somebody new has no categories yet, and the editor would open without them.
    void refreshHomeAppConfig()
  }

  /** From the task's card or the button below it. */
  async startExclusiveTask(from: '记一笔' | '去完成'): Promise<void> {
    trackEvent('assistant_guide_sjjh_ck', { ck_function_name: from, duration: this.guideDurationMs })
    if (this.stage.value !== 'open' || this.isUnderWay) return
    this.isUnderWay = true
    if ((await this.guide.areAnswersKept()) && (await this.enterBill())) await this.playTaskDoneSequence()
    this.isUnderWay = false
  }

  /** True once a bill is saved, also when the editor was left after that. */
  private async enterBill(): Promise<boolean> {
    void refreshHomeAppConfig()
    trackManageManualShow('专属计划')
    const scene = BillEditScene.exclusePlan.position
    const trackTime = formatDate(this.startTime, secondPattern)
    const saved = await appRouter().push<object>('/bill', { scene, trackTime })
    return Boolean(saved) || this.billSaved
  }

  private async playTaskDoneSequence(): Promise<void> {
    for (const step of steps) {
      this.stage.value = step
      await this.pauseForMotion(celebration[step])
    }
    this.guide.onFinish()
  }
}
