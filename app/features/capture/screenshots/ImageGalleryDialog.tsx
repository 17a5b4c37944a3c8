import { BackOnPicture } from '../../../ui/BackOnPicture'
import { LoadingRing } from '../../../ui/LoadingRing'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { NetworkImage } from '../../../ui/pictures'
import { screenHeight, screenWidth } from '../../../ui/screen'
import styles from './ImageGalleryDialog.module.css'

const tag = 'imageDialog'

/** Pictures one by one over the whole screen. */
export function showImageGallery(pictures: readonly string[]): void {
  void showOverlay(<ImageGalleryDialog pictures={[...pictures]} />, {
    tag,
    animation: 'fade',
    keepSingle: true,
  })
}

export const closeImageGallery = (): void => dismissOverlay(tag)

function ImageGalleryDialog({ pictures }: { pictures: string[] }) {
  const [width, height] = [screenWidth(), screenHeight()]
  return (
    <section className={styles.gallery} style={{ width, height }} aria-label="账单截图">
      <div className={styles.pages}>
        {pictures.map((picture) => (
          <div key={picture}>
            <NetworkImage
              source={picture}
              width={width}
              height={height}
              fit="contain"
              placeholder={<LoadingRing />}
              errorContent={<span className={styles.failed}>Image failed to load</span>}
            />
          </div>
        ))}
      </div>
      <BackOnPicture top={40} onTap={closeImageGallery} />
    </section>
  )
}
