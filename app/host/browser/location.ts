import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { Permission, PermissionStatus } from '../permissions'
import { permissionSettings } from './permissionSettings'

/** "31.23, 121.47", or empty for where the browser says it is. */
export const typedPosition = new PanelSetting('position', '')

let end = () => {}

const tell = (lat: number, lng: number, type: string) =>
  void host.call('mx_location', 'mx_location:loc', { lat, lng, time: Date.now(), type })

function tellTypedPosition(): void {
  const [lat, lng] = typedPosition.value.split(/[,\s]+/).map(Number)
  if (Number.isFinite(lat) && Number.isFinite(lng)) tell(Number(lat), Number(lng), 'typed')
}

/** Positions come from a start to the next stop. */
export const locationChannel: ChannelMethods = {
  'mx_location:start'() {
    end()
    const endTyping = typedPosition.subscribe(tellTypedPosition)
    const watch = typedPosition.value
      ? null
      : navigator.geolocation?.watchPosition(({ coords }) =>
          tell(coords.latitude, coords.longitude, 'browser'),
        )
    if (typedPosition.value) setTimeout(tellTypedPosition)
    end = () => {
      endTyping()
      if (watch) navigator.geolocation.clearWatch(watch)
    }
    return 0
  },
  'mx_location:stop'() {
    end()
    end = () => {}
    return 0
  },
}

/** A phone ends an app whose permission is taken back; it starts anew. */
export function restartWhenRevoked(): void {
  const permission = permissionSettings[Permission.location]
  let wasGranted = permission.value === PermissionStatus.granted
  permission.subscribe(() => {
    const isGranted = permission.value === PermissionStatus.granted
    if (wasGranted && !isGranted) location.reload()
    wasGranted = isGranted
  })
}
