import { type ChannelMethods, host } from '../bridge'
import { isOn, onSwitchChange } from '../panelState'

export type ConnectionKind = 'bluetooth' | 'wifi' | 'ethernet' | 'mobile' | 'vpn' | 'other' | 'none'

export const connectivityChannelName = 'connectivity'

const current = (): ConnectionKind => (navigator.onLine && !isOn('offline') ? 'wifi' : 'none')

/** The phone's connection: the browser's own state, unless the panel says offline. */
export const connectivityChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(connectivityChannelName, 'changed', current())
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    onSwitchChange(tell)
  },
}
