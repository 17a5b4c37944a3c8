import { FlowType } from '../../../shared/records/bill'
import { appEventBus } from '../../core/AppEventBus'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { wholeNumber } from '../../core/wholeNumber'
import { bookMonthLabel, thisBookMonth } from '../book/bookMonths'
import { BottomNavigatorType } from './BottomNavigatorType'
import { SwitchHomeTabEvent } from './events'

const guardLog = getLogger('RouterGuardPush')
const uriLog = getLogger('UriRouterHelper')

/** Numbers out of range count as the nearest one, anything else as 0. */
function memberAt<Member>(members: readonly Member[], text: string | null): Member {
  const index = wholeNumber(text) ?? 0
  return members[Math.min(Math.max(index, 0), members.length - 1)] as Member
}

/** "/home?index=3&flowType=1" shows the home page on that tab. */
export async function openHomeTabFromRoute(location: string): Promise<void> {
  const query = new URLSearchParams(location.split('?')[1])
  await appRouter().go('/home')
  const tab = memberAt(BottomNavigatorType.members, query.get('index') || query.get('tab'))
  appEventBus().fireEvent(new SwitchHomeTabEvent(tab, memberAt(FlowType.members, query.get('flowType'))))
}

/** The push for locations that come as text: from the server, a link or a notice. */
export async function pushRoute<Result = void>(
  location: string,
  extra?: unknown,
): Promise<Result | undefined> {
  guardLog.info(`pushing ${location}`)
  if (location.startsWith('/home') && !location.startsWith('/home/')) {
    await openHomeTabFromRoute(location)
    return undefined
  }
  if (location.startsWith('/bill/month_budget')) {
    return appRouter().push(location, { date: bookMonthLabel(thisBookMonth()) })
  }
  return pushUri<Result>(location) ?? appRouter().push<Result>(location, extra)
}

/** Nothing when the location needs no special treatment. */
function pushUri<Result>(location: string): Promise<Result | undefined> | null {
  uriLog.info(`pushUri: ${location}`)
  const [path, query] = location.split('?')
  if (path !== '/report/calendar') return null
  const asked = new URLSearchParams(query)
  const flowType = memberAt(FlowType.members, asked.get('flowType'))
  return appRouter().push<Result>(path, { flowType, start: asked.get('start') })
}
