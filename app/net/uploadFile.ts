import { launchSourceService } from '../core/launchSource'
import { getLogger } from '../core/log'
import { single } from '../core/single'
import { deviceInfoMap } from '../host/device'
import type { FileType } from './upload/FileType'
import type { FileUploader } from './upload/FileUploader'
import type { KeyOptions } from './upload/objectKey'
import type { UploaderConfig } from './upload/Uploader'
import { UploadFailure } from './upload/UploadFailure'

/** An upload never throws: it gives the file's address, or what to tell the person. */
export type UploadResult =
  { success: true; url: string; error: null } | { success: false; url: null; error: string }

export interface UploadOptions extends Partial<Pick<KeyOptions, 'pathBuilder' | 'subDirectory'>> {
  /** A picture when nothing is said. */
  kind?: FileType
  /** Otherwise the limit of the kind. */
  maxSizeMb?: number
}

const uploads = single(() => ({
  config: null as UploaderConfig | null,
  /** Comes once the home page rests, or with the first file, for the phone that this is then: the host panel can make another one of it. */
  uploader: null as Promise<FileUploader> | null,
  os: '',
}))

/** Once, after the privacy consent. */
export function initUploader(config: UploaderConfig): void {
  if (uploads().config) throw new Error('the uploader is set up already')
  uploads().config = config
  void launchSourceService()
    .homeRests.then(uploaderOfPhone)
    .catch(() => {})
}

/** Another one when the phone has become another. */
async function uploaderOfPhone(): Promise<FileUploader> {
  const state = uploads()
  const { os } = deviceInfoMap()
  if (os !== state.os) Object.assign(state, { os, uploader: null })
  state.uploader ??= loadUploader()
  return state.uploader.catch((error) => {
    state.uploader = null
    throw error
  })
}

async function loadUploader(): Promise<FileUploader> {
  const { config } = uploads()
  if (!config) throw new Error('the uploader is not set up')
  const { FileUploader } = await import('./upload/FileUploader')
  const uploader = new FileUploader(config)
  await uploader.setUp()
  return uploader
}

/** Puts a file into the storage, where everyone who has its address can open it. */
export async function uploadFile(file: File, options: UploadOptions = {}): Promise<UploadResult> {
  try {
    const uploader = await uploaderOfPhone()
    return { success: true, url: await uploader.addressOfStored(file, options), error: null }
  } catch (error) {
    if (error instanceof UploadFailure) return { success: false, url: null, error: error.message }
    getLogger('mx_file_uploader').info(`上传过程中发生错误: ${error}`)
    return { success: false, url: null, error: `上传失败: ${error}` }
  }
}
