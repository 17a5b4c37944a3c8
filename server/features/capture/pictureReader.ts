import { answerQuestions } from '../../core/answerQuestions'
import type { Currency } from '../match/currencies'
import { blocksOf } from './listBlocks'
import { type ReadBill, readBills } from './readBills'
import type { Word } from './screenWords'

export interface PictureQuestion {
  path: string
  /** On which the picture was sent. */
  day: string
  currency: Currency
}

interface Line {
  text: string
}
interface LineImage {
  image: { width: number; height: number }
  /** Its corners, from the left above on. */
  box: [x: number, y: number][]
}
interface Part<Given, Found> {
  create(options: object): Promise<{ run(given: Given): Promise<Found[]> }>
}
interface Library {
  Detection: Part<Buffer, LineImage>
  Recognition: Part<LineImage[], Line>
}
interface Picture {
  data: Buffer
  info: { height: number }
}
interface Pictures {
  default: {
    (
      path: string,
    ): {
      metadata(): Promise<{ width: number; height: number }>
      rotate(): {
        resize(size: { width: number }): { png(): { toBuffer(options: object): Promise<Picture> } }
      }
    }
    block(what: { operation: string[] }): void
    unblock(what: { operation: string[] }): void
  }
}

// All of it is optional, so the compiler must not look for it.
const [library, common, pictures]: string[] = ['@gutenye/ocr-node', '@gutenye/ocr-common', 'sharp']
await import(library as string)
// The library in two parts: what the first one finds tells how long the second one will take.
const parts = new URL('models/index.js', import.meta.resolve(common as string))
const { Detection, Recognition } = (await import(parts.href)) as Library
const { default: open } = (await import(pictures as string)) as Pictures

// What phones make. A drawing takes as long as whoever has made it likes.
open.block({ operation: ['VipsForeignLoad'] })
open.unblock({ operation: ['VipsForeignLoadJpeg', 'VipsForeignLoadPng', 'VipsForeignLoadWebp'] })

/** More threads only wait for each other, and take the server's time. */
const options = { onnxOptions: { intraOpNumThreads: 1, interOpNumThreads: 1 } }
const [finder, reader] = await Promise.all([Detection.create(options), Recognition.create(options)])

/** Of a phone's screen: with more, a minus gets lost. */
const phoneWidth = 560
const widest = 1400
/** Points in which text is looked for at once: each takes a hundred bytes. Only very long pictures of small text have more. */
const mostPoints = 6_000_000
/** Of a line of text there. */
const usualHeight = 24

/** The library looks at a height that is a multiple of this. */
const step = 32
const heightOf = ({ height }: Picture['info']) => Math.ceil(height / step) * step
/** Boxes are a little larger than their text, or end just before the edge that cuts through it. */
const edge = 4

/** A small file may hold ever so much. A long screenshot has the height of five or six screens. */
const mostPixels = 30_000_000
const longestShape = 12
/** Of all lines in a row, as high as one of them: ten screens full of payments. */
const longestText = 1250

async function partsOf(path: string, width: number): Promise<(LineImage & { isCut: boolean })[]> {
  const picture = await open(path).rotate().resize({ width }).png().toBuffer({ resolveWithObject: true })
  return (await finder.run(picture.data)).map(({ image, box }) => {
    const ends = box.map(([, y]) => y)
    const isCut = Math.min(...ends) <= edge || Math.max(...ends) >= heightOf(picture.info) - edge
    return { image, box, isCut }
  })
}

async function wordsOf(path: string): Promise<Word[] | null> {
  const { width: across, height: down } = await open(path).metadata()
  const [long, short] = [Math.max(across, down), Math.min(across, down)]
  if (long * short > mostPixels || long > short * longestShape) return null
  const first = await partsOf(path, phoneWidth)
  const heights = first.map(({ image }) => image.height).sort((one, other) => one - other)
  const usual = heights[Math.floor(heights.length / 2)] ?? usualHeight
  // A tablet shows more at once.
  const isSmall = usual < usualHeight * 0.7
  const wide = Math.min((phoneWidth * usualHeight) / usual, widest, Math.sqrt((mostPoints * short) / long))
  const found = isSmall ? await partsOf(path, Math.round(wide)) : first
  const text = found.reduce((length, { image }) => length + image.width / image.height, 0)
  if (text > longestText) return null
  const words: Word[] = []
  for (const part of found) {
    const [line] = await reader.run([part])
    const [across, down] = [part.box.map(([x]) => x), part.box.map(([, y]) => y)]
    const place = { left: Math.min(...across), right: Math.max(...across), isCut: part.isCut }
    if (line) words.push({ text: line.text, ...place, top: Math.min(...down), bottom: Math.max(...down) })
  }
  return words
}

/**
 * A process of its own. Gets a picture, gives the payments that it shows; null when it can't be read. A thousand words in
 * it, which anybody may have drawn, take a while to be put together.
 */
answerQuestions(async ({ path, day, currency }: PictureQuestion): Promise<ReadBill[] | null> => {
  const words = await wordsOf(path).catch(() => null)
  return words && readBills(blocksOf(words), day, currency)
})
