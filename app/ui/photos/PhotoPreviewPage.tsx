import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { BackOnPicture } from '../BackOnPicture'
import { classes } from '../classes'
import { LoadingRing } from '../LoadingRing'
import broken from '../pictures/network-lost.svg'
import { useObservable } from '../useObservable'
import { comeFromThumbnail } from './comeFromThumbnail'
import styles from './PhotoPreviewPage.module.css'
import { type PhotoPreviewViewModel, previewDots, pulledScale } from './PhotoPreviewViewModel'
import { sizeOf } from './pictureFile'
import { useFingers } from './useFingers'

/** Photos full screen: turned by swiping, closed by a tap or by pulling them down. */
export function PhotoPreviewPage({ viewModel }: { viewModel: PhotoPreviewViewModel }) {
  const index = useObservable(viewModel.index)
  useEffect(() => {
    const turn = ({ key }: KeyboardEvent) => {
      if (key === 'ArrowLeft') viewModel.show(index - 1)
      if (key === 'ArrowRight') viewModel.show(index + 1)
    }
    window.addEventListener('keydown', turn)
    return () => window.removeEventListener('keydown', turn)
  }, [viewModel, index])
  return (
    <main className={styles.page} aria-label="照片预览">
      <PhotoPreviewGallery viewModel={viewModel} />
      <BackOnPicture onTap={() => viewModel.close()} />
      <div className={styles.dots} role="img" aria-label={`第${index + 1}张，共${viewModel.photos.length}张`}>
        {previewDots(viewModel.photos.length, index).map((isActive, dot) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
          <span key={dot} className={classes(isActive && styles.active)} />
        ))}
      </div>
    </main>
  )
}

function PhotoPreviewGallery({ viewModel }: { viewModel: PhotoPreviewViewModel }) {
  const { isHeld, listeners } = useFingers(viewModel)
  const index = useObservable(viewModel.index)
  const turned = useObservable(viewModel.turned)
  const pulled = useObservable(viewModel.pulled)
  const isReturning = useObservable(viewModel.isReturning)
  const photos = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const { value: first } = viewModel.index
    const photo = photos.current?.children[first]
    if (photo) comeFromThumbnail(photo, viewModel.photos[first]?.tag ?? '')
  }, [viewModel])
  const opacity = 1 - Math.min(Math.max(pulled.y / 500, 0), 1)
  const { x, y } = isReturning ? { x: 0, y: 0 } : pulled
  return (
    <div className={classes(styles.gallery, isHeld && styles.held)} {...listeners}>
      <div className={styles.backdrop} style={{ opacity }} />
      <div
        className={classes(styles.pulled, isReturning && styles.returning)}
        data-alone={pulled.y !== 0}
        style={{ opacity, transform: `translate(${x}px, ${y}px) scale(${pulledScale(y)})` }}
      >
        <div
          ref={photos}
          className={styles.photos}
          style={{ transform: `translateX(calc(${-index * 100}% + ${turned}px))` }}
        >
          {viewModel.photos.map(({ tag }, place) => (
            <div key={tag} className={styles.photo} aria-hidden={place !== index}>
              {Math.abs(place - index) <= 1 && <Photo viewModel={viewModel} index={place} />}
            </div>
          ))}
        </div>
      </div>
    </div>
  )
}

function Photo({ viewModel, index }: { viewModel: PhotoPreviewViewModel; index: number }) {
  const [state, setState] = useState<'coming' | 'shown' | 'broken'>('coming')
  const { scale, x, y } = useObservable(viewModel.place)
  const isCurrent = useObservable(viewModel.index) === index
  if (state === 'broken')
    return (
      <>
        <img src={broken} alt="" width={120} height={120} />
        <p className={styles.failure}>图片加载失败</p>
      </>
    )
  return (
    <>
      {state === 'coming' && <LoadingRing />}
      <img
        src={viewModel.sources[index]}
        alt={`照片${index + 1}`}
        className={styles.image}
        style={isCurrent ? { transform: `translate(${x}px, ${y}px) scale(${scale})` } : undefined}
        onLoad={({ currentTarget }) => {
          viewModel.takeSize(index, sizeOf(currentTarget))
          setState('shown')
        }}
        onError={() => setState('broken')}
        draggable={false}
      />
    </>
  )
}
