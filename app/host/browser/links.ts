import { base64FromBytes } from '../../../shared/base64'
import { type ChannelMethods, host } from '../bridge'
import { launchChannelName } from '../LaunchManageModule'
import { PanelSetting } from '../PanelSetting'
import { readFile } from './files'

/** The link with which the app is started next time; empty for a start by hand. */
export const heldLink = new PanelSetting<string>('heldLink', '')

export const launchChannel: ChannelMethods = { initOK: () => true }

/** Files that other apps share: the panel puts them under their address. */
export const contentChannel: ChannelMethods = {
  getFileData: async ({ uri }: { uri: string }) =>
    base64FromBytes(new Uint8Array(await (await readFile(uri)).arrayBuffer())),
}

/** The phone keeps a link until the app listens. */
export async function deliverLink(link: string): Promise<void> {
  await host.whenAppListens(launchChannelName)
  await host.call(launchChannelName, 'launchFromURL', link)
}

export function deliverHeldLink(): void {
  if (!heldLink.value) return
  void deliverLink(heldLink.value)
  heldLink.value = ''
}
