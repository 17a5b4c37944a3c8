import { appRouter } from '../../core/router'
import type { SavingsPlanForm } from '../plan/SavingsPlanForm'

/** From the wish to its plan, or to what there is of that. */
export function openWishPlan(wish: SavingsPlanForm): Promise<void> {
  return appRouter().push('/home/wish_create/wish_plan_state?fromWishPop=true', wish)
}
