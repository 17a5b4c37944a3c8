import { trackEvent } from '../../../core/analytics'

/** On the home page's card that asks for a word about a bill. */
export function trackHomeCardClick(ck_function_name: string): void {
  trackEvent('notice_home_card_ck', { ck_function_name })
}
