import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { encodeJpeg, loadPicture, releasePicture, sizeOf } from '../../ui/photos/pictureFile'
import { showToast } from '../../ui/toast'
import type { AlbumQuestion, PickedImage } from '../album'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { chooseFiles } from './chooseFiles'
import { downloadFile } from './downloadFile'
import { isVideo, thumbnailSide, videoThumbnail } from './videoFrames'

export const nextSaveFails = new PanelSetting('album.nextSaveFails', false)

const savedQuality = 0.6

/** The photos of the phone: a file is picked, and what is saved is downloaded. */
export const albumChannel: ChannelMethods = {
  async pick({ maxCount, hasVideos }: AlbumQuestion) {
    const files = await chooseFiles(hasVideos ? 'image/*,video/*' : 'image/*', maxCount > 1)
    if (files.length > maxCount) showToast(`最多选择${maxCount}${hasVideos ? '个文件' : '张照片'}`)
    // A long video takes seconds, and whoever sees nothing of it goes on without it.
    const images = await runWithDelayedLoading(briefWait, () =>
      Promise.all(
        files
          .slice(0, maxCount)
          .map((file) => (hasVideos && isVideo(file) ? measureVideo(file) : measure(file))),
      ),
    )
    if (images.includes(null)) showToast(`有的文件不是图片${hasVideos ? '或视频' : ''}，已跳过`)
    return images.filter((image) => image !== null)
  },
  async save(image: Blob) {
    if (nextSaveFails.value) {
      nextSaveFails.value = false
      return false
    }
    const picture = await loadPicture(image)
    try {
      downloadFile(await encodeJpeg(picture, savedQuality), `啾朵口袋_${Date.now()}.jpg`)
      return true
    } finally {
      releasePicture(picture)
    }
  },
}

async function measure(file: File): Promise<PickedImage | null> {
  try {
    const picture = await loadPicture(file)
    releasePicture(picture)
    return { ...sizeOf(picture), file }
  } catch {
    return null
  }
}

async function measureVideo(file: File): Promise<PickedImage> {
  const thumbnail = await videoThumbnail(file)
  return { width: thumbnailSide, height: thumbnailSide, file, thumbnail }
}
