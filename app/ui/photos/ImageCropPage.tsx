import { useEffect, useState } from 'react'
import { classes } from '../classes'
import { LoadingRing } from '../LoadingRing'
import { screenHeight, screenWidth } from '../screen'
import { TapGuard } from '../TapGuard'
import { useObservable } from '../useObservable'
import styles from './ImageCropPage.module.css'
import { ImageCropVM } from './ImageCropVM'
import type { Size } from './pictureFile'
import { useFingers } from './useFingers'

interface Props {
  picture: HTMLImageElement
  /** Width by height. */
  aspectRatio: number
  close(file?: File): void
}

/** Cuts a picture to a shape. */
export function ImageCropPage({ picture, aspectRatio, close }: Props) {
  const [viewModel] = useState(() => new ImageCropVM(picture, frameOf(aspectRatio), close))
  return (
    <main className={styles.page} aria-label="裁剪图片">
      <CropEditor viewModel={viewModel} />
      <div className={styles.bar}>
        <TapGuard onTap={() => close()}>取消</TapGuard>
        <TapGuard onTap={() => viewModel.finish()}>完成</TapGuard>
      </div>
    </main>
  )
}

/** As large as the screen allows, with 20 points around it and room for the buttons. */
function frameOf(aspectRatio: number): Size {
  const width = Math.min(screenWidth() - 40, (screenHeight() - 140) * aspectRatio)
  return { width, height: width / aspectRatio }
}

function CropEditor({ viewModel }: { viewModel: ImageCropVM }) {
  const { frame, picture } = viewModel
  const { isHeld, listeners } = useFingers(viewModel)
  const isDecoded = useDecoded(picture)
  const area = useObservable(viewModel.area)
  const pull = useObservable(viewModel.pull)
  const scale = frame.width / area.width
  return (
    <div className={classes(styles.editor, isHeld && styles.held)} {...listeners}>
      {!isDecoded && <LoadingRing isBlack />}
      <div className={styles.frame} style={frame}>
        <img
          src={picture.src}
          alt=""
          className={classes(styles.picture, isDecoded && styles.shown)}
          style={{ transform: `scale(${scale}) translate(${-area.x}px, ${-area.y}px)` }}
          draggable={false}
        />
        <div
          className={styles.cut}
          style={{
            scale: pull?.share,
            transformOrigin: pull ? `${100 - pull.x * 100}% ${100 - pull.y * 100}%` : undefined,
          }}
        />
      </div>
    </div>
  )
}

/** A large photo takes a moment after its file is there. */
function useDecoded(picture: HTMLImageElement): boolean {
  const [isDecoded, setDecoded] = useState(false)
  useEffect(() => {
    const show = () => setDecoded(true)
    picture.decode().then(show, show)
  }, [picture])
  return isDecoded
}
