import { encodeJpeg, loadPicture, releasePicture, sizeOf } from '../../ui/photos/pictureFile'
import neutral from '../../ui/pictures/video-unknown.svg?raw'

export const isVideo = ({ type }: Blob) => type.startsWith('video/')

/** A browser may neither play a video nor say so. */
const longestWait = 5000
const quality = 0.8
const longestSide = 600
/** points, both ways */
export const thumbnailSide = 150

/** As it is at second 1, or at its end when that comes before. */
async function loadVideo(file: Blob): Promise<HTMLVideoElement> {
  const video = document.createElement('video')
  Object.assign(video, { muted: true, playsInline: true, preload: 'auto', src: URL.createObjectURL(file) })
  const arrival = new Promise<void>((resolve, reject) => {
    video.onloadedmetadata = () => {
      video.currentTime = 1
    }
    video.onseeked = () => (video.videoWidth > 0 ? resolve() : reject(new Error('it is only heard')))
    video.onerror = () => reject(new Error('the browser plays no such video'))
    setTimeout(() => reject(new Error('the video stays silent')), longestWait)
  })
  try {
    await arrival
    return video
  } catch (error) {
    releaseVideo(video)
    throw error
  }
}

function releaseVideo(video: HTMLVideoElement): void {
  URL.revokeObjectURL(video.src)
  video.removeAttribute('src')
}

/** Nothing when the browser can't play it. */
export async function videoFrame(file: Blob): Promise<Blob | null> {
  const video = await loadVideo(file).catch(() => null)
  if (!video) return null
  try {
    return await encodeJpeg(video, quality, undefined, longestSide)
  } finally {
    releaseVideo(video)
  }
}

/** The middle of that picture; a neutral one for a video that the browser can't play. */
export async function videoThumbnail(file: Blob): Promise<Blob> {
  const frame = (await videoFrame(file)) ?? new Blob([neutral], { type: 'image/svg+xml' })
  const picture = await loadPicture(frame)
  try {
    const { width, height } = sizeOf(picture)
    const side = Math.min(width, height)
    const middle = { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side }
    return await encodeJpeg(picture, quality, middle, thumbnailSide)
  } finally {
    releasePicture(picture)
  }
}
