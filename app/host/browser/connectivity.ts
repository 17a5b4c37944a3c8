import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export type ConnectionKind = 'bluetooth' | 'wifi' | 'ethernet' | 'mobile' | 'vpn' | 'other' | 'none'

export const connectivityChannelName = 'connectivity'

/** Every call fails and the phone says that it has no connection. */
export const offline = new PanelSetting('offline', false)

const current = (): ConnectionKind => (navigator.onLine && !offline.value ? 'wifi' : 'none')

/** The phone's connection: the browser's own state, unless the panel says offline. */
export const connectivityChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(connectivityChannelName, 'changed', current())
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    offline.subscribe(tell)
  },
}
