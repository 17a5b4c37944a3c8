import { isJsonObject, type JsonObject } from '../../shared/json'
import { single } from '../core/single'
import { host } from './bridge'
import {
  Permission,
  PermissionStatus,
  readPermission,
  requestPermission,
  visitAppSettings,
} from './permissions'

export interface Position {
  lat: number
  lng: number
}

/** `appsetting`: the person was sent to the phone's settings and didn't grant it there. */
export type LocationPermission = 'granted' | 'denied' | 'isPermanentlyDenied' | 'limited' | 'appsetting'

const channel = 'mx_location'

const resultOf: Partial<Record<PermissionStatus, LocationPermission>> = {
  [PermissionStatus.granted]: 'granted',
  [PermissionStatus.permanentlyDenied]: 'isPermanentlyDenied',
  [PermissionStatus.limited]: 'limited',
}

/** Where the phone is, for those who ask under a name. */
export class LocationService {
  private readonly listeners = new Map<string, (position: Position) => void>()

  constructor() {
    host.handle(channel, (method, argument) => {
      if (method !== 'mx_location:loc' || !isJsonObject(argument)) return
      const position = { lat: degrees(argument, 'lat'), lng: degrees(argument, 'lng') }
      for (const listener of [...this.listeners.values()]) listener(position)
    })
  }

  /** A newer listener takes the name. */
  addLocationListener(name: string, listener: (position: Position) => void): void {
    this.listeners.set(name, listener)
  }

  removeLocationListener(name: string): void {
    this.listeners.delete(name)
  }

  get hasListeners(): boolean {
    return this.listeners.size > 0
  }

  async startLocationUpdates(): Promise<void> {
    await host.invoke(channel, 'mx_location:start', { withFilter: true })
  }

  /** For every listener. */
  async stopLocationUpdates(): Promise<void> {
    await host.invoke(channel, 'mx_location:stop')
  }

  /** As it stands; nobody is asked. */
  async checkLocationPermission(): Promise<LocationPermission> {
    return resultOf[await readPermission(Permission.location)] ?? 'denied'
  }

  async requestLocationPermission(): Promise<LocationPermission> {
    const status = await this.checkLocationPermission()
    if (status === 'granted') return status
    if (status !== 'isPermanentlyDenied')
      return resultOf[await requestPermission(Permission.location)] ?? 'denied'
    await visitAppSettings()
    return (await this.checkLocationPermission()) === 'granted' ? 'granted' : 'appsetting'
  }
}

function degrees(json: JsonObject, key: string): number {
  const value = json[key] ?? 0
  if (typeof value !== 'number') throw new TypeError(`"${key}" of the position is no number`)
  return value
}

export const locationService = single(() => new LocationService())
