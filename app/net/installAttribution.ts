import { manifestValue } from '../core/manifest'
import { getStoreValue, setStoreValue } from '../core/StoreBox'
import { single } from '../core/single'
import {
  attributionParamKey,
  attributionParamStore,
  attributionParams,
  attributionLog as log,
  readAttributionParam,
} from '../host/attributionParams'
import { host } from '../host/bridge'
import { connectivityService } from '../host/ConnectivityService'
import { parseDefaultEnvelope } from './envelope'
import { HttpClient } from './HttpClient'
import { NetLogInterceptor } from './NetLogInterceptor'
import { TraceInterceptor } from './tracing'
import { xhrTransport } from './xhrTransport'

const activatedKey = 'is_activated_store_key'
const pausesAfterFailure = [2, 4, 8, 16, 32, 64, 128]

/** The service that tells which advertisement led to an install. */
export const attributionClient = single(() => {
  const client = new HttpClient(xhrTransport)
  client.baseUrl = manifestValue('mxas/url')
  client.timeouts = { send: 5000, receive: 5000 }
  client.interceptors = [new TraceInterceptor(), new NetLogInterceptor()]
  return client
})

/** Reports this phone, unless the service knows it already and nothing about it is new. */
export async function initInstallAttribution(): Promise<void> {
  if (!connectivityService().isOnline.value) {
    log.info('没有网络，等待有网络后自动上报')
    await networkReturns()
  }
  if (getStoreValue(false, activatedKey, attributionParamStore)) return log.info('已归因成功，不再上报')
  if (newValues(await currentValues()).length === 0) return log.info('参数没变，不需要上报')
  host.invoke('mx_as_juliang_platform', 'report').catch((error) => log.warning(`${error}`))
  while (!(await reportWithRetries())) await networkReturns()
}

async function reportWithRetries(): Promise<boolean> {
  for (const seconds of pausesAfterFailure) {
    if (await postInstallReport()) return true
    log.info(`上报失败，准备重试，重试间隔：${seconds}`)
    if (await networkReturns(seconds)) return reportWithRetries()
  }
  return postInstallReport()
}

/** Whether the service took the report. */
async function postInstallReport(): Promise<boolean> {
  try {
    const values = await currentValues()
    const body = { ...Object.fromEntries(values), biz: manifestValue('biz') }
    const response = await attributionClient().send({ method: 'POST', path: '/api/device/report', body })
    const { code, data } = parseDefaultEnvelope(response)
    if (code !== 200 || data === null) return false
    for (const [name, value] of newValues(values))
      setStoreValue(value, attributionParamKey(name), attributionParamStore)
    const isActivated = (data as { status?: unknown }).status === 'activated'
    if (isActivated) setStoreValue(true, activatedKey, attributionParamStore)
    log.info(isActivated ? '上报成功，已归因' : '上报成功')
    return true
  } catch (error) {
    log.info(`上报出错 error : ${error}`)
    return false
  }
}

type Values = (readonly [name: string, value: string])[]

function currentValues(): Promise<Values> {
  return Promise.all(
    Object.entries(attributionParams).map(async ([name, value]) => [name, await value()] as const),
  )
}

const newValues = (values: Values) => values.filter(([name, value]) => value !== readAttributionParam(name))

/** True when it came back, false when the time was over first. */
function networkReturns(withinSeconds?: number): Promise<boolean> {
  const { isOnline } = connectivityService()
  return new Promise((done) => {
    const end = (isBack: boolean) => {
      clearTimeout(timer)
      stopListening()
      done(isBack)
    }
    const stopListening = isOnline.subscribe(() => isOnline.value && end(true))
    const timer = withinSeconds && setTimeout(() => end(false), withinSeconds * 1000)
  })
}
