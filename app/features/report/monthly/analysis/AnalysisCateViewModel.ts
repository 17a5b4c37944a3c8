import { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import { shareOfCategories } from '../shareOfCategories'
import { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { Reveal } from './Reveal'

/** On what most of the money went. */
export class AnalysisCateViewModel extends AnalysisStepViewModel {
  readonly kind = AnalyzeReportPageTrack.cate
  readonly shareText = shareOfCategories(this.report).toFixed(2)
  readonly title = new Reveal(300)
  readonly summary = new Reveal(500)
  readonly emptyRing = new Reveal(500)
  readonly shareRing = new Reveal(500)
  readonly ringSweep = new Reveal(1000)
  readonly rolledShare = new Reveal(300)
  readonly categories = this.report.part_2.detail.map((category) => ({
    category,
    row: new Reveal(300),
    bar: new Reveal(500, 'ease-in-out'),
  }))

  protected async playEntrance(): Promise<void> {
    await this.playAfter(500, this.title)
    await this.playAfter(500, this.summary)
    await this.playAfter(500, this.emptyRing)
    await this.playAfter(300, this.shareRing)
    await this.play(this.ringSweep)
    await this.wait(300)
    void this.play(this.rolledShare)
    await this.wait(800)
    for (const { row, bar } of this.categories) {
      await this.play(row)
      if (bar !== this.categories.at(-1)?.bar) await this.wait(1)
      await this.play(bar)
    }
    await this.wait(800)
    void this.play(this.finished)
  }
}
