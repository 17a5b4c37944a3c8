import type { PlanCoverModel } from '../../../shared/records/plan'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { uploadFile } from '../../net/uploadFile'
import { whileWaiting } from '../../ui/loading'
import { pickAlbumImages } from '../../ui/photos/album'
import { openImageCropPage } from '../../ui/photos/openImageCropPage'
import { scaledPicture } from '../../ui/photos/pictureFile'
import { showToast } from '../../ui/toast'

const shape = 4 / 3
/** Sharp where it is widest. */
const longestSide = 1200

/** The page closes with the address of a cover; with nothing when the old one stays. */
export class WishCoverPickerViewModel extends BaseViewModel {
  constructor(
    readonly covers: readonly PlanCoverModel[],
    /** -1 for a cover of one's own. */
    readonly selectIndex: number,
  ) {
    super()
  }

  close(address?: string): void {
    appRouter().popPageOf(this, address)
  }

  /** Whoever goes back from cutting it finds the page as it was. */
  async uploadOwnCover(): Promise<void> {
    const [picked] = await pickAlbumImages({
      explanation: '读取图片时，将要使用您的相册权限，以便心愿自定义背景图片。',
    })
    if (!picked) return this.close()
    const cover = await openImageCropPage(picked.file, shape)
    if (!cover) return
    const stored = await whileWaiting(
      async () => uploadFile(await scaledPicture(cover, longestSide)),
      '处理中',
    )
    if (stored?.error) showToast(stored.error)
    this.close(stored?.url ?? '')
  }
}
