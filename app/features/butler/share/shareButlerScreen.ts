import { captureElement } from '../../../host/captureElement'
import { whileLoading } from '../../../ui/loading'
import { saveImageToAlbum } from '../../../ui/photos/album'
import { showScreenShareDialog } from './ScreenShareDialog'

/** Puts a picture into the album, for an app of the person's choice. */
export async function shareButlerScreen(area: HTMLElement | null): Promise<void> {
  const picture = await whileLoading(() => captureElement(area))
  if (picture && (await saveImageToAlbum(picture))) showScreenShareDialog()
}
