export interface Size {
  width: number
  height: number
}

/** A part of a picture, in its own pixels. */
export interface PictureArea extends Size {
  x: number
  y: number
}

/** Phones draw nothing on a larger canvas. */
const mostPixels = 4096 * 4096

/** Upright, as its orientation mark says. Fails when the file is no picture. */
export function loadPicture(file: Blob): Promise<HTMLImageElement> {
  const picture = new Image()
  return new Promise((resolve, reject) => {
    picture.onload = () => resolve(picture)
    picture.onerror = () => {
      releasePicture(picture)
      reject(new Error('the file is no picture'))
    }
    picture.src = URL.createObjectURL(file)
  })
}

export function releasePicture(picture: HTMLImageElement): void {
  URL.revokeObjectURL(picture.src)
}

/** Upright. */
export function sizeOf(picture: HTMLImageElement | HTMLVideoElement): Size {
  return 'videoWidth' in picture
    ? { width: picture.videoWidth, height: picture.videoHeight }
    : { width: picture.naturalWidth, height: picture.naturalHeight }
}

/** Of a video it takes what is shown. */
export async function encodeJpeg(
  picture: HTMLImageElement | HTMLVideoElement,
  quality: number,
  area: PictureArea = { x: 0, y: 0, ...sizeOf(picture) },
  longestSide = Number.POSITIVE_INFINITY,
): Promise<Blob> {
  const { width, height } = area
  const scale = Math.min(1, longestSide / Math.max(width, height), Math.sqrt(mostPixels / (width * height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.floor(width * scale))
  canvas.height = Math.max(1, Math.floor(height * scale))
  // In the processor's memory from the start: reading it back from the graphics card takes longer.
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error('the browser has no canvas')
  // JPEG knows no transparency: what shines through would turn black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, area.x, area.y, area.width, area.height, 0, 0, canvas.width, canvas.height)
  const image = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
  if (!image) throw new Error('the picture could not be encoded')
  return image
}

const quality = 0.9

/** For everybody who will load it: a photo as the camera took it is far larger than it ever shows. */
export async function scaledPicture(file: File, longestSide?: number): Promise<File> {
  const picture = await loadPicture(file)
  try {
    return new File([await encodeJpeg(picture, quality, undefined, longestSide)], file.name)
  } finally {
    releasePicture(picture)
  }
}
