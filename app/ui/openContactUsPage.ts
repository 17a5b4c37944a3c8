import { manifestValue } from '../core/manifest'
import { getOnlineConfig } from '../core/onlineConfig'
import { appRouter } from '../core/router'
import { toWebRoute } from '../core/webRoute'

/** The page on which people reach the makers. */
export function openContactUsPage(): Promise<void> {
  const shipped = `${manifestValue('web/url')}/index.html?mxredirect=/contact`
  return appRouter().push(`${toWebRoute(getOnlineConfig('contact_us', shipped))}&title=联系我们`)
}
