import { useEffect, useRef } from 'react'
import { isMotionReduced } from '../../../ui/motion/isMotionReduced'
import { useObservable } from '../../../ui/useObservable'
import type { ActionQueue } from './ActionQueue'
import { Puppet } from './Puppet'
import type { SkeletonController } from './SkeletonController'

interface Props {
  queue: ActionQueue
  width: number
  height: number
}

/** The figure of a queue. It loads when it is first shown, and stands still while it isn't seen. */
export function ButlerSkeletonView({ queue, width, height }: Props) {
  const controller = useObservable(queue.skeletonController)
  const isVisible = useObservable(queue.isVisible)
  const drawing = useRef<SVGSVGElement>(null)
  useEffect(() => void queue.showFigure(), [queue])
  useEffect(() => {
    if (controller && drawing.current) return play(controller, new Puppet(drawing.current))
  }, [controller])
  if (!controller) return null
  const { Drawing } = controller.figure
  return (
    <svg
      ref={drawing}
      viewBox="0 0 200 360"
      width={width}
      height={height}
      preserveAspectRatio="xMidYMid slice"
      overflow="visible"
      opacity={isVisible ? 1 : 0}
      aria-hidden
    >
      <Drawing />
    </svg>
  )
}

/** seconds; after a pause, as when the phone slept, it goes on where it was */
const longestFrame = 0.25
/** seconds from one movement to the next */
const glide = 0.25
/** ms; who breathes for hours needs fewer pictures than who jumps */
const calmFrame = 30

function play(controller: SkeletonController, puppet: Puppet): () => void {
  const isStill = isMotionReduced()
  let shown = controller.playing
  let last = performance.now()
  let frame = 0
  const draw = (now: number) => {
    frame = requestAnimationFrame(draw)
    if (controller.playing?.isLoop && now - last < calmFrame) return
    controller.advance(Math.min(longestFrame, Math.max(0, now - last) / 1000))
    last = now
    const { playing } = controller
    if (playing !== shown) puppet.leavePose()
    shown = playing
    if (playing) {
      const { second, isLoop, movement } = playing
      if (isStill) puppet.take(movement.poseAt(movement.stillAt))
      else puppet.take(movement.poseAt(isLoop ? second % movement.seconds : second), second / glide)
    }
  }
  draw(last)
  return () => cancelAnimationFrame(frame)
}
