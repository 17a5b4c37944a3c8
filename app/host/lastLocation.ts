import { getLogger } from '../core/log'
import { single } from '../core/single'
import { locationService, type Position } from './LocationService'

/** Follows where the phone is under a name of its own, and knows the last place that it was told. */
export class LastLocation {
  private position: Position | null = null
  private followers = 0

  constructor(private readonly listenerName: string) {}

  /** When that is allowed. The returned function ends it. */
  follow(): () => void {
    let end = () => {}
    let isOver = false
    locationService()
      .checkLocationPermission()
      .then((permission) => {
        if (permission === 'granted' && !isOver) end = this.listen()
      })
      .catch((error) => getLogger('LocationService').warning(`no position: ${error}`))
    return () => {
      isOver = true
      end()
    }
  }

  /** As it travels with a request; empty before there is one. */
  toJson(): Partial<Position> {
    return { ...this.position }
  }

  private listen(): () => void {
    const service = locationService()
    this.followers += 1
    service.addLocationListener(this.listenerName, (position) => {
      this.position = position
    })
    void service.startLocationUpdates()
    return () => {
      this.followers -= 1
      // An editor may lie above another page that follows too.
      if (this.followers > 0) return
      service.removeLocationListener(this.listenerName)
      if (!service.hasListeners) void service.stopLocationUpdates()
    }
  }
}

const ofPages = single(() => new LastLocation('LocationVM'))

/** Follows the position while a page lives. The returned function ends it. */
export const initWithLocation = () => ofPages().follow()
export const lastLocationJson = () => ofPages().toJson()
