import { trackEvent } from '../../core/analytics'

/** A deposit was taken back: one's own, or the partner's. */
export function trackSavingCancel(depositSelf: boolean): void {
  trackEvent('saving_cancel', { deposit_self: depositSelf })
}
