import { closeSync, openSync, readSync } from 'node:fs'

/** Bytes from a place on, fewer at the end of the file. */
type Read = (at: number, length: number) => Buffer

/** Of a file before what tells the size of its picture. Cameras write some; whoever writes thousands hides something. */
const mostBlocks = 1000
const hidden = Number.POSITIVE_INFINITY
const longestMeta = 1024 * 1024

/** How often a JPEG may draw over all of itself. Progressive ones do so some ten times, and each takes as long as a picture. */
const mostScans = 30
/** Bytes of one that does, and of what is looked through at once. */
const [longestInScans, pieceOfScans] = [32 * 1024 * 1024, 1024 * 1024]

/** What phones show as a picture, by how the file begins. */
const formats: [begin: RegExp, pixels: (read: Read) => number][] = [
  [/^\x89PNG.{8}IHDR/s, (read) => read(16, 4).readUInt32BE() * read(20, 4).readUInt32BE()],
  // Apple's own kind, which no other phone shows, begins otherwise.
  [/^\x89PNG/, () => hidden],
  [/^\xff\xd8\xff/, pixelsOfJpeg],
  [/^GIF8/, pixelsOfGif],
  [/^RIFF.{4}WEBPVP8X/s, (read) => (read(24, 3).readUIntLE(0, 3) + 1) * (read(27, 3).readUIntLE(0, 3) + 1)],
  [/^RIFF.{4}WEBPVP8L/s, (read) => pixelsOfLossless(read(21, 4).readUInt32LE())],
  [
    /^RIFF.{4}WEBPVP8 /s,
    (read) => (read(26, 2).readUInt16LE() & 16_383) * (read(28, 2).readUInt16LE() & 16_383),
  ],
  [/^BM/, pixelsOfBitmap],
  [/^.{4}ftyp/s, pixelsOfParts],
  // JPEG XL and JPEG 2000, which some browsers show and no phone takes photos in.
  [/^(\xff\n|\xffO\xffQ|\0{3}\f(JXL|jP ) )/, () => hidden],
  // Called a video or a recording, it has players call whatever servers it names.
  [/^(\xef\xbb\xbf)?\s*#EXTM3U/, () => hidden],
]

/** A small file may hold a picture that takes all memory of whoever is shown it. 0 for other files. */
export function pixelsOf(path: string): number {
  const file = openSync(path, 'r')
  const read: Read = (at, length) => {
    const bytes = Buffer.alloc(length)
    return bytes.subarray(0, readSync(file, bytes, 0, length, at))
  }
  try {
    const begin = read(0, 120).toString('latin1')
    return formats.find(([mark]) => mark.test(begin))?.[1](read) ?? 0
  } catch (error) {
    // It ends before it tells: nobody can show it.
    if (error instanceof RangeError) return 0
    throw error
  } finally {
    closeSync(file)
  }
}

const pixelsOfLossless = (sides: number) => ((sides & 16_383) + 1) * (((sides >>> 14) & 16_383) + 1)

/** Old ones have shorter sides; those of others are below 0 where it stands upside down. */
function pixelsOfBitmap(read: Read): number {
  const isOld = read(14, 4).readUInt32LE() === 12
  if (isOld) return read(18, 2).readUInt16LE() * read(20, 2).readUInt16LE()
  return Math.abs(read(18, 4).readInt32LE() * read(22, 4).readInt32LE())
}

/** Marks without a block. */
const isAlone = (mark: number) => mark === 1 || (mark >= 0xd0 && mark <= 0xd9)

/** Each block has a mark behind bytes of 255, and most their length. Between them may stand anything else. */
function pixelsOfJpeg(read: Read): number {
  let at = 2
  let [pixels, parts, isSimple] = [0, 0, false]
  for (let blocks = 0; blocks < mostBlocks; blocks += 1) {
    const some = read(at, 64)
    if (some.length < 2) return pixels
    const place = some.findIndex((byte, index) => byte !== 0 && byte !== 255 && some[index - 1] === 255)
    const mark = some[place] ?? 0
    at += place < 0 ? some.length - 1 : place + 1
    const isFrame = mark >= 0xc0 && mark <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(mark)
    if (isFrame) {
      pixels = Math.max(pixels, read(at + 3, 2).readUInt16BE() * read(at + 5, 2).readUInt16BE())
      parts = read(at + 7, 1).readUInt8()
      isSimple = mark <= 0xc1
    }
    if (mark === 0xda && parts > 0) {
      const isAllAtOnce = isSimple && read(at + 2, 1).readUInt8() === parts
      return isAllAtOnce || hasFewScans(read, at - 2) ? pixels : hidden
    }
    if (place >= 0 && !isAlone(mark)) at += read(at, 2).readUInt16BE()
  }
  return hidden
}

/** From the first one on until the picture ends: behind it phones may write a video. */
function hasFewScans(read: Read, first: number): boolean {
  let [scans, blocks, before, next] = [0, 0, 0, first]
  for (let at = first; at < longestInScans; at += pieceOfScans) {
    const piece = read(at, pieceOfScans)
    for (; next < at + piece.length; next += 1) {
      const mark = before === 255 ? piece[next - at] : 0
      before = piece[next - at] ?? 0
      if (mark === 0xd9) return true
      if (!mark || mark === 255 || isAlone(mark)) continue
      blocks += 1
      if (mark === 0xda) scans += 1
      if (scans > mostScans || blocks > mostBlocks) return false
      const length = read(next + 1, 2)
      if (length.length < 2) return true
      next += length.readUInt16BE()
    }
    if (piece.length < pieceOfScans) return true
  }
  return false
}

/** The first frame may be larger than the screen that stands above it. */
function pixelsOfGif(read: Read): number {
  const [width, height] = [read(6, 2).readUInt16LE(), read(8, 2).readUInt16LE()]
  const colors = read(10, 1).readUInt8()
  let at = 13 + (colors > 127 ? 6 << (colors & 7) : 0)
  for (let blocks = 0; blocks < mostBlocks; blocks += 1) {
    const kind = read(at, 1).readUInt8()
    if (kind === 0x2c) {
      const [left, top, across, down] = [1, 3, 5, 7].map((place) => read(at + place, 2).readUInt16LE())
      return Math.max(width, (left ?? 0) + (across ?? 0)) * Math.max(height, (top ?? 0) + (down ?? 0))
    }
    if (kind !== 0x21) return width * height
    at += 2
    for (let length = 1; length > 0 && blocks < mostBlocks; blocks += 1) {
      length = read(at, 1).readUInt8()
      at += length + 1
    }
  }
  return hidden
}

/** AVIF and HEIC, among videos that begin alike. Of a picture in parts the whole one is the largest. */
function pixelsOfParts(read: Read): number {
  let at = lengthOfPart(read, 0)
  if (at < 8) return hidden
  const brands = read(0, Math.min(at, longestMeta)).toString('latin1')
  if (!/avi[fs]|hei[cmsx]|mif1/.test(brands)) return 0
  if (brands.includes('avis')) return hidden
  for (let blocks = 0; blocks < mostBlocks; blocks += 1) {
    const [length, kind] = [lengthOfPart(read, at), read(at + 4, 4).toString('latin1')]
    if (length < 8 || (kind === 'meta' && length > longestMeta)) return hidden
    if (kind === 'meta') {
      const meta = read(at, length)
      let most = 0
      const isWhole = (place: number) => place >= 0 && place + 16 <= meta.length
      for (let place = meta.indexOf('ispe'); isWhole(place); place = meta.indexOf('ispe', place + 4))
        most = Math.max(most, meta.readUInt32BE(place + 8) * meta.readUInt32BE(place + 12))
      return most
    }
    at += length
  }
  return hidden
}

/** Long ones say 1, and their length behind their kind. */
function lengthOfPart(read: Read, at: number): number {
  const length = read(at, 4).readUInt32BE()
  return length === 1 ? Number(read(at + 8, 8).readBigUInt64BE()) : length
}
