import { base64FromBytes } from '../../../shared/base64'
import { type ChannelMethods, host } from '../bridge'
import { hasExited } from '../exitApp'
import { launchChannelName } from '../LaunchManageModule'
import { PanelSetting } from '../PanelSetting'
import { readFile } from './files'
import { hostPage } from './hostPage'
import { background } from './lifecycle'

/** The link with which the app is started next time; empty for a start by hand. */
export const heldLink = new PanelSetting<string>('heldLink', '')

export const launchChannel: ChannelMethods = { initOK: () => true }

/** Files that other apps share: the panel puts them under their address. */
export const contentChannel: ChannelMethods = {
  getFileData: async ({ uri }: { uri: string }) =>
    base64FromBytes(new Uint8Array(await (await readFile(uri)).arrayBuffer())),
}

/** By its icon, or with a link. False when the app wasn't running: it starts anew. */
export function openApp(link = ''): boolean {
  if (hasExited.value) {
    if (link) heldLink.value = link
    location.reload()
    return false
  }
  background.value = false
  hostPage().value = null
  window.focus()
  if (link) void deliver(link)
  return true
}

/** The phone keeps a link until the app listens. */
async function deliver(link: string): Promise<void> {
  await host.whenAppListens(launchChannelName)
  await host.call(launchChannelName, 'launchFromURL', link)
}

export function deliverHeldLink(): void {
  if (!heldLink.value) return
  void deliver(heldLink.value)
  heldLink.value = ''
}
