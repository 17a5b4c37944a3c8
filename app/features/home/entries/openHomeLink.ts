import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { toWebRoute } from '../../../core/webRoute'
import { BottomNavigatorType } from '../BottomNavigatorType'
import { SwitchHomeTabEvent } from '../events'
import { pushRoute } from '../navigation'

/** What some pages are told when they are opened from the home page. */
const featureRouteExtras: Record<string, object> = {
  '/home/multiple': { from: 'home' },
  '/butler/butler_v2': { isShowScreenshot: false },
  '/welfare_center': { from: '金刚区' },
}

/** Where a shortcut or a banner leads: to a web page before anything else. */
export async function openHomeLink(address: string, route: string): Promise<void> {
  if (address) await appRouter().push(toWebRoute(address))
  else if (route) await openFeatureRoute(route)
  else throw new Error('it leads nowhere')
}

/** "/home?tab=4" is another tab of the page that shows already. */
async function openFeatureRoute(route: string): Promise<void> {
  const [path = '', query] = route.split('?')
  if (path !== '/home') return pushRoute(route, featureRouteExtras[path])
  const value = Number(new URLSearchParams(query).get('tab'))
  const tab = BottomNavigatorType.members.find((tab) => tab.value === value)
  if (!tab) throw new RangeError(`no tab at "${route}"`)
  appEventBus().fireEvent(new SwitchHomeTabEvent(tab))
}
