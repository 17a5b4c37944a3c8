import { closeSync, fstatSync, openSync, readSync } from 'node:fs'
import { join } from 'node:path'
import type { Call, Services } from '../../core/Api'
import type { Stored } from '../../core/addresses'
import { pixelsOf } from './pictureSize'
import { isObjectKey, isOfReport, keyOf } from './store'

/** Bytes, and points: the app sends 1200 by 1200 at most. Each takes four bytes of a phone's memory. */
const most = { bytes: 5 * 1024 * 1024, points: 2048 * 2048 }
/** Bytes that tell whether the app may have made a picture. */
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
    return fstatSync(file).size <= most.bytes && isPhoto(start) && pixelsOf(path) <= most.points
  } catch {
    return false
  } finally {
    closeSync(file)
  }
}

const [png, jpeg] = [0x89504e47, 0xffd8ff]

/** What moves keeps the phones busy of all who see it. Fails where a PNG doesn't tell that soon. */
function isPhoto(start: Buffer): boolean {
  if (start.readUInt32BE(0) !== png) return start.readUIntBE(0, 3) === jpeg
  // Parts, each with its length and its name. That it moves stands before the picture.
  for (let at = 8; ; at += 12 + start.readUInt32BE(at)) {
    const name = start.toString('latin1', at + 4, at + 8)
    if (name === 'IDAT' || name === 'acTL') return name === 'IDAT'
  }
}
