import { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { Reveal } from './Reveal'

/** So many suggestions find room without scrolling. */
const fitting = 4

/** What to do next. */
export class AnalysisSuggestViewModel extends AnalysisStepViewModel {
  readonly kind = AnalyzeReportPageTrack.suggest
  readonly heading = new Reveal(300)
  readonly homeButton = new Reveal(800, 'ease-out')
  readonly suggestions = this.report.part_3.map((action) => ({
    action,
    card: new Reveal(500),
    button: new Reveal(300, 'ease-out'),
  }))

  protected async playEntrance(): Promise<void> {
    await this.playAfter(500, this.heading)
    await this.wait(500)
    for (const [index, { card, button }] of this.suggestions.entries()) {
      const before = this.suggestions[index - 1]?.card.box.current
      if (index < fitting) await this.play(card)
      else
        await this.forwardWithScroll(card, before?.offsetHeight ?? 100, {
          duration: 500,
          easing: 'ease-in-out',
        })
      await this.wait(300)
      void this.play(button)
      await this.wait(index === this.suggestions.length - 1 ? 800 : 500)
    }
    void this.play(this.finished)
    void this.play(this.homeButton)
  }
}
