import { getLogger } from '../../core/log'
import type { ApiResponse } from '../../net/ApiResponse'
import { isAcceptableImage } from '../../net/upload/contentCheck'
import { type UploadResult, uploadFile } from '../../net/uploadFile'
import { dismissLoadingDialog, whileWaiting } from '../loading'
import { showToast } from '../toast'
import { pickAlbumImages } from './album'
import { openImageCropPage } from './openImageCropPage'
import { scaledPicture } from './pictureFile'

const failed = (error: string): UploadResult => ({ success: false, url: null, error })

/** Sharp wherever avatars show. A photo as the camera took it would travel to the partner for each of them. */
const avatarSide = 600

/**
 * The person picks a picture and cuts it square; it is stored, and its content is checked. Nothing when the person
 * went back.
 */
export async function uploadAvatarImage(): Promise<UploadResult | undefined> {
  const [picked] = await pickAlbumImages()
  const avatar = picked && (await openImageCropPage(picked.file, 1))
  return avatar && whileWaiting(() => storeAvatar(avatar), '请稍后...')
}

/** For pictures whose change nothing else answers: a refusal says why. */
export function toastFailedUpdate({ isSuccess, msg }: ApiResponse<unknown>): void {
  dismissLoadingDialog()
  if (!isSuccess) showToast(msg)
}

async function storeAvatar(avatar: File): Promise<UploadResult> {
  try {
    const stored = await uploadFile(await scaledPicture(avatar, avatarSide), { subDirectory: 'avatar' })
    if (!stored.success || (await isAcceptableImage(stored.url))) return stored
    return failed('头像审核未通过，请修改后再试～')
  } catch (error) {
    getLogger('ImageService').severe(`uploadAvatar error: ${error}`, error)
    return failed('图片上传失败QAQ,请稍后再试')
  }
}
