import { useEffect, useRef } from 'react'
import { getLogger } from '../../core/log'
import { showOverlay } from '../overlay'
import styles from './OneShotLottieDialog.module.css'

/** Player and drawings come when one is first shown. */
const animations = {
  coin: () => import('./animations/coin_dialog.json'),
  redPacket: () => import('./animations/red_packet_dialog.json'),
}
type AnimationName = keyof typeof animations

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
    let destroy: (() => void) | null = null
    let isShown = true
    const play = async () => {
      const [{ default: player }, { default: drawing }] = await Promise.all([
        import('lottie-web/build/player/lottie_light'),
        animations[name](),
      ])
      if (!isShown || !stage.current) return
      const animation = player.loadAnimation({
        container: stage.current,
        loop: false,
        // The player writes into what it is given.
        animationData: structuredClone(drawing),
      })
      animation.addEventListener('complete', () => end.current())
      destroy = () => animation.destroy()
    }
    play().catch((error) => {
      getLogger('OneShotLottieDialog').warning(`"${name}" doesn't play: ${error}`, error)
      end.current()
    })
    return () => {
      isShown = false
      destroy?.()
    }
  }, [name])
  return <div ref={stage} className={styles.stage} />
}
