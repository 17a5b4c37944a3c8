import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { openHostPage } from './hostPage'

/** What an installed app opens, as the beginnings of addresses with spaces between them. */
export const installedSchemes = new PanelSetting('installedSchemes', 'http https tel mailto market weixin')

const isInstalled = (address: string) =>
  installedSchemes.value.split(/\s+/).includes(new URL(address).protocol.slice(0, -1))

export const urlLauncherChannel: ChannelMethods = {
  canLaunch: isInstalled,
  async launch(address: string) {
    if (!isInstalled(address)) return false
    const { OutsideAppPage } = await import('./OutsideAppPage')
    openHostPage(<OutsideAppPage address={address} />)
    return true
  },
}
