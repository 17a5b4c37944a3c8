import { useEffect, useRef } from 'react'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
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
      style={{ transition: 'opacity 10ms' }}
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
/** ms between two pictures of a loop: of somebody who moves, and of somebody who only breathes, for hours */
const livelyFrame = 30
const calmFrame = 120
/** points a second */
const livelySpeed = 12

/** Stands still while the app is in the background. */
function play(controller: SkeletonController, puppet: Puppet): () => void {
  const isStill = isMotionReduced()
  const { isForeground } = appLifecycleTracker()
  let shown = controller.playing
  let last = performance.now()
  let [frame, pause] = [0, 0]
  const draw = (now: number) => {
    const seconds = Math.min(longestFrame, Math.max(0, now - last) / 1000)
    controller.advance(seconds)
    last = now
    const { playing } = controller
    if (playing !== shown) puppet.leavePose()
    shown = playing
    let moved = 0
    if (playing) {
      const { second, isLoop, movement } = playing
      if (isStill) puppet.take(movement.poseAt(movement.stillAt))
      else moved = puppet.take(movement.poseAt(isLoop ? second % movement.seconds : second), second / glide)
    }
    // Asking for a frame costs as much as drawing one: between the pictures of a loop nothing is asked for.
    if (playing && !playing.isLoop) frame = requestAnimationFrame(draw)
    else
      pause = window.setTimeout(
        () => draw(performance.now()),
        moved > livelySpeed * seconds ? livelyFrame : calmFrame,
      )
  }
  const stop = () => {
    cancelAnimationFrame(frame)
    clearTimeout(pause)
  }
  const follow = () => {
    stop()
    last = performance.now()
    if (isForeground.value) draw(last)
  }
  const end = isForeground.subscribe(follow)
  follow()
  return () => {
    end()
    stop()
  }
}
