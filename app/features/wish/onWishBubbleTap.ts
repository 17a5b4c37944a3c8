import { SavePlanConfirmStatus } from '../../../shared/records/plan'
import type { SavingsPlanForm } from '../plan/SavingsPlanForm'
import { openSavingPlanDetail } from '../plan/savingsPlans'
import { openWishPlan } from './openWishPlan'
import { trackWishBubble } from './trackWishBubble'

/** Without a plan the card of the wish opens, else what there is of the plan. */
export async function onWishBubbleTap(wish: SavingsPlanForm, deleteWish: () => unknown): Promise<void> {
  if (wish.isLeaving) return
  trackWishBubble('气泡点击', wish)
  if (wish.plan_id === null) {
    const { showWishCard } = await import('./card/showWishCard')
    if ((await showWishCard(wish))?.delete) await deleteWish()
  } else if (wish.confirm_status === SavePlanConfirmStatus.confirmed.number) {
    await openSavingPlanDetail(wish.plan_id)
  } else await openWishPlan(wish)
}
