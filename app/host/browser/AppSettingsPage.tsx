import { useObservable } from '../../ui/useObservable'
import { Permission, PermissionStatus } from '../permissions'
import { PhonePage } from './PhonePage'
import { PhoneSwitch, PhoneSwitches } from './PhoneSwitches'
import { permissionSettings } from './permissionSettings'

const rows = [
  [Permission.location, '位置信息'],
  [Permission.photos, '照片和视频'],
  [Permission.storage, '存储空间'],
  [Permission.microphone, '麦克风'],
  [Permission.notifications, '通知'],
] as const

/** The app's page in the settings of the phone, where a refused permission can still be given. */
export function AppSettingsPage() {
  return (
    <PhonePage label="系统设置" title="应用权限">
      <PhoneSwitches>
        {rows.map(([permission, name]) => (
          <PermissionRow key={permission} permission={permission} name={name} />
        ))}
      </PhoneSwitches>
      <p>这里模拟手机的系统设置。打开或关闭后，返回应用即可生效。</p>
    </PhonePage>
  )
}

function PermissionRow({ permission, name }: { permission: Permission; name: string }) {
  const setting = permissionSettings[permission]
  const isGranted = useObservable(setting) === PermissionStatus.granted
  return (
    <PhoneSwitch
      name={name}
      isOn={isGranted}
      onTurn={() => {
        // Who refuses here isn't asked again.
        setting.value = isGranted ? PermissionStatus.permanentlyDenied : PermissionStatus.granted
      }}
    />
  )
}
