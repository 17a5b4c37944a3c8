import { isJsonObject, readJsonString } from '../../../shared/json'
import { type ChannelMethods, host } from '../bridge'
import { offline, plainFetch } from '../network'
import { PanelSetting } from '../PanelSetting'
import { readFile } from './files'
import { isVideo, videoFrame } from './videoFrames'

/** "no", "half" to break off half way, or status and code of a refusal: "403 AccessDenied". */
export const uploadFailure = new PanelSetting<string>('uploadFailure', 'no')
/** A transfer that ends well is followed by one that breaks off. */
export const everySecondFails = new PanelSetting('everySecondUploadFails', false)
export const withoutCredentials = new PanelSetting('withoutCredentials', false)

interface Outcome {
  stored?: { accessUrl: string; eTag: string }
  clientError?: { code: number; message: string }
  serviceError?: { status: number; errorCode: string }
}

/** ms without any progress until the phone gives up. */
const patience = 30_000

const regions = new Set<string>()
const checkRegion = (region: string) => {
  if (!regions.has(region)) throw new Error(`${region} transfer manger unregistered`)
}

/** How an upload goes, told while it does. */
interface Listener {
  onState(state: string): void
  onProgress(complete: number, totalSize: number): void
}

/** What breaks off the uploads under way, by their task. */
const running = new Map<string, () => void>()

interface SdkUpload {
  task: string
  region: string
  key: string
  file: File
}

/** The storage's own kit, on Android and iOS. */
export const cosSdkChannel: ChannelMethods = {
  register: ({ region }: { region: string }) => void regions.add(region),
  async upload({ task, region, key, file }: SdkUpload): Promise<Outcome> {
    checkRegion(region)
    const credentials = await host.call('cos_sdk', 'credentials')
    return store(task, key, file, authorised(credentials, 'secret_id', 'secret_key', 'token'), {
      onState: (state) => void host.call('cos_sdk', 'onStateChanged', { state }),
      onProgress: (complete, totalSize) => void host.call('cos_sdk', 'onProgress', { complete, totalSize }),
    })
  },
  /** Whether there was anything to cancel. */
  cancel(task: string) {
    const cancel = running.get(task)
    cancel?.()
    return cancel !== undefined
  },
}

/** The native transfer of HarmonyOS. It answers with a task and tells the rest later. */
export const harmonyUploadChannel: ChannelMethods = {
  getInit(settings: string) {
    regions.add(JSON.parse(settings).bucket_region)
    return 'ok'
  },
  async upload(text: string) {
    const { cosPath, filePath, resultCallbackKey: key, ...keys } = JSON.parse(text)
    const file = await readFile(filePath)
    const tell = (method: string, news: object) => host.call('mx_upload', method, news)
    const credentials = JSON.parse(String(await tell('getTemporaryCredentials', {})))
    const task = `upload ${key}`
    const headers = authorised(credentials, 'tmpSecretId', 'tmpSecretKey', 'sessionToken')
    void store(task, cosPath, file, headers, {
      onState: (state) => void tell('onStateChanged', { key: keys.stateCallbackKey, state }),
      onProgress: (complete, totalSize) =>
        void tell('onProgress', { key: keys.progressCallbackKey, complete, totalSize }),
    }).then(({ stored, clientError, serviceError }) => {
      if (stored) return tell('onSuccess', { key, header: {}, result: stored })
      const exception = serviceError
        ? { type: 'Service', code: serviceError.status, errorCode: serviceError.errorCode }
        : { cosErrorCode: clientError?.code, details: { data: { name: clientError?.message } } }
      return tell('onFail', { key, exception })
    })
    return task
  },
  cancel: (text: string) => running.get(JSON.parse(text).taskId)?.(),
}

/** `names` are the credentials' id, key and token. */
function authorised(credentials: unknown, ...names: string[]): Record<string, string> {
  const given = isJsonObject(credentials) && !withoutCredentials.value ? credentials : {}
  const headers = ['X-Cos-Secret-Id', 'X-Cos-Secret-Key', 'X-Cos-Security-Token']
  return Object.fromEntries(headers.map((name, index) => [name, readJsonString(given, names[index] ?? '')]))
}

let lastWentWell = false

function store(
  task: string,
  key: string,
  file: File,
  headers: Record<string, string>,
  { onState, onProgress }: Listener,
): Promise<Outcome> {
  lastWentWell = !(everySecondFails.value && lastWentWell)
  const failure = lastWentWell ? uploadFailure.value : 'half'
  const [status = '', errorCode = ''] = failure.split(' ')
  if (errorCode) return Promise.resolve({ serviceError: { status: Number(status), errorCode } })

  return new Promise((end) => {
    const fail = (message: string) => end({ clientError: { code: -1, message } })
    if (offline.value) return fail('没有网络连接')
    const xhr = new XMLHttpRequest()
    let givingUp: ReturnType<typeof setTimeout> | undefined
    const waitOn = () => {
      clearTimeout(givingUp)
      givingUp = setTimeout(() => {
        fail('网络连接超时')
        xhr.abort()
      }, patience)
    }
    // Whoever stands in between may answer with something else: that reads as nothing.
    xhr.responseType = 'json'
    const address = `/files/${key.split('/').map(encodeURIComponent).join('/')}`
    xhr.open('PUT', address)
    for (const [name, value] of Object.entries(headers)) xhr.setRequestHeader(name, value)
    xhr.upload.onprogress = ({ loaded, total }) => {
      waitOn()
      onProgress(loaded, total)
      if (failure === 'half' && loaded >= total / 2) xhr.abort()
    }
    xhr.onabort = () => fail('上传中断')
    xhr.onerror = () => fail('网络连接中断')
    xhr.onload = async () => {
      const answer = xhr.response ?? {}
      if (xhr.status === 200 && isVideo(file)) await bringFrame(address, headers, file)
      onState(xhr.status === 200 ? 'COMPLETED' : 'FAILED')
      end(xhr.status === 200 ? { stored: answer } : { serviceError: { status: xhr.status, ...answer } })
    }
    xhr.onloadend = () => {
      clearTimeout(givingUp)
      running.delete(task)
    }
    running.set(task, () => xhr.abort())
    onState('IN_PROGRESS')
    waitOn()
    xhr.send(file)
  })
}

/** The storage can't look into a video, so its picture comes along. Without one it shows a neutral picture. */
async function bringFrame(address: string, headers: Record<string, string>, video: File): Promise<void> {
  const body = await videoFrame(video).catch(() => null)
  if (!body) return
  await plainFetch(`${address}?vframe/jpg/offset/1`, { method: 'PUT', headers, body }).catch(() => {})
}
