import { getLogger } from '../../core/log'
import { getOnlineConfig } from '../../core/onlineConfig'
import { checkUploadedImage } from '../../net/upload/checkUploadedImage'
import { type UploadResult, uploadFile } from '../../net/uploadFile'
import { whileLoading } from '../loading'
import { pickAlbumImages } from './album'
import { openImageCropPage } from './openImageCropPage'

const failed = (error: string): UploadResult => ({ success: false, url: null, error })

/**
 * The person picks a picture and cuts it square; it is stored, and its content is checked. Nothing when the person
 * went back.
 */
export async function uploadAvatarImage(): Promise<UploadResult | undefined> {
  const [picked] = await pickAlbumImages()
  const avatar = picked && (await openImageCropPage(picked.file, 1))
  return avatar && whileLoading(() => storeAvatar(avatar), '请稍后...')
}

async function storeAvatar(avatar: File): Promise<UploadResult> {
  try {
    const stored = await uploadFile(avatar, { subDirectory: 'avatar' })
    if (!stored.success || (await isAcceptable(stored.url))) return stored
    return failed('头像审核未通过，请修改后再试～')
  } catch (error) {
    getLogger('ImageService').severe(`uploadAvatar error: ${error}`, error)
    return failed('图片上传失败QAQ,请稍后再试')
  }
}

async function isAcceptable(address: string): Promise<boolean> {
  const check = await checkUploadedImage(new URL(address).pathname.slice(1))
  return check !== null && (check.score ?? 0) < getOnlineConfig('content_verify_threshold', 91)
}
