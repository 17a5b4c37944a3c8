import { useEffect, useRef } from 'react'
import { getLogger } from '../../core/log'
import { pause } from '../../core/pause'
import { gifFrames } from './gifFrames'
import { isMotionReduced } from './isMotionReduced'

interface Props {
  /** A file of the app. */
  source: string
  width: number
  height: number
  repeat?: boolean
  /** Rests on its first picture until then. */
  isStarted?: boolean
  /** After the last frame, and at once when the picture can't be played. */
  onEnd?(): void
}

/** Plays an animated picture from its first frame, once unless told otherwise. */
export function GifPlayerView({ source, width, height, repeat = false, isStarted = true, onEnd }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const end = useRef(onEnd)
  /** The next frame. A page that was covered goes on where it was; what has played stays played. */
  const next = useRef({ source, frame: 0 })
  useEffect(() => {
    end.current = onEnd
  })
  useEffect(() => {
    let isPlaying = true
    if (next.current.source !== source) next.current = { source, frame: 0 }
    const place = next.current
    const play = async () => {
      const frames = await gifFrames(source)
      if (!isStarted) return draw(canvas.current, frames[0]?.picture)
      const isEndless = repeat && !isMotionReduced()
      for (; isPlaying; place.frame += 1) {
        const frame = frames[isEndless ? place.frame % frames.length : place.frame]
        if (!frame) return
        draw(canvas.current, frame.picture)
        await pause(frame.duration)
      }
    }
    if (place.frame < Number.POSITIVE_INFINITY)
      play()
        .catch((error) => getLogger('GifPlayer').warning(`"${source}" doesn't play: ${error}`, error))
        .then(() => {
          if (!isPlaying || !isStarted) return
          place.frame = Number.POSITIVE_INFINITY
          end.current?.()
        })
    return () => {
      isPlaying = false
    }
  }, [source, repeat, isStarted])
  return <canvas ref={canvas} style={{ width, height }} aria-hidden />
}

function draw(canvas: HTMLCanvasElement | null, picture: ImageBitmap | undefined): void {
  if (!canvas || !picture) return
  // Setting the size also wipes the frame before.
  canvas.width = picture.width
  canvas.height = picture.height
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
}
