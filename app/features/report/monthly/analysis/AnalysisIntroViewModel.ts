import { trackEvent } from '../../../../core/analytics'
import { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import { confirmReportUpdate } from '../reportRequests'
import { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { Reveal } from './Reveal'

/** What kind of month it was, and what it made of the two. */
export class AnalysisIntroViewModel extends AnalysisStepViewModel {
  readonly kind = AnalyzeReportPageTrack.intro
  readonly flowLine = new Reveal(300)
  readonly wordCloud = new Reveal(300)
  readonly titleHeading = new Reveal(700, 'cubic-bezier(0.6, -0.28, 0.735, 0.045)')
  readonly titleCards = new Reveal(500)
  readonly heart = new Reveal(300, 'ease-in-out')
  readonly features = this.report.part_1.mergedFeatures.map((text) => ({
    text,
    chip: new Reveal(200, 'ease-in-out'),
  }))

  updateReport(): Promise<void> {
    trackEvent('ai_report_update_ck')
    return confirmReportUpdate(this.report)
  }

  protected async playEntrance(): Promise<void> {
    await this.playAfter(500, this.flowLine)
    await this.playAfter(500, this.wordCloud)
    await this.playAfter(500, this.titleHeading)
    await this.wait(500)
    await this.forwardWithScroll(this.titleCards, 60, { duration: 500, easing: 'ease-in' })
    await this.playAfter(300, this.heart)
    await this.wait(500)
    for (const [index, { chip }] of this.features.entries()) {
      const before = this.features[index - 1]?.chip.box.current
      await this.forwardWithScroll(chip, before?.offsetHeight ?? 26)
      await this.wait(index === this.features.length - 1 ? 800 : 300)
    }
    void this.play(this.finished)
    this.scroll(Number.POSITIVE_INFINITY, { duration: 800, easing: 'ease-out' })
  }
}
