import { getLogger } from '../../core/log'
import { deviceStore } from '../../core/stores'
import {
  openAppSettings,
  type Permission,
  PermissionStatus,
  readPermission,
  requestPermission,
  visitAppSettings,
} from '../../host/permissions'
import { readPermissionState, savePermissionState } from './permissionRecord'

/** `appsetting`: only the phone's settings can change the answer. */
export type PermissionGuideResult = 'granted' | 'denied' | 'limited' | 'appsetting'

interface PermissionTexts {
  title: string
  explanation: string
  nextText: string
}

const { denied, granted, limited, permanentlyDenied } = PermissionStatus

/** Says what a permission is for before the phone asks, and leads those who refused for good to the settings. */
export async function requestPermissionWithGuide(
  permission: Permission,
  texts: PermissionTexts,
): Promise<PermissionGuideResult> {
  const key = String(permission)
  const previous = readPermissionState(deviceStore(), key)
  if (previous === denied && !(await showPermissionExplanation(texts))) return 'denied'

  const status = await requestPermission(permission)
  getLogger('PermissionHelper').info(`request preState: ${previous}, status: ${status}`)
  savePermissionState(deviceStore(), key, status)

  if (status === granted && (await isGranted(permission))) return 'granted'
  if (status === denied && previous !== denied) return 'denied'
  if (status === limited) return 'limited'
  if (status !== permanentlyDenied) {
    await openAppSettings()
    return 'appsetting'
  }
  if (previous !== permanentlyDenied || !(await showPermissionExplanation(texts))) return 'appsetting'
  await visitAppSettings()
  return (await isGranted(permission)) ? 'granted' : 'appsetting'
}

async function showPermissionExplanation({ title, explanation, nextText }: PermissionTexts) {
  const { showCustomMessageDialog } = await import('../dialogs/CustomMessageDialog')
  const answer = await showCustomMessageDialog({
    title,
    content: explanation,
    confirmText: nextText,
    showBottomClose: true,
  })
  return answer === true
}

export async function isGranted(permission: Permission): Promise<boolean> {
  return (await readPermission(permission)) === granted
}
