import { nextSaveFails } from '../../browser/album'
import { typedPosition } from '../../browser/location'
import { microphoneSource, saidWords } from '../../browser/microphone'
import { permissionSettings } from '../../browser/permissionSettings'
import { Permission, PermissionStatus } from '../../permissions'
import { Choice, Switch, TextField } from '../controls'

const answers = [
  [PermissionStatus.granted, 'granted'],
  [PermissionStatus.denied, 'denied'],
  [PermissionStatus.permanentlyDenied, 'denied for good'],
  [PermissionStatus.limited, 'limited'],
  [PermissionStatus.restricted, 'restricted'],
  [PermissionStatus.provisional, 'provisional'],
] as const

const microphones = [
  ['browser', "the browser's microphone"],
  ['sample', 'a sample sound'],
] as const

/** What the phone answers when the app asks for a permission, and its album, microphone and position. */
export function PermissionsSection() {
  return (
    <details>
      <summary>Permissions, album and position</summary>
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
      <Choice setting={microphoneSource} label="The phone hears" options={microphones} />
      <TextField setting={saidWords} label="What was said" placeholder="the butler answers this text" />
      <Choice
        setting={permissionSettings[Permission.notifications]}
        label="Notifications"
        options={answers}
      />
      <Choice setting={permissionSettings[Permission.location]} label="Location" options={answers} />
      <TextField setting={typedPosition} label="Position" placeholder="the browser's, or 31.23, 121.47" />
      <Switch setting={nextSaveFails} label="The next save to the album fails" />
    </details>
  )
}
