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
}

/** Plays an animated picture from its first frame, once unless told otherwise. */
export function GifPlayerView(props: Props) {
  // Safari can't take it apart before 27.3, but plays it by itself.
  return 'ImageDecoder' in window ? (
    <FramePlayer {...props} />
  ) : (
    <img src={props.source} alt="" width={props.width} height={props.height} />
  )
}

function FramePlayer({ source, width, height, repeat = false }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  /** The next frame. A page that was covered goes on where it was; what has played stays played. */
  const next = useRef({ source, frame: 0 })
  useEffect(() => {
    let isPlaying = true
    if (next.current.source !== source) next.current = { source, frame: 0 }
    const place = next.current
    const play = async () => {
      const frames = await gifFrames(source)
      const isEndless = repeat && !isMotionReduced()
      for (; isPlaying; place.frame += 1) {
        const frame = frames[isEndless ? place.frame % frames.length : place.frame]
        if (!frame) return
        draw(canvas.current, frame.picture)
        await pause(frame.duration)
      }
    }
    play().catch((error) => getLogger('GifPlayer').warning(`"${source}" doesn't play: ${error}`, error))
    return () => {
      isPlaying = false
    }
  }, [source, repeat])
  return <canvas ref={canvas} style={{ width, height }} aria-hidden />
}

function draw(canvas: HTMLCanvasElement | null, picture: ImageBitmap | undefined): void {
  if (!canvas || !picture) return
  // Setting the size also wipes the frame before.
  canvas.width = picture.width
  canvas.height = picture.height
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
}
