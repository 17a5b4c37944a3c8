import { getLogger } from '../core/log'
import { host } from './bridge'

export const urlLauncherChannelName = 'url_launcher'

/** In a browser these would run or show inside the app. */
const neverOutside = ['javascript:', 'data:', 'blob:', 'file:']

/** Whether an app on the phone, a browser included, opens the address. */
export async function canOpenUrl(address: string): Promise<boolean> {
  if (!URL.canParse(address) || neverOutside.includes(new URL(address).protocol)) return false
  return host.invoke<boolean>(urlLauncherChannelName, 'canLaunch', address)
}

/** What may open an address outside the app. */
export const launchModes = ['app', 'appOrBrowser'] as const
export type LaunchMode = (typeof launchModes)[number]

/** Leaves the app for the one that opens the address. False when there is none. */
export async function openUrl(address: string, mode: LaunchMode = 'appOrBrowser'): Promise<boolean> {
  if (!(await canOpenUrl(address))) return false
  return host.invoke<boolean>(urlLauncherChannelName, mode === 'app' ? 'launchApp' : 'launch', address)
}

export async function launchExternalUrl(address: string, mode: LaunchMode = 'app'): Promise<void> {
  if (!(await openUrl(address, mode))) throw new Error(`Could not launch ${address}`)
}

/** Where the phone's app store shows an app. */
export const appStoreUrl = (packageName: string | number) => `market://details?id=${packageName}`

export async function openAppStorePage(address: string): Promise<void> {
  await launchExternalUrl(address).catch((error) =>
    getLogger('MXUpgrade').warning(`openAppStore error: ${error}`, error),
  )
}
