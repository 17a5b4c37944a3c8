import { host } from './bridge'

export const autoSaveChannelName = 'auto_save'

/** Under this key of the common store the phone finds whether it may note payments. */
export const autoSaveSwitch = 'android_open_auto_save'

/** Whether the phone lets the app read what a payment shows; null on a phone that can't. */
export async function isAutoSaveAccessibilityOpen(): Promise<boolean | null> {
  if (!(await host.hasChannel(autoSaveChannelName))) return null
  return (await host.invoke(autoSaveChannelName, 'isAutoSaveAccessibilityOpen')) === true
}

/** The page of the phone's settings where it is allowed. */
export async function openAccessibility(): Promise<void> {
  if (await host.hasChannel(autoSaveChannelName)) await host.invoke(autoSaveChannelName, 'openAccessibility')
}
