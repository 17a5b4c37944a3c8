import { trackEvent } from '../../core/analytics'
import type { SavingsPlanForm } from '../plan/SavingsPlanForm'

export function trackWishBubble(
  action: '气泡创建' | '气泡点击' | '完成心愿点击' | '气泡创建成功',
  wish?: Pick<SavingsPlanForm, 'target' | 'end_time' | 'title'> & { plan_id?: number | null },
): void {
  const values = {
    action,
    bubble_money: wish?.target,
    bubble_time: wish?.end_time,
    bubble_name: wish?.title,
    plan_id: wish?.plan_id,
  }
  trackEvent('wish_bubble', Object.fromEntries(Object.entries(values).filter(([, value]) => value != null)))
}
