import { getLogger } from '../../core/log'
import { deviceInfoMap } from '../../host/device'
import type { UploadOptions } from '../uploadFile'
import { FileType } from './FileType'
import { harmonyUploader } from './HarmonyUploader'
import { prepareObjectKey } from './objectKey'
import { sdkUploader } from './SdkUploader'
import type { TransferResult, Uploader, UploaderConfig } from './Uploader'
import { UploadFailure } from './UploadFailure'

const log = getLogger('mx_file_uploader')

/** Puts files into the storage in the way of this phone. */
export class FileUploader {
  private readonly platform: Uploader = deviceInfoMap().os === 'ohos' ? harmonyUploader : sdkUploader

  constructor(private readonly config: UploaderConfig) {}

  async setUp(): Promise<void> {
    const { config, platform } = this
    try {
      if (!config.region) throw new Error('the storage has no region')
      await platform.setUp(config)
    } catch (error) {
      log.info(`初始化失败: ${error}`)
    }
  }

  async addressOfStored(file: File, options: UploadOptions): Promise<string> {
    const { config } = this
    const { kind = FileType.image, maxSizeMb = kind.maxSizeMb } = options
    const place = { biz: config.biz, userId: config.userId(), ...options, kind, maxSizeMb }
    const key = await prepareObjectKey(file, place)
    const { texts } = this.platform
    const result = await this.platform.transfer(config, key, file).catch((error) => {
      log.info(`上传过程中发生错误: 上传路径: ${key}, error: ${error}`)
      throw new UploadFailure(`${texts.notStarted}${error}`)
    })
    if (!result.stored) throw new UploadFailure(texts.refused + (await reasonOf(result, key, texts.failed)))
    log.info(`上传成功: url=${result.stored.accessUrl}, etag=${result.stored.eTag}`)
    if (!result.stored.accessUrl) throw new UploadFailure(texts.failed)
    return result.stored.accessUrl.replace(/https?:\/\/[^/]+/, config.accessBase)
  }
}

/** What the storage says counts more than what the phone says. */
async function reasonOf(result: TransferResult, key: string, otherwise: string): Promise<string> {
  const { clientError, serviceError } = result
  const message = clientError?.message || otherwise
  if (clientError)
    log.info(
      `ClientException: 上传路径: ${key} errorCode=${clientError.code}, message=${clientError.message}`,
    )
  if (!serviceError) return message
  const { status, errorCode, requestId = '', message: told = '' } = serviceError
  log.info(
    `ServiceException: requestId=${requestId}, statusCode=${status}, errorCode=${errorCode}, errorMessage=${told}`,
  )
  const { lookupApiError } = await import('./storageErrors')
  return lookupApiError(status, errorCode ?? message).message
}
