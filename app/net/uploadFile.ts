import { getLogger } from '../core/log'
import { single } from '../core/single'
import { deviceInfoMap } from './deviceInfo'
import { FileType } from './upload/FileType'
import { harmonyUploader } from './upload/HarmonyUploader'
import { type KeyOptions, prepareObjectKey } from './upload/objectKey'
import { sdkUploader } from './upload/SdkUploader'
import { lookupApiError } from './upload/storageErrors'
import type { TransferResult, Uploader, UploaderConfig } from './upload/Uploader'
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

const log = getLogger('mx_file_uploader')

class FileUploader {
  private config: UploaderConfig | null = null
  private readonly platform: Uploader = deviceInfoMap().os === 'ohos' ? harmonyUploader : sdkUploader

  async initUploader(config: UploaderConfig): Promise<void> {
    if (this.config) throw new Error('the uploader is set up already')
    this.config = config
    try {
      if (!config.region) throw new Error('the storage has no region')
      await this.platform.setUp(config)
    } catch (error) {
      log.info(`初始化失败: ${error}`)
    }
  }

  async uploadFile(file: File, options: UploadOptions): Promise<UploadResult> {
    try {
      return { success: true, url: await this.addressOfStored(file, options), error: null }
    } catch (error) {
      log.info(`上传过程中发生错误: ${error}`)
      const text = error instanceof UploadFailure ? error.message : `上传失败: ${error}`
      return { success: false, url: null, error: text }
    }
  }

  private async addressOfStored(file: File, options: UploadOptions): Promise<string> {
    const { config } = this
    if (!config) throw new Error('the uploader is not set up')
    const { kind = FileType.image, maxSizeMb = kind.maxSizeMb } = options
    const place = { biz: config.biz, userId: config.userId(), ...options, kind, maxSizeMb }
    const key = await prepareObjectKey(file, place)
    const { texts } = this.platform
    const result = await this.platform.transfer(config, key, file).catch((error) => {
      throw new UploadFailure(`${texts.notStarted}${error}`)
    })
    if (!result.stored) throw new UploadFailure(texts.refused + reasonOf(result, texts.failed))
    log.info(`上传成功: url=${result.stored.accessUrl}, etag=${result.stored.eTag}`)
    if (!result.stored.accessUrl) throw new UploadFailure(texts.failed)
    return result.stored.accessUrl.replace(/https?:\/\/[^/]+/, config.accessBase)
  }
}

/** What the storage says counts more than what the phone says. */
function reasonOf({ clientError, serviceError }: TransferResult, otherwise: string): string {
  log.info(`上传失败: ${JSON.stringify({ clientError, serviceError })}`)
  const message = clientError?.message || otherwise
  return serviceError
    ? lookupApiError(serviceError.status, serviceError.errorCode ?? message).message
    : message
}

const fileUploader = single(() => new FileUploader())

/** Once, after the privacy consent. */
export function initUploader(config: UploaderConfig): Promise<void> {
  return fileUploader().initUploader(config)
}

/** Puts a file into the storage, where everyone who has its address can open it. */
export function uploadFile(file: File, options: UploadOptions = {}): Promise<UploadResult> {
  return fileUploader().uploadFile(file, options)
}
