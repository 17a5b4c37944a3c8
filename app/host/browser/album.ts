import { encodeJpeg, loadPicture, releasePicture, sizeOf } from '../../ui/photos/pictureFile'
import { showToast } from '../../ui/toast'
import type { PickedImage } from '../album'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const nextSaveFails = new PanelSetting('album.nextSaveFails', false)

const savedQuality = 0.6

/** The photos of the phone: a file is picked, and what is saved is downloaded. */
export const albumChannel: ChannelMethods = {
  async pick(maxCount: number) {
    const files = await chooseFiles(maxCount)
    if (files.length > maxCount) showToast(`最多选择${maxCount}张照片`)
    const images = await Promise.all(files.slice(0, maxCount).map(measure))
    if (images.includes(null)) showToast('有的文件不是图片，已跳过')
    return images.filter((image) => image !== null)
  },
  async save(image: Blob) {
    if (nextSaveFails.value) {
      nextSaveFails.value = false
      return false
    }
    const picture = await loadPicture(image)
    try {
      download(await encodeJpeg(picture, savedQuality))
      return true
    } finally {
      releasePicture(picture)
    }
  },
}

function chooseFiles(maxCount: number): Promise<File[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  input.multiple = maxCount > 1
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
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

function download(image: Blob): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(image)
  link.download = `啾朵口袋_${Date.now()}.jpg`
  link.click()
  // The browser reads it in its own time.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
