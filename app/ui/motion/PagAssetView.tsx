import type { AnimationItem } from 'lottie-web'
import { useEffect, useEffectEvent, useRef } from 'react'
import { getLogger } from '../../core/log'
import { isMotionReduced } from './isMotionReduced'
import { type AnimationName, playAnimation } from './playAnimation'

export interface AnimationPlayer {
  /** From the beginning. */
  start(): void
}

interface Props {
  name: AnimationName
  width: number
  height: number
  /** How often it plays; -1 is without end. */
  repeat?: number
  /** Nothing moves until the player is told to start. */
  onCreated(player: AnimationPlayer): void
  onStart?(): void
  onRepeat?(): void
  onEnd?(): void
  onCancel?(): void
}

/** A drawn animation inside a page. Who wants no motion sees its middle, standing still. */
export function PagAssetView({ name, width, height, repeat = 1, ...handlers }: Props) {
  const stage = useRef<HTMLDivElement>(null)
  const created = useEffectEvent((player: AnimationPlayer) => handlers.onCreated(player))
  const tell = useEffectEvent((event: 'onStart' | 'onRepeat' | 'onEnd' | 'onCancel') => handlers[event]?.())
  useEffect(() => {
    let isShown = true
    let isPlaying = false
    const follow = (animation: AnimationItem | null) => {
      if (!animation || !isShown) return
      animation.addEventListener('loopComplete', () => tell('onRepeat'))
      animation.addEventListener('complete', () => {
        isPlaying = false
        tell('onEnd')
      })
      const start = () => {
        isPlaying = true
        tell('onStart')
        if (isMotionReduced()) animation.goToAndStop(animation.totalFrames / 2, true)
        else animation.goToAndPlay(0, true)
      }
      created({ start })
    }
    const playing = playAnimation(name, () => (isShown ? stage.current : null), { repeat, autoplay: false })
    playing
      .then(follow)
      .catch((error) => getLogger('PagAssetView').warning(`"${name}" doesn't play: ${error}`, error))
    return () => {
      isShown = false
      if (isPlaying) tell('onCancel')
      playing.then((animation) => animation?.destroy()).catch(() => {})
    }
  }, [name, repeat])
  return <div ref={stage} style={{ width, height }} aria-hidden />
}
