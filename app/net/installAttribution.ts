import { getLogger } from '../core/log'
import { manifestValue } from '../core/manifest'
import { getStoreValue, setStoreValue } from '../core/StoreBox'
import { single } from '../core/single'
import {
  attributionParamKey,
  attributionParamStore,
  attributionParams,
  readAttributionParam,
  reportLogger,
} from '../host/attributionParams'
import { host } from '../host/bridge'
import { type ConnectionKind, connectivityService } from '../host/ConnectivityService'
import { CommonParamsInterceptor, emptyRequestParams } from './commonParams'
import { parseDefaultEnvelope } from './envelope'
import { HttpClient } from './HttpClient'
import { TokenInterceptor } from './interceptors'
import { NetLogInterceptor } from './NetLogInterceptor'
import { TraceInterceptor } from './tracing'
import { xhrTransport } from './xhrTransport'

const activatedKey = 'is_activated_store_key'
const pausesAfterFailure = [2, 4, 8, 16, 32, 64, 128]

/** What goes along with each call to the attribution service. */
export const attributionRequestParams = single(emptyRequestParams)

const service = single(() => ({
  config: null as { biz: string; url: string } | null,
  client: null as HttpClient | null,
}))

/** Whoever was built for another service is forgotten. */
function configureAttribution(biz: string, url: string): void {
  Object.assign(service(), { config: { biz, url }, client: null })
}

/** The service that tells which advertisement led to an install. */
export function attributionClient(): HttpClient {
  const state = service()
  if (!state.config) throw new Error('net moudle need call func [init]')
  state.client ??= buildClient(state.config.url)
  return state.client
}

function buildClient(url: string): HttpClient {
  const client = new HttpClient(xhrTransport)
  client.baseUrl = url
  client.timeouts = { connect: 5000, send: 5000, receive: 5000 }
  const params = attributionRequestParams()
  client.interceptors = [
    new TraceInterceptor(),
    new NetLogInterceptor(),
    new TokenInterceptor(params),
    new CommonParamsInterceptor(params),
  ]
  return client
}

/** A VPN counts: the report waits for any way out. */
const networks: readonly ConnectionKind[] = ['ethernet', 'mobile', 'wifi', 'vpn']
const hasNetwork = () => networks.includes(connectivityService().connection.value)

const reporting = single(() => ({ isRunning: false }))

export function initInstallAttribution(): Promise<void> {
  configureAttribution(manifestValue('biz'), manifestValue('mxas/url'))
  reportLogger().attached = getLogger('[fenmo_as]]')
  const { connection } = connectivityService()
  connection.subscribe(() => reportLogger().info(`网络状态：${connection.value}`))
  return triggerInstallReport()
}

/** Reports this phone, unless the service knows it already and nothing about it is new. */
export async function triggerInstallReport(): Promise<void> {
  const state = reporting()
  if (state.isRunning) return reportLogger().info('正在上报，或未配置上报平台')
  state.isRunning = true
  await reportWhatIsNew().finally(() => {
    state.isRunning = false
  })
}

async function reportWhatIsNew(): Promise<void> {
  if (!hasNetwork()) {
    reportLogger().info('没有网络，等待有网络后自动上报')
    await networkReturns()
  }
  if (!(await isReportDue())) return
  host.invoke('mx_as_juliang_platform', 'report').catch((error) => reportLogger().info(`${error}`))
  while (!(await reportWithRetries())) await networkReturns()
}

async function isReportDue(): Promise<boolean> {
  const isKnown = isAttributed()
  const isDue = !isKnown && (await isAnythingNew())
  if (!isDue) reportLogger().info(isKnown ? '已归因成功，不再上报' : '参数没变，不需要上报')
  return isDue
}

function isAttributed(): boolean {
  const isActivated = getStoreValue(false, activatedKey, attributionParamStore)
  reportLogger().info(`是否已归因: ${isActivated}`)
  return isActivated
}

/** Nothing counts as new about a phone that the service knows. */
async function isAnythingNew(): Promise<boolean> {
  if (isAttributed()) return false
  const isNew = (await currentValues()).some(([name, value]) => {
    const stored = readAttributionParam(name)
    reportLogger().info(`参数是否变化: ${value !== stored} key:${name} ,查询值:${value} ,存储值:${stored}`)
    return value !== stored
  })
  reportLogger().info(isNew ? '参数有变化' : '参数无变化')
  return isNew
}

async function reportWithRetries(): Promise<boolean> {
  for (const seconds of pausesAfterFailure) {
    if (await postInstallReport()) return true
    if (await networkReturns(seconds)) return reportWithRetries()
    reportLogger().info(`上报失败，准备重试，重试间隔：${seconds}`)
  }
  return postInstallReport()
}

async function postInstallReport(): Promise<boolean> {
  const isTaken = await sendReport().catch((error) => {
    reportLogger().info(`上报出错 error : ${error}`)
    return false
  })
  reportLogger().info(isTaken ? '上报成功' : '上报失败')
  return isTaken
}

/** Whether the service took it. */
async function sendReport(): Promise<boolean> {
  const values = await currentValues()
  reportLogger().info(`上报参数: ${JSON.stringify(Object.fromEntries(values))}`)
  const body = { ...Object.fromEntries(values), biz: service().config?.biz }
  const response = await attributionClient().send({ method: 'POST', path: '/api/device/report', body })
  const { code, data } = parseDefaultEnvelope(response)
  if (code !== 200 || data === null) return false
  for (const [name, value] of values) {
    if (value === readAttributionParam(name)) continue
    reportLogger().info(`保存参数到本地:${name}-${value}`)
    setStoreValue(value, attributionParamKey(name), attributionParamStore)
  }
  reportLogger().info('上报成功')
  if ((data as { status?: unknown }).status === 'activated') {
    reportLogger().info('上报成功，已归因')
    setStoreValue(true, activatedKey, attributionParamStore)
  }
  return true
}

function currentValues(): Promise<(readonly [name: string, value: string])[]> {
  return Promise.all(
    Object.entries(attributionParams).map(async ([name, value]) => [name, await value()] as const),
  )
}

/** True when it came back, false when the time was over first. */
function networkReturns(withinSeconds?: number): Promise<boolean> {
  return new Promise((done) => {
    const end = (isBack: boolean) => {
      clearTimeout(timer)
      stopListening()
      if (isBack) reportLogger().info('有网络，重试上报')
      done(isBack)
    }
    const stopListening = connectivityService().connection.subscribe(() => hasNetwork() && end(true))
    const timer = withinSeconds && setTimeout(() => end(false), withinSeconds * 1000)
  })
}
