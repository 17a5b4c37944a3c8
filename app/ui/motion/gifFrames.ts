import { single } from '../../core/single'
import { isHttpUrl } from '../pictures'

interface GifFrame {
  picture: ImageBitmap
  /** ms */
  duration: number
}

const cache = single(() => new Map<string, Promise<GifFrame[]>>())

/** The frames of an animated picture of the app. Each picture is taken apart once. */
export function gifFrames(source: string): Promise<GifFrame[]> {
  const known = cache().get(source)
  if (known) return known
  const frames = decode(source)
  cache().set(source, frames)
  frames.catch(() => cache().delete(source))
  return frames
}

async function decode(source: string): Promise<GifFrame[]> {
  if (isHttpUrl(source)) throw new Error('暂时不支持，远程 Gif 加载~~~')
  const file = await (await fetch(source)).blob()
  const decoder = new ImageDecoder({ data: await file.arrayBuffer(), type: file.type })
  await decoder.tracks.ready
  const frames: GifFrame[] = []
  for (let frameIndex = 0; frameIndex < (decoder.tracks.selectedTrack?.frameCount ?? 0); frameIndex += 1) {
    const { image } = await decoder.decode({ frameIndex })
    frames.push({ picture: await createImageBitmap(image), duration: (image.duration ?? 100_000) / 1000 })
    image.close()
  }
  decoder.close()
  return frames
}
