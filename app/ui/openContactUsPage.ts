import { getOnlineConfig } from '../core/onlineConfig'
import { appRouter } from '../core/router'

/** The page on which people reach the makers. */
export function openContactUsPage(): Promise<void> {
  return appRouter().push(contactUsLocation(getOnlineConfig('contact_us', '')))
}

/** The address may hold "&" and "#" of its own. */
export function contactUsLocation(address: string): string {
  return `/web?path=${encodeURIComponent(address)}&showBack=true&layoutStyle=2`
}
