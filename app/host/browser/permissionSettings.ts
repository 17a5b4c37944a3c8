import { PanelSetting } from '../PanelSetting'
import { Permission, PermissionStatus } from '../permissions'

const setting = (name: string) =>
  new PanelSetting<PermissionStatus>(`permission.${name}`, PermissionStatus.granted)

/** What the phone says when the app asks: chosen in the host panel, or in the phone's own settings. */
export const permissionSettings: Record<Permission, PanelSetting<PermissionStatus>> = {
  [Permission.photos]: setting('photos'),
  [Permission.storage]: setting('storage'),
  [Permission.microphone]: setting('microphone'),
  [Permission.notifications]: setting('notifications'),
}
