import { useEffect, useRef } from 'react'
import { getLogger } from '../../core/log'
import { showOverlay } from '../overlay'
import styles from './OneShotLottieDialog.module.css'
import { type AnimationName, playAnimation } from './playAnimation'

/** Plays a drawn animation once, above everything. Completes when it is over. */
export function showOneShotLottieDialog(name: AnimationName): Promise<void> {
  return showOverlay<void>((close) => <OneShotLottieDialog name={name} close={close} />, {
    maskDismiss: false,
    backDismiss: false,
  })
}

function OneShotLottieDialog({ name, close }: { name: AnimationName; close(): void }) {
  const stage = useRef<HTMLDivElement>(null)
  const end = useRef(close)
  useEffect(() => {
    let isShown = true
    const playing = playAnimation(name, () => (isShown ? stage.current : null))
    playing
      .then((animation) => animation?.addEventListener('complete', () => end.current()))
      .catch((error) => {
        getLogger('OneShotLottieDialog').warning(`"${name}" doesn't play: ${error}`, error)
        end.current()
      })
    return () => {
      isShown = false
      playing.then((animation) => animation?.destroy()).catch(() => {})
    }
  }, [name])
  return <div ref={stage} className={styles.stage} />
}
