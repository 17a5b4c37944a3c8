import { generateCompactUuid } from '../../shared/records/message'
import { type Logger, maskSecrets } from '../core/log'
import { getStoreValue, StoreBox, setStoreValue } from '../core/StoreBox'
import { single } from '../core/single'
import { deviceInfoBox } from '../core/stores'
import { loadAppInfo } from './appInfo'
import { host } from './bridge'
import { deviceIdService } from './DeviceIdService'

/** What was reported last, each value under its key. */
export const attributionParamStore = new StoreBox('MxAsApiPlatform')

/** Writes to the console until a logger is attached. */
class ReportLogger {
  attached: Logger | null = null

  info(line: string): void {
    if (this.attached) this.attached.info(line)
    else console.debug(`mxAsPligun==>${maskSecrets(line)}`)
  }
}

export const reportLogger = single(() => new ReportLogger())

export const attributionParamKey = (name: string) => `mx_af_param_key_${name}`

export function readAttributionParam(name: string): string {
  const value = getStoreValue('', attributionParamKey(name), attributionParamStore)
  reportLogger().info(`获取本地参数:${name}-${value}`)
  return value
}

async function fact(key: string, missing = ''): Promise<string> {
  await deviceIdService().waitDeviceInfoReady()
  return getStoreValue(missing, key, deviceInfoBox())
}

/** Made once for each installation. */
async function installId(): Promise<string> {
  const name = 'app_install_id'
  const id = readAttributionParam(name) || generateCompactUuid()
  setStoreValue(id, attributionParamKey(name), attributionParamStore)
  return id
}

const onlyOnOtherPhones = async () => ''

/** By what an advertiser recognises an install. Each value may take a moment to come. */
export const attributionParams = {
  android_ad_id: () => deviceIdService().getAaid(),
  android_id: () => fact('aid'),
  imei: async () => (await host.invoke<string | null>('mx_as', 'getAndroidImei')) ?? '',
  oaid: () => deviceIdService().getOaid(),
  app_install_id: installId,
  device_id: () => fact('deviceid'),
  os: () => fact('os', 'android'),
  ios_boot_time: onlyOnOtherPhones,
  ios_file_init_time: onlyOnOtherPhones,
  idfa: onlyOnOtherPhones,
  idfv: () => fact('idfv'),
  ios_sys_file_time: onlyOnOtherPhones,
  model: onlyOnOtherPhones,
  async package_name() {
    await deviceIdService().waitDeviceInfoReady()
    return (await loadAppInfo()).packageName
  },
} satisfies Record<string, () => Promise<string>>
