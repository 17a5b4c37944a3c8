import { TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ObservableList } from '../../../core/ObservableList'
import { apiDelete, apiGet } from '../../../net/apiRequest'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import { showToast } from '../../../ui/toast'
import { BookFollower } from '../../book/BookFollower'
import { loadWishItems } from '../../plan/loadWishItems'
import { type SavingsPlanForm, WishList } from '../../plan/SavingsPlanForm'
import { WishCompletedEvent, WishCreatedEvent } from '../events'
import { onWishBubbleTap } from '../onWishBubbleTap'
import { PondScroll } from './PondScroll'

/** ms in which the bubble of a wish that has gone leaves, and the others close the gap */
const leavingTime = 2000

const { saveChange, wish } = TMMessageBodyType

/** What the two wish for, as bubbles in a pond. */
export class WishPondViewModel extends BaseViewModel {
  /** With those that are just leaving. */
  readonly wishes = new ObservableList<SavingsPlanForm>()
  readonly scroll = new PondScroll()
  private leavingTimer: ReturnType<typeof setTimeout> | undefined
  /** Of these people: the first wishes are simply there. */
  private areKnown = false
  /** Its card may be open. */
  private opened: SavingsPlanForm | null = null

  private readonly follower = new BookFollower<SavingsPlanForm[]>({
    ask: (options) => apiGet('/api/wishes', WishList, undefined, options),
    concerns: ({ type }) => type === saveChange || type === wish,
    followsBills: false,
    show: (wishes) => this.showWishes(wishes),
    forget: () => {
      this.areKnown = false
      this.setWishes([])
    },
  })

  /** Without wishes the pond is only called empty once they have been loaded. */
  readonly loadState = this.follower.loadState

  override initViewModel(): void {
    this.watchObservables([this.wishes])
    const load = () => void this.loadWishes()
    this.keep(
      this.follower.follow(),
      appEventBus().subscribeEvent(WishCreatedEvent, load, 'wishHomecreated'),
      appEventBus().subscribeEvent(WishCompletedEvent, load, 'wishHomecompleted'),
      () => clearTimeout(this.leavingTimer),
    )
    void loadWishItems()
  }

  loadWishes({ isAsked = false } = {}): Promise<boolean> {
    return this.follower.load({ isAsked })
  }

  async openWish({ id }: SavingsPlanForm): Promise<void> {
    // While the card's code arrives, the partner may have done something else with the wish.
    await import('../card/showWishCard')
    const wish = this.wishes.items.find((shown) => shown.id === id)
    if (!wish) return
    this.opened = wish
    await onWishBubbleTap(wish, () => this.deleteWish(id))
  }

  /** The server tells both phones, and so the bubble leaves here too. */
  async deleteWish(id: number): Promise<boolean> {
    return (await apiDelete(`/api/wish/${id}`)).isSuccess
  }

  private showWishes(next: SavingsPlanForm[]): void {
    this.closeOldCard(next)
    const shown = this.wishes.items
    const known = new Set(shown.filter(({ isLeaving }) => !isLeaving).map(({ id }) => id))
    const wishes = next.map((wish) => ({ ...wish, isAppearing: this.areKnown && !known.has(wish.id) }))
    this.areKnown = true
    const all = [...wishes]
    for (const [index, wish] of shown.entries())
      if (!next.some(({ id }) => id === wish.id))
        all.splice(index, 0, { ...wish, isAppearing: false, isLeaving: true })
    this.setWishes(all)
    if (all.length > wishes.length)
      this.leavingTimer = setTimeout(() => this.wishes.replaceObservableList(wishes), leavingTime)
  }

  /** The partner has done something else with the wish. */
  private closeOldCard(wishes: SavingsPlanForm[]): void {
    const { opened } = this
    if (!opened || !isOverlayShowing('WishStartDialog')) return
    const wish = wishes.find(({ id }) => id === opened.id)
    if (wish && wish.plan_id === opened.plan_id && wish.completed === opened.completed) return
    dismissOverlay('WishStartDialog')
    showToast(wish ? '对方刚刚更新了这个心愿' : '这个心愿不存在，或者已经删除了')
  }

  /** What was left to do for older ones is done no more. */
  private setWishes(wishes: SavingsPlanForm[]): void {
    clearTimeout(this.leavingTimer)
    this.wishes.replaceObservableList(wishes)
  }
}
