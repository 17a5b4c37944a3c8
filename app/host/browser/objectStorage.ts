import { isJsonObject, readJsonString } from '../../../shared/json'
import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { offline } from './connectivity'
import { readFile } from './files'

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

/** The storage's own kit, on Android and iOS. */
export const cosSdkChannel: ChannelMethods = {
  register: ({ region }: { region: string }) => void regions.add(region),
  async upload({ region, key, file }: { region: string; key: string; file: File }): Promise<Outcome> {
    checkRegion(region)
    const credentials = await host.call('cos_sdk', 'credentials')
    return store(key, file, credentials, ['secret_id', 'secret_key', 'token'])
  },
}

/** The native transfer of HarmonyOS. It answers with a task and tells the rest later. */
export const harmonyUploadChannel: ChannelMethods = {
  getInit(settings: string) {
    regions.add(JSON.parse(settings).bucket_region)
    return 'ok'
  },
  async upload(text: string) {
    const { cosPath, filePath, resultCallbackKey: key } = JSON.parse(text)
    const file = await readFile(filePath)
    const credentials = JSON.parse(String(await host.call('mx_upload', 'getTemporaryCredentials')))
    void store(cosPath, file, credentials, ['tmpSecretId', 'tmpSecretKey', 'sessionToken']).then(
      ({ stored, clientError, serviceError }) => {
        if (stored) return host.call('mx_upload', 'onSuccess', { key, header: {}, result: stored })
        const exception = serviceError
          ? { type: 'Service', code: serviceError.status, errorCode: serviceError.errorCode }
          : { cosErrorCode: clientError?.code, details: { data: { name: clientError?.message } } }
        return host.call('mx_upload', 'onFail', { key, exception })
      },
    )
    return `upload ${key}`
  },
}

let lastWentWell = false

/** `names` are the credentials' id, key and token. */
function store(key: string, file: File, credentials: unknown, names: string[]): Promise<Outcome> {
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
    xhr.open('PUT', `/files/${key.split('/').map(encodeURIComponent).join('/')}`)
    const given = isJsonObject(credentials) && !withoutCredentials.value ? credentials : {}
    for (const [index, header] of ['Secret-Id', 'Secret-Key', 'Security-Token'].entries()) {
      xhr.setRequestHeader(`X-Cos-${header}`, readJsonString(given, names[index] ?? ''))
    }
    xhr.upload.onprogress = ({ loaded, total }) => {
      waitOn()
      if (failure === 'half' && loaded >= total / 2) xhr.abort()
    }
    xhr.onabort = () => fail('上传中断')
    xhr.onerror = () => fail('网络连接中断')
    xhr.onload = () => {
      const answer = xhr.response ?? {}
      end(xhr.status === 200 ? { stored: answer } : { serviceError: { status: xhr.status, ...answer } })
    }
    xhr.onloadend = () => clearTimeout(givingUp)
    waitOn()
    xhr.send(file)
  })
}
