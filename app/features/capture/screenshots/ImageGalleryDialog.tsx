import { useEffect, useState } from 'react'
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
            <GalleryPicture source={picture} width={width} height={height} />
          </div>
        ))}
      </div>
      <BackOnPicture top={40} onTap={closeImageGallery} />
    </section>
  )
}

function GalleryPicture({ source, width, height }: { source: string; width: number; height: number }) {
  const { isHere, share } = useDownload(source)
  return (
    <NetworkImage
      source={isHere ? source : null}
      width={width}
      height={height}
      fit="contain"
      placeholder={<LoadingRing share={share} />}
      errorContent={<span className={styles.failed}>Image failed to load</span>}
    />
  )
}

/** An image doesn't tell how much of it has come, so it is fetched ahead. The browser then has it, or the image fails too. */
function useDownload(address: string): { isHere: boolean; share: number | undefined } {
  const [isHere, setHere] = useState(false)
  const [share, setShare] = useState<number>()
  useEffect(() => {
    const call = new XMLHttpRequest()
    call.open('GET', address)
    call.onprogress = ({ loaded, total }) =>
      setShare(total > 0 && loaded <= total ? loaded / total : undefined)
    call.onload = call.onerror = () => setHere(true)
    call.send()
    return () => call.abort()
  }, [address])
  return { isHere, share }
}
