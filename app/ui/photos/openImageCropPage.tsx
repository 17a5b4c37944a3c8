import { showOverlay } from '../overlay'
import { showToast } from '../toast'
import { loadPicture, releasePicture } from './pictureFile'

/**
 * Lets the person cut a picture to a shape, told as width by height. Nothing when they go back, or when the file
 * is no picture.
 */
export async function openImageCropPage(file: File, aspectRatio: number): Promise<File | undefined> {
  let picture: HTMLImageElement | undefined
  try {
    picture = await loadPicture(file)
    return await showCropPage(picture, aspectRatio)
  } catch {
    showToast('图片无法打开，请重试')
    return undefined
  } finally {
    if (picture) releasePicture(picture)
  }
}

async function showCropPage(picture: HTMLImageElement, aspectRatio: number): Promise<File | undefined> {
  const { ImageCropPage } = await import('./ImageCropPage')
  return showOverlay<File>(
    (close) => <ImageCropPage picture={picture} aspectRatio={aspectRatio} close={close} />,
    { tag: 'ImageCropPage', animation: 'fade', maskColor: 'rgb(0 0 0 / 60%)', maskDismiss: false },
  )
}
