import { type CSSProperties, useEffect, useRef } from 'react'
import { useObservable } from '../../../../ui/useObservable'
import styles from './CoinScene.module.css'
import { sceneSize } from './sceneSize'
import type { CoinMergeEffect, TiltCoinScene } from './TiltCoinScene'

/** As sharp as on a phone's screen. */
const pixelsPerPoint = 3

/** The coins, and those that are just becoming a bigger one. */
export function CoinScene({ scene }: { scene: TiltCoinScene }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const effects = useObservable(scene.mergeEffects)
  useEffect(() => (canvas.current ? scene.show(canvas.current) : undefined), [scene])
  return (
    <>
      <canvas
        ref={canvas}
        role="img"
        className={styles.scene}
        width={sceneSize.width * pixelsPerPoint}
        height={sceneSize.height * pixelsPerPoint}
      />
      {effects.length > 0 && <CoinMergeOverlay effects={effects} />}
    </>
  )
}

function CoinMergeOverlay({ effects }: { effects: readonly CoinMergeEffect[] }) {
  return effects.map(({ url, centre, diameter, rotation }, index) => (
    <img
      // biome-ignore lint/suspicious/noArrayIndexKey: coins lie where they lie, and go together
      key={index}
      src={url}
      alt=""
      width={diameter}
      height={diameter}
      className={styles.merging}
      style={{ left: centre.x, top: centre.y, '--rotation': `${rotation}rad` } as CSSProperties}
    />
  ))
}
