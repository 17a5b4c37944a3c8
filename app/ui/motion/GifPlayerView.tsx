import { useEffect, useRef } from 'react'
import { getLogger } from '../../core/log'
import { gifFrames } from './gifFrames'

interface Props {
  /** A file of the app. */
  source: string
  width: number
  height: number
  repeat?: boolean
  /** After the last frame, and at once when the picture can't be played. */
  onEnd?(): void
}

/** Plays an animated picture from its first frame, once unless told otherwise. */
export function GifPlayerView({ source, width, height, repeat = false, onEnd }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const end = useRef(onEnd)
  useEffect(() => {
    end.current = onEnd
  })
  useEffect(() => {
    let isPlaying = true
    const play = async () => {
      const frames = await gifFrames(source)
      do {
        for (const { picture, duration } of frames) {
          if (!isPlaying) return
          draw(canvas.current, picture)
          await new Promise((next) => setTimeout(next, duration))
        }
      } while (repeat && isPlaying && frames.length > 0)
    }
    play()
      .catch((error) => getLogger('GifPlayer').warning(`"${source}" doesn't play: ${error}`, error))
      .then(() => isPlaying && end.current?.())
    return () => {
      isPlaying = false
    }
  }, [source, repeat])
  return <canvas ref={canvas} style={{ width, height }} aria-hidden />
}

function draw(canvas: HTMLCanvasElement | null, picture: ImageBitmap): void {
  if (!canvas) return
  // Setting the size also wipes the frame before.
  canvas.width = picture.width
  canvas.height = picture.height
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
}
