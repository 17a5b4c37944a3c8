import { trackEvent } from '../../core/analytics'

export function trackHomeClick(ck_function_name: string): void {
  trackEvent('home_ck', { ck_function_name })
}
