import { type ChannelMethods, host } from '../bridge'
import { isOn, onSwitchChange } from '../panelState'

export type LifecycleState = 'resumed' | 'paused'

export const lifecycleChannelName = 'lifecycle'

const current = (): LifecycleState =>
  document.visibilityState === 'visible' && !isOn('background') ? 'resumed' : 'paused'

/** Foreground and background: whether the window is seen, unless the panel says background. */
export const lifecycleChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(lifecycleChannelName, 'changed', current())
    document.addEventListener('visibilitychange', tell)
    onSwitchChange(tell)
  },
}
