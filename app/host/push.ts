import { host } from './bridge'

/** Whether the phone shows the app's notifications. */
export const getPushSwitchState = () => host.invoke<boolean>('push/channel', 'push:switch_state')
