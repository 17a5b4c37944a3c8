import { answerQuestions } from '../../core/answerQuestions'
import type { Currency } from '../match/currencies'
import { cutThrough } from './cutThrough'
import { isColoured } from './isColoured'
import { letterHeight } from './letterHeight'
import { blocksOf } from './listBlocks'
import { unread } from './listRows'
import { hasRoom } from './naming/width'
import { withinSigns } from './naming/withinSigns'
import type { ReadBill } from './ReadBill'
import { readBills } from './readBills'
import type { Word } from './screenWords'
import { strokeBefore } from './strokeBefore'
import { takenOn } from './takenOn'

export interface PictureQuestion {
  path: string
  /** On which the picture was sent, and perhaps at what time. */
  day: string
  currency: Currency
}

interface Line {
  text: string
}
interface Pixels {
  data: Float32Array
  width: number
  height: number
}
interface LineImage {
  image: { width: number; height: number; resize(size: { height: number }): Promise<Pixels> }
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
  info: { width: number; height: number; channels: number }
}
interface Drawing {
  metadata(): Promise<{ width: number; height: number; exif?: Buffer }>
  rotate(): Drawing
  extract(place: { left: number; top: number; width: number; height: number }): Drawing
  resize(size: {
    width?: number
    height?: number
    fit?: string
    position?: string
    background?: string
  }): Drawing
  toColourspace(space: string): Drawing
  ensureAlpha(): Drawing
  png(): Drawing
  raw(): Drawing
  toBuffer(options: { resolveWithObject: true }): Promise<Picture>
}
interface Pictures {
  default: {
    (picture: string | Buffer, options?: { raw: Picture['info'] }): Drawing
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
const phoneWidth = 576
const widest = 1400
/** Points in which text is looked for at once: each takes a hundred bytes. Only very long pictures of small text have more. */
const mostPoints = 6_000_000
/** Of a line of text there. */
const usualHeight = 24

/** The library looks at a width and a height that are multiples of this. */
const step = 32
/** Boxes are a little larger than their text, or end just before the edge that cuts through it. */
const edge = 4
/** Of a line on a screen. Those of a photo are turned by the library. */
const mostSlant = 2

/** A small file may hold ever so much. A long screenshot has the height of five or six screens. */
const mostPixels = 30_000_000
const longestShape = 12
/** Of all lines in a row, as high as one of them: ten screens full of payments. */
const longestText = 1250

type Place = Omit<Word, 'text'> & { beginsWithStroke?: boolean }
type Found = LineImage & { place: Place }

/** Lines are found best in a small picture, but "凑" looks like "凌" there: they are read in one of twice its size. */
async function partsOf(path: string, width: number): Promise<{ found: Found[]; cuts: Place[] }> {
  const drawing = open(path)
    .rotate()
    .resize({ width: width * 2 })
    .toColourspace('srgb')
  const sharp = await drawing.raw().toBuffer({ resolveWithObject: true })
  const height = Math.ceil(sharp.info.height / 2 / step) * step
  const small = open(sharp.data, { raw: sharp.info }).resize({ width, height, fit: 'fill' })
  const { data } = await small.png().toBuffer({ resolveWithObject: true })
  const found = (await finder.run(data)).map(({ image, box }) => {
    const [across, down] = [box.map(([x]) => x), box.map(([, y]) => y)]
    const [left, right] = [Math.min(...across), Math.max(...across)]
    const [top, bottom] = [Math.min(...down), Math.max(...down)]
    const scale = sharp.info.height / height
    const inSharp = { left: left * 2, right: right * 2, top: top * scale, bottom: bottom * scale }
    const letters = letterHeight(sharp, inSharp)
    const stroke = strokeBefore(sharp, inSharp, letters)
    const place = {
      ...{ left, right, top, bottom, isCut: top <= edge || bottom >= height - edge },
      ...(stroke !== undefined && { left: Math.min(left, stroke / 2 - edge / 2), beginsWithStroke: true }),
      letters: letters / scale,
      isColoured: isColoured(sharp, inSharp),
    }
    const isLevel = Math.abs((down[0] ?? 0) - (down[1] ?? 0)) <= mostSlant
    // The letter in a round picture is no line.
    if (!isLevel || image.width < image.height * 1.5) return { image, box, place }
    const resize = levelLine(sharp, place, scale)
    return { image: { width: image.width, height: image.height, resize }, box, place }
  })
  const cuts = [true, false].flatMap((isFirst) => {
    const cut = cutThrough(sharp, isFirst)
    if (!cut) return []
    const [left, right] = [cut.left / 2 - edge, cut.right / 2 + edge]
    const [top, bottom] = [cut.top, cut.bottom].map((y) => (y * height) / sharp.info.height) as [
      number,
      number,
    ]
    return { left, right, top, bottom, isCut: true }
  })
  return { found, cuts }
}

/** As the reader has learned lines: with a little room at both ends, and grey behind those of two signs. */
function levelLine({ data, info }: Picture, place: Place, scale: number): LineImage['image']['resize'] {
  const room = (place.bottom - place.top) / 10
  const left = Math.floor(Math.max(place.left - room, 0) * 2)
  const right = Math.floor(Math.min((place.right + room) * 2, info.width))
  const [top, bottom] = [Math.floor(place.top * scale), Math.floor(place.bottom * scale)]
  const [width, height] = [right - left, bottom - top]
  const onGrey = { width: 320, fit: 'contain', position: 'left', background: 'grey' }
  return async (size) => {
    const line = open(data, { raw: info }).extract({ left, top, width, height })
    const scaled = line.resize({ ...size, ...(width < height * 2.4 && onGrey) }).ensureAlpha()
    const pixels = await scaled.raw().toBuffer({ resolveWithObject: true })
    // From -1 for black to 1 for white, of which the library makes 0 to 1.
    return { ...pixels.info, data: new Float32Array(pixels.data).map((light) => light * 2 - 255) }
  }
}

async function wordsOf(path: string): Promise<Word[] | null> {
  const { width: across, height: down } = await open(path).metadata()
  const [long, short] = [Math.max(across, down), Math.min(across, down)]
  if (long * short > mostPixels || long > short * longestShape) return null
  const first = await partsOf(path, phoneWidth)
  const heights = first.found.map(({ image }) => image.height).sort((one, other) => one - other)
  const usual = heights[Math.floor(heights.length / 2)] ?? usualHeight
  // A tablet shows more at once.
  const isSmall = usual < usualHeight * 0.7
  const wide = Math.min((phoneWidth * usualHeight) / usual, widest, Math.sqrt((mostPoints * short) / long))
  const { found, cuts } = isSmall ? await partsOf(path, Math.floor(wide / step) * step) : first
  const text = found.reduce((length, { image }) => length + image.width / image.height, 0)
  if (text > longestText) return null
  const words: Word[] = []
  // A stroke before a line may have been found alone, too.
  const isBegin = ({ place: one }: Found) =>
    found.some(
      ({ place: { beginsWithStroke, left, top, bottom } }) =>
        beginsWithStroke &&
        one.left > left - edge &&
        one.right < left + (bottom - top) * 1.5 &&
        one.top >= top &&
        one.bottom <= bottom,
    )
  for (const part of found.filter((one) => !isBegin(one))) {
    const [line] = await reader.run([part])
    const { beginsWithStroke, ...place } = part.place
    const text = beginsWithStroke ? line?.text.replace(/^[-–—－一]?(?=\p{Script=Han})/u, '一') : line?.text
    if (text !== undefined) words.push({ text, ...place })
  }
  const isRead = (cut: Place) =>
    words.some(
      ({ right, top, bottom }) => right > cut.left && top < cut.bottom - edge && bottom > cut.top + edge,
    )
  return [...words, ...cuts.flatMap((cut) => (isRead(cut) ? [] : { text: unread, ...cut }))]
}

/**
 * A process of its own. Gets a picture, gives the payments that it shows; null when it can't be read. A thousand words in
 * it, which anybody may have drawn, take a while to be put together.
 */
answerQuestions(async ({ path, day, currency }: PictureQuestion): Promise<ReadBill[] | null> => {
  const words = await wordsOf(path).catch(() => null)
  if (!words) return null
  const { exif } = await open(path).metadata()
  const texts = words.map(({ text }) => text)
  const bills = readBills(blocksOf(words), takenOn(exif, day, texts), currency)
  // Of own money the whole name tells what became of it.
  const isWhole = ({ what, name }: ReadBill) => what === 'moved' && hasRoom(name)
  return bills.map((bill) => (isWhole(bill) ? bill : { ...bill, name: withinSigns(bill.name) }))
})
