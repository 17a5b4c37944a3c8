import { generateCompactUuid } from '../../../shared/records/message'
import { getLogger } from '../../core/log'
import type { FileType } from './FileType'
import { headLength, mediaTypeOf } from './mediaType'
import { UploadFailure } from './UploadFailure'

const bytesOfMegabyte = 1024 * 1024
const log = getLogger('mx_file_uploader')

export interface KeyOptions {
  biz: string
  userId: string
  kind: FileType
  maxSizeMb: number
  /** Gives a key without extension, or none for the usual one. */
  pathBuilder?: ((kind: FileType) => string | null) | undefined
  subDirectory?: string | undefined
}

/** Where the file will lie in the storage. Refuses what has no recognisable type, then what is too large. */
export async function prepareObjectKey(file: File, options: KeyOptions): Promise<string> {
  const extension = await extensionOf(file)
  if (extension === null) {
    log.info('srcPath and byteArr can not be null at the same time')
    throw new UploadFailure('不支持该文件类型的上传')
  }
  if (file.size / bytesOfMegabyte > options.maxSizeMb) {
    log.info(`上传文件大小超过最大限制: ${file.size}`)
    throw new UploadFailure('上传文件大小超过最大限制')
  }
  const given = options.pathBuilder?.(options.kind)
  const key = given ? withExtension(given, extension) : `${buildObjectKey(options)}.${extension}`
  log.info(`上传路径: ${key}`)
  return key
}

/** That of the name; a name without one leaves it to the content. */
async function extensionOf(file: File): Promise<string | null> {
  // Read in any case: a file that can't be read has to fail here and not on its way.
  const head = new Uint8Array(await file.slice(0, headLength).arrayBuffer())
  const point = file.name.lastIndexOf('.')
  return point >= 0 ? file.name.slice(point + 1) : (mediaTypeOf(head)?.split('/')[1] ?? null)
}

function withExtension(key: string, extension: string): string {
  const name = key.slice(key.lastIndexOf('/') + 1)
  return name.includes('.') ? key.replace(/\.[^.]+$/, `.${extension}`) : `${key}.${extension}`
}

function buildObjectKey({ biz, userId, kind, subDirectory }: KeyOptions): string {
  const folders = [biz, kind.name, ...(subDirectory ? [subDirectory] : []), userId]
  return `${folders.join('/')}/${Date.now()}_${generateCompactUuid()}`
}
