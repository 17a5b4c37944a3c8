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

/** Leaves the app for the one that opens the address. False when there is none. */
export async function openUrl(address: string): Promise<boolean> {
  if (!(await canOpenUrl(address))) return false
  return host.invoke<boolean>(urlLauncherChannelName, 'launch', address)
}

export async function launchExternalUrl(address: string): Promise<void> {
  if (!(await openUrl(address))) throw new Error(`Could not launch ${address}`)
}

/** The page of an app in the phone's app store. */
export async function openAppStorePage(address: string): Promise<void> {
  await launchExternalUrl(address).catch((error) =>
    getLogger('MXUpgrade').warning(`openAppStore error: ${error}`, error),
  )
}
