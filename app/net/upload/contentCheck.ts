import { isJsonObject } from '../../../shared/json'
import { lenient, record, type ValueOf } from '../../../shared/record'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { getOnlineConfig } from '../../core/onlineConfig'
import { single } from '../../core/single'
import { host } from '../../host/bridge'
import { deviceInfoMap } from '../../host/device'
import { fetchCosCredentials } from './cosCredentials'

const channel = 'mx_upload'

/** The higher the score, the less the picture may be shown. */
const UploadCheckResult = record({
  score: lenient.optionalInt,
  result: lenient.optionalText,
  url: lenient.text,
  error: lenient.text,
})
type UploadCheckResult = ValueOf<typeof UploadCheckResult>

/** What is to be judged, and the key to where it lies. */
interface UploadCheckRequest {
  bucketName: string
  bucketRegion: string
  /** The key of the object. */
  data: string
  secretId: string
  secretKey: string
  token: string
  startTime: number | null
  expiredTime: number
}

/** The way to the phone's own judgement. On HarmonyOS the uploader takes what the phone calls here. */
export class UploadBridge {
  constructor() {
    if (deviceInfoMap().os !== 'ohos') host.handle(channel, (method) => console.debug(`xxx=>${method}`))
  }

  startUploadCheck(request: UploadCheckRequest): Promise<unknown> {
    return host.invoke(channel, 'upload:start_check', request)
  }
}

export const uploadBridge = single(() => new UploadBridge())

/** Whether a picture that lies in the storage may be shown to others. */
export async function isAcceptableImage(address: string): Promise<boolean> {
  const check = await checkUploadedImage(objectKeyOf(address))
  return check !== null && (check.score ?? 0) < getOnlineConfig('content_verify_threshold', 91)
}

/** What is no web address is the key itself. */
const objectKeyOf = (address: string) =>
  /^https?:/.test(address) ? new URL(address).pathname.slice(1) : address

/** Lets the phone judge the content of a stored picture. Nothing when it has no judgement. */
async function checkUploadedImage(objectKey: string): Promise<UploadCheckResult | null> {
  const { secret_id, secret_key, token, start_time, expired_time } = await fetchCosCredentials()
  const answer = await uploadBridge().startUploadCheck({
    bucketName: manifestValue('cos/bucket_name'),
    bucketRegion: manifestValue('cos/bucket_region'),
    data: objectKey,
    secretId: secret_id,
    secretKey: secret_key,
    token,
    startTime: start_time,
    expiredTime: expired_time,
  })
  if (!isJsonObject(answer)) return null
  const result = UploadCheckResult.fromJson(answer)
  getLogger('AppLog').info(`uploadCheck result: ${JSON.stringify(UploadCheckResult.toJson(result))}`)
  return result
}
