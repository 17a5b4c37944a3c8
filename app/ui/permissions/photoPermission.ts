import { getStoreValue } from '../../core/StoreBox'
import { deviceInfoBox } from '../../core/stores'
import { Permission } from '../../host/permissions'
import {
  isGranted,
  type PermissionGuideResult,
  requestPermissionWithGuide,
} from './requestPermissionWithGuide'

/** From this version on the system has a permission for photos alone. */
const versionWithPhotos = 33

export function photoPermissionForDevice(): Permission {
  const version = getStoreValue(0, 'osv', deviceInfoBox())
  return version >= versionWithPhotos ? Permission.photos : Permission.storage
}

export function requestPhotoPermission(
  explanation = '读取图片时，将要使用您的相册权限，以供更换头像。',
): Promise<PermissionGuideResult> {
  return requestPermissionWithGuide(photoPermissionForDevice(), {
    title: '请前往打开相册权限',
    explanation,
    nextText: '下一步',
  })
}

/** Before a picture is saved. It asks the person, who may be led to the phone's settings; `isGranted` only looks. */
export async function isPhotoPermissionGranted(): Promise<boolean> {
  await requestPhotoPermission()
  return isGranted(photoPermissionForDevice())
}
