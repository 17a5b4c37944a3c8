import type { ChannelMethods } from '../bridge'
import { Permission } from '../permissions'
import { openHostPage } from './hostPage'
import { askForMicrophone } from './microphone'
import { permissionSettings } from './permissionSettings'

const answer = (permission: Permission) => permissionSettings[permission].value

export const permissionsChannel: ChannelMethods = {
  status: answer,
  request: (permission: Permission) =>
    permission === Permission.microphone ? askForMicrophone() : answer(permission),
  async openSettings() {
    const { AppSettingsPage } = await import('./AppSettingsPage')
    openHostPage(<AppSettingsPage />)
  },
}
