import { createHash, randomUUID } from 'node:crypto'
import { createWriteStream, readdirSync, rmSync } from 'node:fs'
import { link, mkdir, readdir, rm } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { StorageRefusal } from './StorageRefusal'

export const largestFile = 200 * 1024 * 1024

/** Bytes that a file system takes. */
const longestName = 255

/** A key names one place below the folder of the files, and nothing hidden there. */
export function isObjectKey(key: string): boolean {
  const isName = (part: string) =>
    /^[^.\\%\p{Cc}][^\\%\p{Cc}]*$/u.test(part) && Buffer.byteLength(part) <= longestName
  return key.length <= 850 && key.split('/').every(isName)
}

/** The files of a user, in folders with the user's id, except those whose address is still in use. */
export async function removeFilesOf(folder: string, userId: number, usedAddresses: string[]): Promise<void> {
  for (const file of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!file.isFile() || basename(file.parentPath) !== String(userId)) continue
    const isUsed = usedAddresses.some((address) => address.endsWith(`/${encodeURI(file.name)}`))
    if (!isUsed) await rm(join(file.parentPath, file.name))
  }
}

/** What was on its way when the server was cut off. */
export function removeHalfFiles(folder: string): void {
  for (const name of readdirSync(folder)) if (name.startsWith('.')) rmSync(join(folder, name))
}

/** Stores a file once and for good: it appears whole, or not at all. Gives the hash of its content. */
export async function storeObject(folder: string, key: string, content: ReadableStream): Promise<string> {
  const arriving = join(folder, `.${randomUUID()}`)
  const hash = createHash('md5')
  let size = 0
  try {
    await pipeline(
      Readable.fromWeb(content),
      async function* (pieces: AsyncIterable<Uint8Array>) {
        for await (const piece of pieces) {
          size += piece.length
          if (size > largestFile) throw new StorageRefusal(400, 'EntityTooLarge')
          hash.update(piece)
          yield piece
        }
      },
      createWriteStream(arriving),
    )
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
