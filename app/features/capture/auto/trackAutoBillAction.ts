import { trackEvent } from '../../../core/analytics'

export function trackAutoBillAction(action: string): void {
  trackEvent('manage_auto_bill', { action })
}
