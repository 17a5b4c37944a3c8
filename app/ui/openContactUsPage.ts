import { getOnlineConfig } from '../core/onlineConfig'
import { appRouter } from '../core/router'
import { toWebRoute } from '../core/webRoute'

/** The page on which people reach the makers. */
export function openContactUsPage(): Promise<void> {
  return appRouter().push(toWebRoute(getOnlineConfig('contact_us', '')))
}
