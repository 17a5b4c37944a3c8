import { isJsonObject, type JsonObject, jsonMapOf, readJsonMap } from '../../../shared/json'
import { completer } from '../../core/completer'
import { getLogger } from '../../core/log'
import { host } from '../../host/bridge'
import { keepPhoneFile, removePhoneFile } from '../../host/phoneFiles'
import {
  logProgress,
  logState,
  storageSettings,
  type TransferResult,
  type UploadedObject,
  type Uploader,
  type UploaderConfig,
} from './Uploader'

const channel = 'mx_upload'
const log = getLogger('AppLog')

type Callback = (news: JsonObject, method: string) => void

/** Who hears what the phone tells of the uploads under way, by the numbers that it was given for it. */
const callbacks = new Map<number, Callback>()
let lastKey = 0

function keyOf(callback: Callback): number {
  callbacks.set(++lastKey, callback)
  return lastKey
}

/** Those for which the phone was set up. */
const regions = new Set<string>()

/** HarmonyOS: the phone itself does the transfer, and calls back while it goes on. */
export const harmonyUploader: Uploader = {
  texts: { notStarted: 'ohos 上传失败: ', failed: 'ohos 上传失败', refused: 'ohos上传失败:' },
  async setUp(config) {
    host.handle(channel, (method, argument) => answer(config, method, argument))
    const { service, transfer } = storageSettings(config)
    const settings = {
      bucket_region: config.region,
      cos_xml_service_config: service,
      transfer_config: transfer,
    }
    regions.add(config.region)
    await host.invoke(channel, 'getInit', JSON.stringify(settings))
  },
  async transfer({ bucket, region }, cosPath, file) {
    if (!regions.has(region)) throw new Error(`${region} transfer manger unregistered`)
    const filePath = await keepPhoneFile(file, file.name)
    const ended = completer<TransferResult>()
    /** By which the phone goes on with a transfer in pieces. */
    let uploadId: unknown = null
    const keys = {
      resultCallbackKey: keyOf((news, method) =>
        ended.complete(method === 'onSuccess' ? { stored: storedOf(news) } : failureOf(news)),
      ),
      stateCallbackKey: keyOf(({ state }) => logState(state)),
      progressCallbackKey: keyOf(({ complete, totalSize }) => logProgress(complete, totalSize)),
      initMultipleUploadCallbackKey: keyOf((news) => {
        uploadId = news.uploadId
      }),
    }
    for (const [name, key] of Object.entries(keys)) console.debug(`CosService ${name}=${key}`)
    const upload = {
      bucket,
      cosPath,
      region: null,
      filePath,
      byteArr: null,
      uploadId,
      stroageClass: null,
      trafficLimit: null,
      callbackParam: null,
      ...keys,
    }
    let taskId: string | null = null
    try {
      taskId = await host.invoke<string | null>(channel, 'upload', JSON.stringify(upload))
      if (taskId === null) throw new Error('the phone started no upload')
      return await ended.promise
    } catch (error) {
      if (taskId !== null) await host.invoke(channel, 'cancel', JSON.stringify({ taskId }))
      throw error
    } finally {
      for (const key of Object.values(keys)) callbacks.delete(key)
      await removePhoneFile(filePath)
    }
  },
}

/** What the phone tells of an upload: how the log calls it, and what has to come along. */
const kinds: Record<string, { title: string; needed: string[]; incomplete: string }> = {
  onSuccess: { title: '上传成功 arguments:', needed: [], incomplete: '' },
  onFail: { title: '上传失败 arguments ', needed: ['key'], incomplete: '上传失败 key or exception is null' },
  onStateChanged: {
    title: '上传状态 改变 arguments ',
    needed: ['key', 'state'],
    incomplete: '上传状态 key or state is null',
  },
  onProgress: {
    title: '上传进度 arguments ',
    needed: ['key', 'complete', 'totalSize'],
    incomplete: '上传进度 key or complete or target is null',
  },
  onInitMultipleUpload: {
    title: '初始化进度 arguments ',
    needed: ['key', 'bucket', 'cosKey', 'uploadId'],
    incomplete: '初始化进度 key or bucket or cosKey or uploadId is null',
  },
}

const states =
  'CONSTRAINED WAITING IN_PROGRESS PAUSED RESUMED_WAITING COMPLETED CANCELED FAILED UNKNOWN'.split(' ')

async function answer({ credentials }: UploaderConfig, method: string, argument: unknown): Promise<unknown> {
  if (method === 'getTemporaryCredentials') {
    log.info('CosService kAppLog.info 获取临时凭证')
    const { secret_id, secret_key, token, start_time, expired_time } = await credentials()
    return JSON.stringify({
      tmpSecretId: secret_id,
      tmpSecretKey: secret_key,
      sessionToken: token,
      startTime: start_time,
      expiredTime: expired_time,
    })
  }
  const kind = kinds[method]
  if (!kind) throw new Error(`No implementation found for method ${method}`)
  const news = jsonMapOf(argument)
  log.info(`CosService methodCall ${kind.title}${JSON.stringify(news)}`)
  if (method === 'onFail') {
    const { clientError, serviceError } = failureOf(news)
    const [client, service] = [clientError, serviceError].map((error) => JSON.stringify(error))
    log.info(`CosService methodCall 上传失败 arguments exception${client} serviceException${service}`)
  }
  if (kind.needed.some((name) => (news[name] ?? null) === null))
    return log.info(`CosService methodCall 失败 ${kind.incomplete}`)
  if (method === 'onStateChanged' && !states.includes(String(news.state)))
    throw new Error('No enum value with that name')
  if (method === 'onSuccess') noteWhatIsMissing(news)
  callbacks.get(Number(news.key))?.(news, method)
}

function noteWhatIsMissing({ key, header, result }: JsonObject): void {
  const isReadable = /^-?\d+$/.test(String(key))
  if (!isReadable) log.info('CosService methodCall 上传成功2', new TypeError(`the key "${key}" is no number`))
  const hasResult = isJsonObject(result)
  if (!hasResult)
    log.info('CosService methodCall 上传成功3 ', new TypeError(`the result "${result}" is none`))
  if (isReadable && hasResult) return
  const texts = [isReadable ? key : null, header ?? null, result ?? null].map((value) =>
    JSON.stringify(value),
  )
  const [ofKey, ofHeader, ofResult] = texts
  log.info(
    `CosService methodCall onSuccess 上传成功  key${ofKey} or header${ofHeader} or result${ofResult} is null`,
  )
}

/** The headers of the storage's reply go first. */
function storedOf(news: JsonObject): UploadedObject {
  const found = { ...readJsonMap(news, 'result'), ...readJsonMap(news, 'header') }
  return { accessUrl: String(found.accessUrl ?? ''), eTag: String(found.eTag ?? '') }
}

/** A failure without a code is one all the same: an upload always ends. */
function failureOf(news: JsonObject): TransferResult {
  const { type, code, errorCode, cosErrorCode, details } = readJsonMap(news, 'exception')
  if (type === 'Service' && typeof code === 'number') {
    return { serviceError: { status: code, errorCode: typeof errorCode === 'string' ? errorCode : null } }
  }
  const { name } = readJsonMap(jsonMapOf(details), 'data')
  return { clientError: { code: Number(cosErrorCode ?? -1), message: typeof name === 'string' ? name : '' } }
}
