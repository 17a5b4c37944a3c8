import { nextSaveFails } from '../../browser/album'
import { permissionSettings } from '../../browser/permissionSettings'
import { Permission, PermissionStatus } from '../../permissions'
import { Choice, Switch } from '../controls'

const answers = [
  [PermissionStatus.granted, 'granted'],
  [PermissionStatus.denied, 'denied'],
  [PermissionStatus.permanentlyDenied, 'denied for good'],
  [PermissionStatus.limited, 'limited'],
  [PermissionStatus.restricted, 'restricted'],
  [PermissionStatus.provisional, 'provisional'],
] as const

/** What the phone answers when the app asks for a permission, and its album. */
export function PermissionsSection() {
  return (
    <details>
      <summary>Permissions and album</summary>
      <Choice
        setting={permissionSettings[Permission.photos]}
        label="Photos (system 33 and later)"
        options={answers}
      />
      <Choice
        setting={permissionSettings[Permission.storage]}
        label="Storage (photos before 33)"
        options={answers}
      />
      <Choice setting={permissionSettings[Permission.microphone]} label="Microphone" options={answers} />
      <Choice
        setting={permissionSettings[Permission.notifications]}
        label="Notifications"
        options={answers}
      />
      <Switch setting={nextSaveFails} label="The next save to the album fails" />
    </details>
  )
}
