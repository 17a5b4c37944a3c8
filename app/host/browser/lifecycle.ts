import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export type LifecycleState = 'resumed' | 'paused'

export const lifecycleChannelName = 'lifecycle'

export const background = new PanelSetting('background', false)

const current = (): LifecycleState =>
  document.visibilityState === 'visible' && !background.value ? 'resumed' : 'paused'

/** Foreground and background: whether the window is seen, unless the panel says background. */
export const lifecycleChannel: ChannelMethods = {
  current,
  watch() {
    const tell = () => void host.call(lifecycleChannelName, 'changed', current())
    document.addEventListener('visibilitychange', tell)
    background.subscribe(tell)
  },
}
