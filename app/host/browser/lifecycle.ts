import { type LifecycleState, lifecycleChannelName } from '../AppLifecycleTracker'
import { type ChannelMethods, host } from '../bridge'
import { hasExited } from '../exitApp'
import { PanelSetting } from '../PanelSetting'
import { hostPage } from './hostPage'

export const background = new PanelSetting<boolean>('background', false)

const current = (): LifecycleState => {
  const isSeen = document.visibilityState === 'visible' && hostPage().value === null
  return isSeen && !background.value ? 'resumed' : 'paused'
}

export const isAppInFront = () => current() === 'resumed' && !hasExited.value

export function onLifecycleChange(tell: () => void): void {
  let last = current()
  const check = () => {
    if (current() === last) return
    last = current()
    tell()
  }
  document.addEventListener('visibilitychange', check)
  background.subscribe(check)
  hostPage().subscribe(check)
}

/** Whether the window is seen and no page of the phone covers the app, unless the panel says background. */
export const lifecycleChannel: ChannelMethods = {
  current,
  watch: () => onLifecycleChange(() => void host.call(lifecycleChannelName, 'changed', current())),
}

/** The phone measures by itself how long the app was last in the foreground. */
const use = { since: 0, duration: 0, isRunning: false }

export function appUseDuration(): number {
  return Math.round(use.isRunning ? performance.now() - use.since : use.duration)
}

function measureUse(): void {
  const isRunning = current() === 'resumed'
  if (isRunning === use.isRunning) return
  if (isRunning) use.since = performance.now()
  else use.duration = performance.now() - use.since
  use.isRunning = isRunning
}

/** The phone's own signal: true when the app was left. The present state comes first, as soon as the app listens. */
export async function sendLifecycleSignals(): Promise<void> {
  measureUse()
  onLifecycleChange(measureUse)
  const channel = 'fplugin.base/channel'
  await host.whenAppListens(channel)
  const tell = () => {
    if (!hasExited.value) void host.call(channel, 'lifecycle_detector', current() === 'paused')
  }
  onLifecycleChange(tell)
  tell()
}

/** The ad company hears when the app was left, and when somebody comes back. */
export async function sendAdLifecycle(): Promise<void> {
  const channel = 'mx_mid_ad'
  await host.whenAppListens(channel)
  onLifecycleChange(() => void host.call(channel, 'lifecycle_stop', current() === 'paused'))
}
