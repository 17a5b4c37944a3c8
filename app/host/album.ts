import { host } from './bridge'

export interface PickedImage {
  width: number
  height: number
  file: File
}

export const albumChannelName = 'album'

/** Files that can't be read as a picture are left out. */
export const pickFromAlbum = (maxCount: number) =>
  host.invoke<PickedImage[]>(albumChannelName, 'pick', maxCount)

/** Whether the album has it now. */
export const saveToAlbum = (image: Blob) =>
  host.invoke<boolean>(albumChannelName, 'save', image).catch(() => false)
