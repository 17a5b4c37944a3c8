import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { connectivityService } from '../../host/ConnectivityService'
import { apiPost } from '../../net/apiRequest'
import { userService } from '../account/UserService'
import { onUserOnlineReply } from './keeperSchedule'

const tick = 20_000
/** A minute; the third tick may come a little early. */
const pause = 59_000

/** The server hears once a minute that a book is in use, while the app is in front. Ends with the returned function. */
export function keepReportingOnline(): () => void {
  let lastOnlineReport = Number.NEGATIVE_INFINITY
  const reportUserOnline = () => {
    const isSeen = appLifecycleTracker().isForeground.value && connectivityService().isOnline.value
    if (!isSeen || !userService().isLoggedIn() || !userService().isMatched()) return
    if (performance.now() - lastOnlineReport < pause) return
    lastOnlineReport = performance.now()
    void apiPost('/api/user/online', {}, null, { isAsked: false }).then(({ dataOnSuccess }) =>
      onUserOnlineReply(dataOnSuccess),
    )
  }
  reportUserOnline()
  const timer = setInterval(reportUserOnline, tick)
  return () => clearInterval(timer)
}
