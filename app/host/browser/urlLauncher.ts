import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { openOtherApp } from './otherApps'

/** The beginnings of the addresses that an app on the phone opens, with spaces between them. */
export const installedSchemes = new PanelSetting('installedSchemes', 'http https tel mailto market weixin')

const isInstalled = (address: string) =>
  installedSchemes.value.split(/\s+/).includes(new URL(address).protocol.slice(0, -1))

export const urlLauncherChannel: ChannelMethods = {
  canLaunch: isInstalled,
  launch(address: string) {
    if (isInstalled(address)) openOtherApp('其他应用', address)
    return isInstalled(address)
  },
}
