import { isJsonObject, type JsonObject, readJsonMap } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { host } from '../../host/bridge'
import { keepPhoneFile, removePhoneFile } from '../../host/phoneFiles'
import type { TransferResult, Uploader, UploaderConfig } from './Uploader'

const channel = 'mx_upload'
const log = getLogger('AppLog')

/** The uploads under way, by the number under which the phone tells their end. */
const running = new Map<number, (result: TransferResult) => void>()
let lastKey = 0

/** HarmonyOS: the phone itself does the transfer, and calls back while it goes on. */
export const harmonyUploader: Uploader = {
  texts: { notStarted: 'ohos 上传失败: ', failed: 'ohos 上传失败', refused: 'ohos上传失败:' },
  async setUp(config) {
    host.handle(channel, (method, argument) => answer(config, method, argument))
    // Lists in the order of the storage kit's own settings.
    const service = new Array(15).fill(null)
    Object.assign(service, { 0: config.region, 3: true, 4: config.uploadHost, 7: false, 11: true })
    const settings = {
      bucket_region: config.region,
      cos_xml_service_config: service,
      transfer_config: [false, false, 10 * 1024 * 1024, 1024 * 1024],
    }
    await host.invoke(channel, 'getInit', JSON.stringify(settings))
  },
  async transfer({ bucket }, cosPath, file) {
    const filePath = await keepPhoneFile(file, file.name)
    const key = ++lastKey
    const ended = new Promise<TransferResult>((end) => running.set(key, end))
    const upload = {
      bucket,
      cosPath,
      region: null,
      filePath,
      byteArr: null,
      uploadId: null,
      stroageClass: null,
      trafficLimit: null,
      callbackParam: null,
      resultCallbackKey: key,
      stateCallbackKey: ++lastKey,
      progressCallbackKey: ++lastKey,
      initMultipleUploadCallbackKey: ++lastKey,
    }
    try {
      const task = await host.invoke<string | null>(channel, 'upload', JSON.stringify(upload))
      if (task === null) throw new Error('the phone started no upload')
      return await ended
    } finally {
      running.delete(key)
      await removePhoneFile(filePath)
    }
  },
}

async function answer({ credentials }: UploaderConfig, method: string, argument: unknown): Promise<unknown> {
  const news = isJsonObject(argument) ? argument : {}
  switch (method) {
    case 'getTemporaryCredentials': {
      log.info('CosService 获取临时凭证')
      const { secret_id, secret_key, token, start_time, expired_time } = await credentials()
      return JSON.stringify({
        tmpSecretId: secret_id,
        tmpSecretKey: secret_key,
        sessionToken: token,
        startTime: start_time,
        expiredTime: expired_time,
      })
    }
    case 'onSuccess':
      return end(method, news, { stored: storedOf(news) })
    case 'onFail':
      return end(method, news, failureOf(readJsonMap(news, 'exception')))
    case 'onStateChanged':
    case 'onProgress':
    case 'onInitMultipleUpload':
      return log.info(`CosService ${method} ${JSON.stringify(news)}`)
    default:
      throw new Error(`No implementation found for method ${method}`)
  }
}

function end(method: string, news: JsonObject, result: TransferResult): void {
  log.info(`CosService ${method} ${JSON.stringify(news)}`)
  running.get(Number(news.key))?.(result)
}

/** The headers of the storage's reply go first. */
function storedOf(news: JsonObject): { accessUrl: string; eTag: string } {
  const found = { ...readJsonMap(news, 'result'), ...readJsonMap(news, 'header') }
  return { accessUrl: String(found.accessUrl ?? ''), eTag: String(found.eTag ?? '') }
}

/** A failure without a code is one all the same: an upload always ends. */
function failureOf(exception: JsonObject): TransferResult {
  const { type, code, errorCode, cosErrorCode, details } = exception
  if (type === 'Service' && typeof code === 'number') {
    return { serviceError: { status: code, errorCode: typeof errorCode === 'string' ? errorCode : null } }
  }
  const { name } = readJsonMap(isJsonObject(details) ? details : {}, 'data')
  return { clientError: { code: Number(cosErrorCode ?? -1), message: typeof name === 'string' ? name : '' } }
}
