import { enumeration, type MemberOf } from '../../shared/enumeration'
import type { JsonObject } from '../../shared/json'
import { getLogger } from '../core/log'
import { manifestValue, readManifestValueOrNull } from '../core/manifest'
import { Listeners } from '../core/Observable'
import { getOnlineConfig, onlineConfigBox } from '../core/onlineConfig'
import { pause } from '../core/pause'
import { clearStoreBox, tryStoreValue } from '../core/StoreBox'
import { lookupService, PackageModule } from '../core/serviceRegistry'
import { single } from '../core/single'
import { apiGet } from './apiRequest'
import { shortText } from './NetLogInterceptor'

export const UpdateStatus = enumeration('UpdateStatus', { success: {}, failure: {}, incomplete: {} })
export type UpdateStatus = MemberOf<typeof UpdateStatus>

const log = getLogger('AppOnlineConfig')
const storeDate = '_store_date'
const tries = 3
const pauseBetweenTries = 1000
const minute = 60_000
const hour = 60 * minute
const usualInterval = 5

/** Whose parameters the app asks for, and how often. */
export class OnlineConfigHostAdapter {
  readonly url = manifestValue('online/url')
  /** minutes */
  readonly interval = readManifestValueOrNull(0, 'online/interval') ?? usualInterval
  readonly biz = manifestValue('online/biz')
}

/** The parameters as the server sends them, whatever they are. */
export const OnlineConfigData = { fromJson: (json: JsonObject) => json }

const kindNames: Record<string, string> = { number: 'num', boolean: 'bool', string: 'String' }

/** Brings the parameters that the server may change, and keeps them for the next starts. */
export class AppOnlineConfig extends PackageModule {
  private readonly updates = new Listeners()
  /** Told after each successful update. */
  readonly subscribe = this.updates.subscribe
  private running: Promise<UpdateStatus> | null = null

  /** In a later turn: the modules behind this one still set up the client. */
  override firstStartHook(): void {
    setTimeout(() => void this.refreshOnlineConfigWithRetry(tries))
  }

  async refreshOnlineConfigWithRetry(triesLeft: number): Promise<UpdateStatus> {
    const status = await this.updateOnlineConfig()
    if (status === UpdateStatus.success || triesLeft <= 1) return status
    await pause(pauseBetweenTries)
    return this.refreshOnlineConfigWithRetry(triesLeft - 1)
  }

  /** Whoever comes while it runs waits for the same update. */
  updateOnlineConfig(): Promise<UpdateStatus> {
    if (this.running) log.info('上一次更新没有结束')
    this.running ??= this.update()
      .catch((error) => {
        log.severe(`更新异常: ${error}`, error)
        return UpdateStatus.failure
      })
      .finally(() => {
        this.running = null
      })
    return this.running
  }

  private async update(): Promise<UpdateStatus> {
    log.info('开始更新')
    const adapter = lookupService(OnlineConfigHostAdapter)
    log.info(`配置:${JSON.stringify(adapter)}`)
    if (!isDue(adapter)) {
      log.info('在线配置 时间没到')
      return UpdateStatus.incomplete
    }
    const parameters = await fetchOnlineConfig(adapter)
    if (!parameters) return UpdateStatus.incomplete
    clearStoreBox(onlineConfigBox)
    if (Object.keys(parameters).length === 0) {
      log.info('没有新数据，跳过')
      return UpdateStatus.incomplete
    }
    const written = { ...parameters, [storeDate]: new Date().toISOString() }
    for (const [key, value] of Object.entries(written)) {
      const kind = kindNames[typeof value] ?? '其他类型'
      log.info(`存储类型为${kind}, key=${key}, value=${shortText(value)}`)
      keepParameter(key, value)
    }
    log.fine('更新成功')
    this.updates.notify()
    return UpdateStatus.success
  }
}

/** One that can't be kept doesn't keep the next from being so. */
function keepParameter(key: string, value: unknown): void {
  if (tryStoreValue(value, key, onlineConfigBox)) return
  const error = new Error(`no room for "${key}"`)
  log.warning(typeof value === 'object' ? `在线参数不支持的类型 ${error}` : String(error), error)
}

function isDue({ interval }: OnlineConfigHostAdapter): boolean {
  const last = getOnlineConfig(storeDate, new Date(Date.now() - hour))
  return Math.trunc(Math.abs(Date.now() - last.getTime()) / minute) >= interval
}

async function fetchOnlineConfig({ biz }: OnlineConfigHostAdapter): Promise<JsonObject | null> {
  const options = { bizType: 'online' }
  const { isSuccess, code, data, msg } = await apiGet('/config/get', OnlineConfigData, { biz }, options)
  if (isSuccess) {
    log.info(`配置请求成功: ${shortText(data)}`)
    return data
  }
  const failure = `请求失败: 状态码: ${code}, 错误信息: ${msg}`
  log.warning(`更新失败，网络请求异常: ${failure}`)
  log.severe(`请求在线配置失败: 网络请求异常: ${failure}`)
  return null
}

export const appOnlineConfig = single(() => new AppOnlineConfig())
