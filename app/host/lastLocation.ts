import { getLogger } from '../core/log'
import { single } from '../core/single'
import { locationService, type Position } from './LocationService'

const known = single(() => ({ position: null as Position | null, followers: 0 }))
const listenerName = 'LocationVM'

/** Follows the position while a page lives, when that is allowed. The returned function ends it. */
export function initWithLocation(): () => void {
  let end = () => {}
  let isOver = false
  locationService()
    .checkLocationPermission()
    .then((permission) => {
      if (permission === 'granted' && !isOver) end = follow()
    })
    .catch((error) => getLogger('LocationService').warning(`no position: ${error}`))
  return function disposeWithLocation() {
    isOver = true
    end()
  }
}

function follow(): () => void {
  const service = locationService()
  known().followers += 1
  service.addLocationListener(listenerName, recordLastLocation)
  void service.startLocationUpdates()
  return () => {
    known().followers -= 1
    // An editor may lie above another page that follows too.
    if (known().followers > 0) return
    service.removeLocationListener(listenerName)
    void service.stopLocationUpdates()
  }
}

function recordLastLocation(position: Position): void {
  known().position = position
}

/** The last known place, as it travels with a request; empty before there is one. */
export function lastLocationJson(): Partial<Position> {
  return { ...known().position }
}
