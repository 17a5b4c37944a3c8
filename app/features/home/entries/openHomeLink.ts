import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { toWebRoute } from '../../../core/webRoute'
import { BottomNavigatorType } from '../BottomNavigatorType'
import { SwitchHomeTabEvent } from '../events'
import { pushRoute } from '../navigation'

/** What each path is told when it is opened. */
type RouteExtras = Record<string, object>

/** Where a shortcut or a banner leads: to a web page before anything else. */
export async function openHomeLink(address: string, route: string, extras: RouteExtras = {}): Promise<void> {
  if (address) await appRouter().push(toWebRoute(address))
  else if (route) await openFeatureRoute(route, extras)
  else throw new Error('it leads nowhere')
}

/** "/home?tab=4" is another tab of the page that shows already. */
async function openFeatureRoute(route: string, extras: RouteExtras): Promise<void> {
  const [path = '', query] = route.split('?')
  if (path !== '/home') return pushRoute(route, extras[path])
  const value = Number(new URLSearchParams(query).get('tab'))
  const tab = BottomNavigatorType.members.find((tab) => tab.value === value)
  if (!tab) throw new RangeError(`no tab at "${route}"`)
  appEventBus().fireEvent(new SwitchHomeTabEvent(tab))
}
