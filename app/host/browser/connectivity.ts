import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const connectionKinds = ['wifi', 'mobile', 'ethernet', 'bluetooth', 'vpn', 'other', 'none'] as const
export type ConnectionKind = (typeof connectionKinds)[number]

export const connectivityChannelName = 'connectivity'

/** Every call fails and the phone says that it has no connection. */
export const offline = new PanelSetting('offline', false)

/** What the phone says of a connection that works. */
export const connectionKind = new PanelSetting<ConnectionKind>('connectionKind', 'wifi')

const current = (): ConnectionKind => (navigator.onLine && !offline.value ? connectionKind.value : 'none')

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
