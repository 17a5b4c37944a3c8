import { PanelSetting } from '../PanelSetting'
import { Permission, PermissionStatus } from '../permissions'

const setting = (name: string, first: PermissionStatus = PermissionStatus.granted) =>
  new PanelSetting<PermissionStatus>(`permission.${name}`, first)

/** What the phone says when the app asks: chosen in the host panel, or in the phone's own settings. */
export const permissionSettings: Record<Permission, PanelSetting<PermissionStatus>> = {
  // A browser asks too, at the first look at its position.
  [Permission.location]: setting('location', PermissionStatus.denied),
  [Permission.photos]: setting('photos'),
  [Permission.storage]: setting('storage'),
  [Permission.microphone]: setting('microphone'),
  [Permission.notifications]: setting('notifications'),
}
