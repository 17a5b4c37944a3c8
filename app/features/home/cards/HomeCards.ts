import { BelongType } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { ValueNotifier } from '../../../core/Observable'
import { getStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { isMotionReduced } from '../../../ui/motion/isMotionReduced'
import { userService } from '../../account/UserService'
import { HomeCardScrollEvent, HomeCardSwitchEvent } from '../events'
import { trackHomeClick } from '../trackHomeClick'

/** One card out, then the next one in. */
const moveTime = 400
/** Points a second; a slower finger has stopped. */
const slowestSwipe = 5

interface CardMove {
  from: BelongType
  way: 'forward' | 'backward'
}

/** The month cards: one's own, the book's, and the partner's while there is one. */
export class HomeCards {
  /** Whose figures show. */
  readonly cardScope = new ValueNotifier<BelongType>(BelongType.all)
  readonly cardScopeOptions = new ValueNotifier<BelongType[]>([])
  /** While the shown card comes: the one that leaves. */
  readonly cardMove = new ValueNotifier<CardMove | null>(null)
  private moveTimer: ReturnType<typeof setTimeout> | undefined

  /** For whoever asks for a card by an event. The returned function ends that. */
  follow(): () => void {
    return appEventBus().subscribeEvent(
      HomeCardScrollEvent,
      ({ target, isSwipe, isBackward }) => {
        if (target === this.cardScope.value || this.cardMove.value) return
        if (isSwipe) trackHomeClick('滑动卡片')
        this.stepCardScope(isBackward)
      },
      'AnimatedHomeCardSwitcherHomeCardScrollEvent',
    )
  }

  /** Shows that card from now on, without a move. */
  setCardScope(scope: BelongType): void {
    this.cardScope.value = scope
  }

  /** To the next card, or the one before it. While one moves, nothing else does. */
  stepCardScope(previous: boolean): void {
    if (this.cardMove.value) return
    const options = this.cardScopeOptions.value
    const index = options.indexOf(this.cardScope.value) + (previous ? -1 : 1)
    const next = options.at(index % options.length)
    if (next) this.moveTo(next, previous)
  }

  swipeCard(velocity: number): void {
    if (this.cardMove.value || Math.abs(velocity) <= slowestSwipe) return
    trackHomeClick('滑动卡片')
    this.stepCardScope(velocity > 0)
  }

  /** The card of a partner who is gone makes room for one's own. */
  updateCardScopeOptions(): void {
    const { me, all, other } = BelongType
    const options: BelongType[] = userService().hasRealPartner() ? [me, all, other] : [me, all]
    this.cardScopeOptions.value = options
    if (!options.includes(this.cardScope.value)) this.moveTo(me, true)
  }

  /** Whoever wants to keep the book alone begins with their own card. */
  applyGoalAnswerScope(): void {
    const answer = getStoreValue('', 'assistant_goal_experiences_answer', commonStore())
    if (answer === '我不想和搭子一起记账') this.cardScope.value = BelongType.me
  }

  private moveTo(scope: BelongType, previous: boolean): void {
    const from = this.cardScope.value
    this.cardScope.value = scope
    appEventBus().fireEvent(new HomeCardSwitchEvent(scope))
    if (isMotionReduced()) return
    this.cardMove.value = { from, way: previous ? 'backward' : 'forward' }
    clearTimeout(this.moveTimer)
    this.moveTimer = setTimeout(() => {
      this.cardMove.value = null
    }, moveTime)
  }
}
