import { loadPicture, releasePicture, sizeOf } from './pictureFile'

/** One below the other, each in the middle, as a PNG. None when the browser can't draw it. */
export async function joinImagesVertically(images: readonly Blob[]): Promise<Blob | null> {
  const pictures = await Promise.all(images.map(loadPicture))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(...pictures.map((picture) => sizeOf(picture).width))
  canvas.height = pictures.reduce((sum, picture) => sum + sizeOf(picture).height, 0)
  const context = canvas.getContext('2d')
  let top = 0
  for (const picture of pictures) {
    const { width, height } = sizeOf(picture)
    context?.drawImage(picture, (canvas.width - width) / 2, top)
    top += height
    releasePicture(picture)
  }
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/png'))
}
