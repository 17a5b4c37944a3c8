import { createHash, randomUUID } from 'node:crypto'
import { createWriteStream, readdirSync, rmSync } from 'node:fs'
import { link, mkdir, readdir, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import type { Services } from '../../core/Api'
import { withNeighbours } from '../../core/addressOf'
import { countAttempt, hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import { isFillingUp, requireDisk } from '../../core/disk'
import { mostPieces } from '../../core/requestBody'
import { othersFirst } from '../../core/Turns'
import { lastingNameOf } from '../account/store'
import { pixelsOf } from './pictureSize'
import { StorageRefusal } from './StorageRefusal'

export const largestFile = 200 * 1024 * 1024

/** Of a picture: what the best cameras of phones make. Each takes some bytes of the memory of whoever sees it. */
const mostPixels = 70_000_000

/** Bytes that a file system takes. */
const longestName = 255

/** Where the app and the server put what somebody sends: in a folder with the person's id, one for each of these. */
const folders = [
  'voice',
  'mx_sop/fenmo',
  ...['audio', 'image', 'other', 'video', 'zip'].flatMap((kind) => [`fenmo/${kind}`, `fenmo/${kind}/avatar`]),
]

const foldersOf = (userId: number) => folders.map((folder) => `${folder}/${userId}`)

/** People store files in their own folders only. */
export const isOwnKey = (key: string, userId: number) =>
  isObjectKey(key) && foldersOf(userId).includes(dirname(key))

/** Only the server writes them. Who takes one back mustn't put anything else in its place, as where it was a face. */
export const isRecording = (key: string) => key.startsWith('voice/')

/** They may get other names at a start of the server, and anything can be put in their place then. */
export const isOfReport = (key: string) => key.startsWith('mx_sop/')

/** A key names one place below the folder of the files, and nothing hidden there. */
export function isObjectKey(key: string): boolean {
  const isName = (part: string) =>
    /^[^.\\%\p{Cc}][^\\%\p{Cc}]*$/u.test(part) && Buffer.byteLength(part) <= longestName
  return key.length <= 850 && key.split('/').every(isName)
}

const files = '/files/'

/** Of a file that lies here, by its stored address; nothing for any other. */
export function keyOf(address: string): string {
  try {
    return address.startsWith(files) ? decodeURIComponent(address.slice(files.length)) : ''
  } catch {
    return ''
  }
}

/** Each file also takes blocks and an entry: as if it were that large, so that nobody stores more than 2,048 a day. */
export const leastCounted = 512 * 1024

/** Bytes of one file. */
const mostAtOnce = 512 * 1024

interface Sender {
  userId: number
  address: string | null
}

/**
 * Counts towards what somebody may store in a day, and all at the same address, or fails with the refusal where nothing is
 * left. While others have used up what there is for all, each person may still store a little.
 */
export async function countUpload(
  { db, filesFolder }: Pick<Services, 'db' | 'filesFolder'>,
  { userId, address }: Sender,
  size: number,
  refusal: Error,
): Promise<void> {
  const counted = Math.max(size, leastCounted)
  await db.transaction().execute(async (change) => {
    const person = await lastingNameOf(change, userId)
    await countAttempt(change, 'upload', person, refusal, counted)
    const ofAddress = ['upload-from-address', withNeighbours(address ?? '')] as const
    const hasRoom = !isFillingUp(filesFolder) && (!address || (await hasAttemptsLeft(change, ...ofAddress)))
    if (!hasRoom) await countAttempt(change, 'few-uploads', person, refusal, counted)
    else if (address) await recordAttempt(change, ...ofAddress, counted)
  })
}

/** What somebody has stored. */
export async function keysOf(folder: string, userId: number): Promise<string[]> {
  const names = foldersOf(userId).map(async (own) =>
    (await readdir(join(folder, own)).catch(() => [])).map((name) => `${own}/${name}`),
  )
  return (await Promise.all(names)).flat()
}

export async function removeObject(folder: string, key: string): Promise<void> {
  await rm(join(folder, key), { recursive: true, force: true })
}

/** What was on its way when the server was cut off. */
export function removeHalfFiles(folder: string): void {
  for (const name of readdirSync(folder)) if (name.startsWith('.')) rmSync(join(folder, name))
}

/**
 * Stores a file once and for good: it appears whole, or not at all. Gives the hash of its content.
 * `takeRoom` hears how much has come so far, and may refuse more; `confirm` may refuse all of it before it appears.
 */
export async function storeObject(
  folder: string,
  key: string,
  content: ReadableStream,
  takeRoom?: (size: number) => Promise<void>,
  confirm?: () => Promise<void>,
): Promise<string> {
  const arriving = join(folder, `.${randomUUID()}`)
  const hash = createHash('md5')
  let [size, count, taken] = [0, 0, 0]
  const source = Readable.fromWeb(content, { highWaterMark: mostAtOnce })
  try {
    await pipeline(
      source,
      async function* (pieces: AsyncIterable<Uint8Array>) {
        for await (const piece of pieces) {
          size += piece.length
          count += 1
          if (count > mostPieces(size)) throw new StorageRefusal(400, 'IncompleteBody')
          if (size > largestFile) throw new StorageRefusal(400, 'EntityTooLarge')
          // Hundreds of files may be on their way. Where a turn takes long, the next one is for all that has come meanwhile.
          if (size > taken) {
            await othersFirst()
            requireDisk(folder)
            taken = size + source.readableLength
          }
          await takeRoom?.(size)
          hash.update(piece)
          yield piece
        }
      },
      createWriteStream(arriving, { highWaterMark: mostAtOnce }),
    )
    // Those of many may end at the same moment, and a long one takes a tenth of a second to look through.
    await othersFirst()
    if (pixelsOf(arriving) > mostPixels) throw new StorageRefusal(400, 'ImageResolutionExceed')
    await confirm?.()
    await putInPlace(arriving, join(folder, key))
  } finally {
    await rm(arriving, { force: true })
  }
  return hash.digest('hex')
}

async function putInPlace(arriving: string, place: string): Promise<void> {
  try {
    await mkdir(dirname(place), { recursive: true })
    await link(arriving, place)
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    // A file may also stand where the key wants a folder.
    if (code === 'EEXIST' || code === 'ENOTDIR') throw new StorageRefusal(409, 'PathConflict')
    throw error
  }
}
