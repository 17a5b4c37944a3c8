import { host } from './bridge'

export interface PickedImage {
  width: number
  height: number
  file: File
  /** Of a video: a small square picture that stands for it. */
  thumbnail?: Blob
}

export const albumChannelName = 'album'

export interface AlbumQuestion {
  maxCount: number
  hasVideos: boolean
}

/** Files that can't be read as a picture are left out. */
export const pickFromAlbum = (question: AlbumQuestion) =>
  host.invoke<PickedImage[]>(albumChannelName, 'pick', question)

/** Whether the album has it now. */
export const saveToAlbum = (image: Blob) =>
  host.invoke<boolean>(albumChannelName, 'save', image).catch(() => false)
