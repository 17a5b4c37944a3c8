import { captureElement } from '../host/captureElement'
import { whileLoading } from './loading'
import { showToast } from './toast'

/** A part of a page as a picture to share. Nothing when that fails, which the person is told. */
export async function drawPicture(element: HTMLElement | null): Promise<Blob | null> {
  const picture = await whileLoading(() => captureElement(element))
  if (!picture) showToast('图片生成失败')
  return picture
}
