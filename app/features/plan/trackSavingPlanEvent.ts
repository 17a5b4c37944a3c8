import { trackEvent } from '../../core/analytics'
import { planWayOf, type SavingsPlanForm } from './SavingsPlanForm'

export function trackSavingPlanEvent(action: string, form: SavingsPlanForm): void {
  trackEvent('saving_plan', {
    action,
    saving_method: planWayOf(form).label,
    saving_item: form.wish_item.name || null,
    // cents of each of the two
    saving_money: form.unit / 2,
    plan_name: form.title,
    plan_initiator: form.user_id,
    plan_money: form.target,
  })
}
