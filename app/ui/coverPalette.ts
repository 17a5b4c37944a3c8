import { useEffect, useState } from 'react'
import { getLogger } from '../core/log'
import { single } from '../core/single'

export interface CoverPalette {
  /** The colour of most of the picture, as in a style sheet; none when it can be seen through. */
  dominantColour: string | null
  /** It takes dark texts. */
  isLight: boolean
}

type Colour = [red: number, green: number, blue: number]

const width = 200
const height = 158
const patience = 15_000
const mostKept = 20

/** The pictures that were asked for last stand last. */
const cache = single(() => new Map<string, Promise<CoverPalette>>())

/** Tells how to write on a picture that anybody may have chosen. */
export function coverPalette(address: string): Promise<CoverPalette> {
  const kept = cache()
  const palette = kept.get(address) ?? readPalette(address)
  kept.delete(address)
  kept.set(address, palette)
  const [oldest] = kept.keys()
  if (kept.size > mostKept && oldest !== undefined) kept.delete(oldest)
  palette.catch(() => kept.get(address) === palette && kept.delete(address))
  return palette
}

async function readPalette(address: string): Promise<CoverPalette> {
  const picture = new Image(width, height)
  picture.src = address
  const late = new Promise((_, fail) => {
    setTimeout(() => fail(new Error(`Timeout occurred trying to load from ${address}`)), patience)
  })
  await Promise.race([picture.decode(), late])
  const canvas = new OffscreenCanvas(width, height).getContext('2d')
  canvas?.drawImage(picture, 0, 0, width, height)
  // Its middle: at the edges lie sky and ground.
  const pixels = canvas?.getImageData(0, height / 4, width, height / 2).data
  if (!pixels) throw new Error('Failed to encode the image.')
  return paletteOf(pixels)
}

/** Of pixels in red, green, blue and opacity. */
export function paletteOf(pixels: Uint8ClampedArray): CoverPalette {
  const colour = dominantColour(pixels)
  return { dominantColour: colour && `rgb(${colour.join(' ')})`, isLight: !colour || takesDarkText(colour) }
}

/** Colours that hardly differ count as one. */
function dominantColour(pixels: Uint8ClampedArray): Colour | null {
  const groups = new Map<number, { count: number; sum: Colour }>()
  for (let at = 0; at < pixels.length; at += 4) {
    const [red = 0, green = 0, blue = 0, opacity = 0] = pixels.subarray(at, at + 4)
    if (opacity < 128) continue
    const key = ((red >> 5) << 6) | ((green >> 5) << 3) | (blue >> 5)
    const { count, sum } = groups.get(key) ?? { count: 0, sum: [0, 0, 0] }
    groups.set(key, { count: count + 1, sum: [sum[0] + red, sum[1] + green, sum[2] + blue] })
  }
  const [largest] = [...groups.values()].sort((one, other) => other.count - one.count)
  return largest ? (largest.sum.map((part) => Math.round(part / largest.count)) as Colour) : null
}

/** White letters of a title stand out by three to one at least, or they are hard to read. */
function takesDarkText(colour: Colour): boolean {
  const [red, green, blue] = colour.map((part) => {
    const share = part / 255
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  }) as Colour
  const brightness = 0.2126 * red + 0.7152 * green + 0.0722 * blue
  return 1.05 / (brightness + 0.05) < 3
}

/** None until the picture has come. When another one doesn't come, the palette stays as it was. */
export function useCoverPalette(address: string): CoverPalette | null {
  const [palette, setPalette] = useState<CoverPalette | null>(null)
  useEffect(() => {
    if (!address) return
    let isShown = true
    coverPalette(address).then(
      (palette) => isShown && setPalette(palette),
      (error) => getLogger('CoverPalette').severe(`_generatePalette error =>${error}`, error),
    )
    return () => {
      isShown = false
    }
  }, [address])
  return palette
}
