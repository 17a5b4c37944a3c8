import type { MonthlyReportModel } from '../../../../../shared/records/monthlyReport'
import { trackEvent } from '../../../../core/analytics'
import { animateValue, type Course } from '../../../../ui/motion/animateValue'
import { isMotionReduced } from '../../../../ui/motion/isMotionReduced'
import { StagedViewModel } from '../../../../ui/motion/StagedViewModel'
import type { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import { Reveal } from './Reveal'

/** One page of a report: its parts come in one after the other, and it takes no taps before the last one. */
export abstract class AnalysisStepViewModel extends StagedViewModel {
  abstract readonly kind: AnalyzeReportPageTrack
  /** What leads on from the page. */
  readonly finished = new Reveal(800, 'ease-out')
  /** What scrolls, filled by what is drawn. */
  readonly column: { current: HTMLDivElement | null } = { current: null }
  private isEntranceRunning = true

  constructor(
    readonly report: MonthlyReportModel,
    readonly onNext: () => void,
  ) {
    super()
  }

  override initViewModel(): void {
    trackEvent('ai_report_show', { page: this.kind.label })
    void this.runEntranceGuarded()
  }

  guardedTap(action: () => unknown): unknown {
    return this.isEntranceRunning ? undefined : action()
  }

  protected abstract playEntrance(): Promise<void>

  private async runEntranceGuarded(): Promise<void> {
    await this.playEntrance()
    this.isEntranceRunning = false
  }

  /** Ends when the part has come in. */
  protected play(part: Reveal): Promise<void> {
    part.value = true
    return this.wait(part.duration)
  }

  protected async playAfter(pause: number, part: Reveal): Promise<void> {
    await this.wait(pause)
    await this.play(part)
  }

  /** Makes room for the part while it comes in. */
  protected async forwardWithScroll(
    part: Reveal,
    distance: number,
    course: Course = { duration: 200, easing: 'ease-in-out' },
  ): Promise<void> {
    this.scroll(distance, course)
    await Promise.all([this.play(part), this.wait(course.duration)])
  }

  protected scroll(distance: number, course: Course): void {
    const column = this.column.current
    // Who sees everything at once begins to read at the top.
    if (!column || isMotionReduced()) return
    const start = column.scrollTop
    const way = Math.min(distance, column.scrollHeight - column.clientHeight - start)
    const stop = animateValue(course, (value) => {
      column.scrollTop = start + way * value
    })
    this.keep(stop)
  }
}
