import { ButlerPhase, butlerPhaseOf } from '../../../shared/records/butler'
import { Observable } from '../../core/Observable'
import { ButlerTabViewModel } from './ButlerTabViewModel'
import { ImViewModel } from './conversation/ImViewModel'
import { ButlerEggViewModel } from './egg/ButlerEggViewModel'
import { shareButlerScreen } from './share/shareButlerScreen'

/** ms until the butler has come and stands */
const pictureAfter = 2000

const viewModelOf = (phase: ButlerPhase) => {
  if (phase === ButlerPhase.unclaimed) return null
  return phase === ButlerPhase.hatched ? ImViewModel : ButlerEggViewModel
}

/** The butler's page. What it shows of a phase goes on below other pages, so that nobody misses the hatching. */
export class ButlerV2ViewModel extends ButlerTabViewModel {
  readonly stage = new Observable<ImViewModel | ButlerEggViewModel | null>(null)
  /** What a picture of the butler shows; none when the page has gone. */
  captureArea: HTMLElement | null = null

  /** @param showScreenshot the page was opened to take a picture of the butler, and to share it */
  constructor(private readonly showScreenshot = false) {
    super()
  }

  override initViewModel(): void {
    this.keep(
      this.butler.subscribe(() => this.followPhase()),
      () => this.stage.valueOrNull?.disposeViewModel(),
    )
    this.followPhase()
    if (this.showScreenshot) {
      const timer = setTimeout(() => void shareButlerScreen(this.captureArea), pictureAfter)
      this.keep(() => clearTimeout(timer))
    }
    super.initViewModel()
  }

  private followPhase(): void {
    const { valueOrNull: butler } = this.butler
    const Next = butler && viewModelOf(butlerPhaseOf(butler.phase))
    const shown = this.stage.valueOrNull
    if (Next ? shown instanceof Next : !shown) return
    shown?.disposeViewModel()
    const next = Next && new Next()
    next?.initViewModel()
    this.stage.value = next
  }
}
