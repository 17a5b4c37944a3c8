import { closeSync, fstatSync, openSync, readSync } from 'node:fs'
import { join } from 'node:path'
import type { Call, Services } from '../../core/Api'
import type { Stored } from '../../core/addresses'
import { isObjectKey, isOfReport, keyOf } from './store'

/** Bytes, and points: as many as the app draws on a canvas. Each takes four bytes of a phone's memory. */
const most = { bytes: 5 * 1024 * 1024, points: 4096 * 4096 }
/** Bytes that tell the size of a picture, if the app has made it. */
const beginning = 64 * 1024

/**
 * For faces and covers, which open on the partner's phone without a question: of what people have uploaded only what the
 * app makes of their photos. A file of some kilobytes may need more memory than a phone has.
 */
export const lightPictures =
  ({ filesFolder }: Pick<Services, 'filesFolder'>) =>
  ({ stored }: Pick<Call<unknown, unknown>, 'stored'>): Stored =>
  (address, ...kept) => {
    const path = stored(address, ...kept)
    if (!path.startsWith('/files/') || kept.includes(path)) return path
    const key = keyOf(path)
    return isObjectKey(key) && !isOfReport(key) && isLight(join(filesFolder, key)) ? path : ''
  }

function isLight(path: string): boolean {
  let file: number
  try {
    file = openSync(path, 'r')
  } catch {
    return false
  }
  try {
    const start = Buffer.alloc(beginning)
    readSync(file, start)
    return fstatSync(file).size <= most.bytes && pointsOf(start) <= most.points
  } catch {
    return false
  } finally {
    closeSync(file)
  }
}

const [png, jpeg] = [0x89504e47, 0xffd8]

/** Of a PNG or JPEG. Fails or is endless for anything else. */
function pointsOf(picture: Buffer): number {
  if (picture.readUInt32BE(0) === png) return picture.readUInt32BE(16) * picture.readUInt32BE(20)
  if (picture.readUInt16BE(0) !== jpeg) return Number.POSITIVE_INFINITY
  // Segments, each with its mark and length. The size stands in the first "start of frame".
  for (let at = 2; ; at += 2 + picture.readUInt16BE(at + 2)) {
    const mark = picture.readUInt16BE(at)
    if (mark < 0xffc0 || mark === 0xffff) return Number.POSITIVE_INFINITY
    const isFrame = mark <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(mark)
    if (isFrame) return picture.readUInt16BE(at + 5) * picture.readUInt16BE(at + 7)
  }
}
