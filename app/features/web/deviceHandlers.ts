import type { JsonObject } from '../../../shared/json'
import { pause } from '../../core/pause'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import { type LocationPermission, locationService } from '../../host/LocationService'
import { LastLocation } from '../../host/lastLocation'
import { Permission, PermissionStatus, requestPermission } from '../../host/permissions'
import { getPushSwitchState } from '../../host/push'
import type { JsHandlers } from '../../ui/web/JsBridge'

/** The person doesn't want to be asked for notifications again. */
const refusalKey = 'is_deny_notification_request'
/** The phone gets so long to find out where it is. */
const positionWait = 1000
/** Web pages hear of no place that was told for a bill. */
const lastLocation = single(() => new LastLocation('location_helper'))

/** What a web page can ask about notifications and the place. */
export const deviceHandlers: JsHandlers = {
  async checkPushSwitchState({ curDayStatus }) {
    if (curDayStatus === 0) setStoreValue(false, refusalKey, commonStore())
    const isDenyPermission = getStoreValue(false, refusalKey, commonStore())
    return { isOpend: (await getPushSwitchState()) === true, isDenyPermission }
  },
  async requestPermission() {
    const status = await requestPermission(Permission.notifications)
    setStoreValue(status !== PermissionStatus.granted, refusalKey, commonStore())
    return {}
  },
  checklocationPermission: async () => place(await locationService().checkLocationPermission()),
  requestlocationPermission: async () => place(await locationService().requestLocationPermission()),
}

async function place(permission: LocationPermission): Promise<JsonObject> {
  const end = lastLocation().follow()
  await pause(positionWait)
  const { lat = null, lng = null } = lastLocation().toJson()
  end()
  return { isGrant: permission === 'granted', lat, lng }
}
