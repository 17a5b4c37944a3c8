import { host } from './bridge'
import { commonChannelName } from './makerPages'

/** Whether an iPhone's shortcuts can call the app directly. */
export const isAppIntentsSupported = () => host.invoke<boolean>(commonChannelName, 'isAppIntentsSupported')

export const refreshAppIntents = () =>
  host.invoke<boolean>(commonChannelName, 'refreshAppIntents').catch(() => false)
