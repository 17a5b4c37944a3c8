import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { uploadFile } from '../../../net/uploadFile'
import { whileWaiting } from '../../../ui/loading'
import { pickAlbumImages } from '../../../ui/photos/album'
import { scaledPicture } from '../../../ui/photos/pictureFile'
import { showToast } from '../../../ui/toast'

const mostImages = 3

interface RemarkImage {
  /** What an image can show. */
  source: string
  /** Where everyone can open it, once it is uploaded. */
  address?: string
  /** Still to be uploaded. */
  file?: File
}

/** A camera also notes where it was, and some add a film with sound: drawn anew a photo is nothing but its picture. */
async function storedImage(image: RemarkImage): Promise<RemarkImage> {
  const drawn = image.file && (await scaledPicture(image.file).catch(() => null))
  const stored = drawn && (await uploadFile(drawn))
  return stored?.success ? { source: image.source, address: stored.url } : image
}

/** One after another, in their order. */
async function storeImages(images: readonly RemarkImage[]): Promise<RemarkImage[]> {
  const stored: RemarkImage[] = []
  for (const image of images) stored.push(await storedImage(image))
  return stored
}

/** The pictures of one bill while they are chosen. */
export class ImageRemarkViewModel extends BaseViewModel {
  readonly images: ObservableList<RemarkImage>
  /** The panel stands there, or rises. */
  readonly shown = new Observable(false)

  constructor(addresses: readonly string[] = []) {
    super()
    this.images = new ObservableList<RemarkImage>(addresses.map((address) => ({ source: address, address })))
  }

  override initViewModel(): void {
    this.watchObservables([this.images, this.shown])
    this.shown.value = true
  }

  get hasRoom(): boolean {
    return this.images.length < mostImages
  }

  /** For the album, which is asked for one picture at least. */
  get remainingImageSlots(): number {
    return Math.max(1, mostImages - this.images.length)
  }

  get uploadedImages(): string[] {
    return this.images.items.flatMap(({ address = [] }) => address)
  }

  async pickRemarkImages(): Promise<void> {
    const picked = await pickAlbumImages({
      maxCount: this.remainingImageSlots,
      explanation: '读取图片时，将要使用您的相册权限，以便图片备注功能正常使用。',
    })
    if (this.disposed) return
    for (const { file } of picked) {
      const source = URL.createObjectURL(file)
      this.keep(() => URL.revokeObjectURL(source))
      this.images.addItem({ source, file })
    }
  }

  /** False when one fails, or the person doesn't wait for it: it stays for another try. */
  async uploadPickedImages(): Promise<boolean> {
    if (this.uploadedImages.length === this.images.length) return true
    const uploaded = await whileWaiting(() => storeImages(this.images.items))
    if (!uploaded) return false
    this.images.replaceObservableList(uploaded)
    const isComplete = this.uploadedImages.length === this.images.length
    showToast(isComplete ? '上传成功' : '图片上传失败QAQ,请稍后再试')
    return isComplete
  }

  removeRemarkImage(image: RemarkImage): void {
    this.images.removeItem(image)
  }

  openPreview(initIndex: number): void {
    const list = this.images.items.map(({ source }, index) => ({ source, tag: String(index) }))
    void appRouter().push('/photo_preview', { list, initIndex })
  }

  async confirm(): Promise<void> {
    if (await this.uploadPickedImages()) this.dismiss()
  }

  /** Pictures that were not uploaded are dropped. */
  dismiss(): void {
    this.shown.value = false
    appRouter().popPageOf(this, this.uploadedImages)
  }
}
