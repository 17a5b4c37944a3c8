import { enumeration, type MemberOf } from '../../shared/enumeration'
import type { JsonObject } from '../../shared/json'
import { getLogger } from '../core/log'
import { manifestValue, readManifestValueOrNull } from '../core/manifest'
import { getOnlineConfig, onlineConfigBox } from '../core/onlineConfig'
import { clearStoreBox, setStoreValue } from '../core/StoreBox'
import { PackageModule } from '../core/serviceRegistry'
import { single } from '../core/single'
import { apiGet } from './apiRequest'

export const UpdateStatus = enumeration('UpdateStatus', { success: {}, failure: {}, incomplete: {} })
export type UpdateStatus = MemberOf<typeof UpdateStatus>

const log = getLogger('AppOnlineConfig')
const storeDate = '_store_date'
const tries = 3
const pauseBetweenTries = 1000
const minute = 60_000
const usualInterval = 5

/** Brings the parameters that the server may change, and keeps them for the next starts. */
export class AppOnlineConfig extends PackageModule {
  private running: Promise<UpdateStatus> | null = null

  /** In a later turn: the modules behind this one still set up the client. */
  override firstStartHook(): void {
    setTimeout(() => void this.refreshOnlineConfigWithRetry(tries))
  }

  async refreshOnlineConfigWithRetry(triesLeft: number): Promise<UpdateStatus> {
    const status = await this.updateOnlineConfig()
    if (status === UpdateStatus.success || triesLeft <= 1) return status
    await new Promise((done) => setTimeout(done, pauseBetweenTries))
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
    if (!isDue()) {
      log.info('在线配置 时间没到')
      return UpdateStatus.incomplete
    }
    const parameters = await fetchOnlineConfig()
    if (!parameters) return UpdateStatus.incomplete
    clearStoreBox(onlineConfigBox)
    if (Object.keys(parameters).length === 0) {
      log.info('没有新数据，跳过')
      return UpdateStatus.incomplete
    }
    for (const [key, value] of Object.entries(parameters)) {
      log.info(`存储 ${key}, value=${JSON.stringify(value)}`)
      setStoreValue(value, key, onlineConfigBox)
    }
    setStoreValue(new Date().toISOString(), storeDate, onlineConfigBox)
    return UpdateStatus.success
  }
}

function isDue(): boolean {
  const interval = readManifestValueOrNull(0, 'online/interval') ?? usualInterval
  const last = getOnlineConfig(storeDate, new Date(0))
  return Math.trunc(Math.abs(Date.now() - last.getTime()) / minute) >= interval
}

async function fetchOnlineConfig(): Promise<JsonObject | null> {
  const query = { biz: manifestValue('online/biz') }
  const { isSuccess, code, data, msg } = await apiGet('/config/get', null, query, { bizType: 'online' })
  if (!isSuccess) log.severe(`请求在线配置失败: 状态码: ${code}, 错误信息: ${msg}`)
  return isSuccess ? data : null
}

export const appOnlineConfig = single(() => new AppOnlineConfig())
