import { type ChannelMethods, host } from '../bridge'
import { type ConnectionKind, connectivityChannelName } from '../ConnectivityService'
import { offline } from '../network'
import { PanelSetting } from '../PanelSetting'

/** What the phone says of a connection that works. */
export const connectionKind = new PanelSetting<ConnectionKind>('connectionKind', 'wifi')

/** The browser only knows the networks around this machine: a server on it answers without any. */
const hasNetwork = () => navigator.onLine || /localhost$|^127\./.test(location.hostname)

const current = (): ConnectionKind => (hasNetwork() && !offline.value ? connectionKind.value : 'none')

/** The phone's connection: the browser's own state, unless the panel says offline. */
export const connectivityChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(connectivityChannelName, 'changed', current())
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    offline.subscribe(tell)
    connectionKind.subscribe(tell)
  },
}
