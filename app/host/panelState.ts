import { Listeners, type Source } from '../core/Observable'
import { getStoreValue, StoreBox, setStoreValue } from '../core/StoreBox'

/** What a person has chosen in the host panel for this phone. Kept over reloads, shared by its tabs. */
const defaults = {
  /** Every call fails and the phone says that it has no connection. */
  offline: false,
  /** The host can't store the privacy consent. */
  refuseConsent: false,
  /** Copying fails. */
  refuseClipboard: false,
  /** The app believes that it is in the background. */
  background: false,
}
export type PanelSwitch = keyof typeof defaults

const box = new StoreBox('host.panel')
const listeners = new Listeners()

export function isOn(name: PanelSwitch): boolean {
  return getStoreValue(defaults[name], name, box)
}

export function turn(name: PanelSwitch, on: boolean): void {
  setStoreValue(on, name, box)
  listeners.notify()
}

export function onSwitchChange(listener: () => void): () => void {
  // Other tabs of the same phone, the panel's own window among them, write into the same box.
  const onStorage = (event: StorageEvent) => {
    if (event.key === null || event.key.startsWith(`${box.name}/`)) listener()
  }
  window.addEventListener('storage', onStorage)
  const end = listeners.subscribe(listener)
  return () => {
    window.removeEventListener('storage', onStorage)
    end()
  }
}

export function switchSource(name: PanelSwitch): Source<boolean> {
  return { subscribe: onSwitchChange, getSnapshot: () => isOn(name) }
}
