import { trackCmgoEvent } from '../../../core/analytics'
import { captureElement } from '../../../host/captureElement'
import { whileLoading } from '../../../ui/loading'
import { saveImageToAlbum } from '../../../ui/photos/album'
import { joinImagesVertically } from '../../../ui/photos/joinImagesVertically'
import { showToast } from '../../../ui/toast'
import { showReceiptShareDialog } from './ReceiptShareSheet'

interface CardHolder {
  headerPart: { current: HTMLDivElement | null }
  bodyPart: { current: HTMLDivElement | null }
}

/** Makes one picture of a receipt for the album, or for somebody in a chat. */
export async function shareDayBillImage(card: CardHolder, type: '下载' | '分享'): Promise<void> {
  trackCmgoEvent('DayBill.Button.CK', { type })
  const picture = await whileLoading(async () => {
    const picture = await pictureOf(card)
    if (picture && type === '下载') await saveImageToAlbum(picture)
    return picture
  })
  if (!picture) showToast('图片生成失败')
  else if (type === '分享') await showReceiptShareDialog(picture)
}

async function pictureOf({ headerPart, bodyPart }: CardHolder): Promise<Blob | null> {
  const [header, body] = await Promise.all(
    [headerPart, bodyPart].map(({ current }) => captureElement(current)),
  )
  return header && body ? joinImagesVertically([header, body]) : null
}
