import type { ChannelMethods } from '../bridge'
import type { Permission } from '../permissions'
import { openHostPage } from './hostPage'
import { permissionSettings } from './permissionSettings'

const answer = (permission: Permission) => permissionSettings[permission].value

export const permissionsChannel: ChannelMethods = {
  status: answer,
  request: answer,
  async openSettings() {
    const { AppSettingsPage } = await import('./AppSettingsPage')
    openHostPage(<AppSettingsPage />)
  },
}
