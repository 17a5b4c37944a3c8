import { topRoutePage } from '../../core/router'
import { type PickedImage, pickFromAlbum, saveToAlbum } from '../../host/album'
import { host } from '../../host/bridge'
import { isPhotoPermissionGranted, requestPhotoPermission } from '../permissions/photoPermission'
import { showToast } from '../toast'

interface PickOptions {
  /** What the photos are for, told before the phone asks. */
  explanation?: string
  maxCount?: number
  /** Offers them too. */
  hasVideos?: boolean
}

/** Empty when nothing was picked, when the album is refused, and when the page that asked has gone meanwhile. */
export async function pickAlbumImages({
  explanation,
  maxCount = 1,
  hasVideos = false,
}: PickOptions = {}): Promise<PickedImage[]> {
  const page = topRoutePage()
  const access = await requestPhotoPermission(explanation)
  if (access === 'denied' || access === 'appsetting' || topRoutePage() !== page) return []
  const images = await pickFromAlbum({ maxCount, hasVideos })
  // The album leaves the phone's status bar in its own colours.
  setTimeout(() => void host.invoke('device', 'systemBars', 'transparent, dark icons'), 1000)
  return topRoutePage() === page ? images : []
}

/** Tells the person how it went. */
export async function saveImageToAlbum(image: Blob): Promise<boolean> {
  if (!(await isPhotoPermissionGranted())) {
    showToast('保存失败，请先修改权限')
    return false
  }
  const isSaved = await saveToAlbum(image)
  showToast(isSaved ? '已保存至本地相册' : '保存失败')
  return isSaved
}
