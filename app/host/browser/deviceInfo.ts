import { version } from '../../../package.json'
import { generateCompactUuid } from '../../../shared/records/message'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { deviceInfoBox } from '../../core/stores'
import { screenHeight, screenWidth } from '../../ui/screen'
import type { AppInfo } from '../appInfo'
import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'

const buildNumber = 1
const [, browser = 'Browser', browserVersion = '0'] =
  /(Firefox|Chrome|Version)\/(\d+)/.exec(globalThis.navigator?.userAgent ?? '') ?? []

/** What the browser and its frame say of this phone. */
const browserFacts: Record<string, () => string | number> = {
  brand: () => 'Browser',
  model: () => (browser === 'Version' ? 'Safari' : browser),
  from: () => 'browser',
  os: () => 'android',
  osv: () => Number(browserVersion),
  appv: () => version,
  appc: () => buildNumber,
  aid: () => lastingId('aid'),
  sw: screenWidth,
  sh: () => Math.round(screenHeight()),
  packageName: () => 'app.fenmo',
  locale: () => navigator.language,
  account_country_code: () => 'CN',
}

/** What the panel says instead; empty for what the browser says. */
export const deviceFacts = Object.fromEntries(
  Object.keys(browserFacts).map((name) => [name, new PanelSetting<string>(`device.${name}`, '')]),
)

const phone = new StoreBox('host.phone')

/** Made once for this phone. */
function lastingId(name: string): string {
  const id = getStoreValue('', name, phone) || generateCompactUuid()
  setStoreValue(id, name, phone)
  return id
}

function factOf(name: string): string | number {
  const told = browserFacts[name]?.() ?? ''
  const chosen = deviceFacts[name]?.value
  if (!chosen) return told
  return typeof told === 'number' ? Math.trunc(Number(chosen)) || 0 : chosen
}

function tellFacts(): void {
  for (const name of Object.keys(browserFacts)) setStoreValue(factOf(name), name, deviceInfoBox())
}

export const deviceInfoChannel: ChannelMethods = {
  syncDeviceInfo({ oldDeviceId }: { oldDeviceId: string }) {
    const known = getStoreValue('', 'deviceid', deviceInfoBox())
    setStoreValue(known || oldDeviceId || lastingId('deviceid'), 'deviceid', deviceInfoBox())
    tellFacts()
    for (const fact of Object.values(deviceFacts)) fact.subscribe(tellFacts)
  },
}

export const packageInfoChannel: ChannelMethods = {
  get: (): AppInfo => ({
    appName: '啾朵口袋',
    packageName: String(factOf('packageName')),
    version: String(factOf('appv')),
    buildNumber: String(factOf('appc')),
  }),
}

export const advertisingIds = new PanelSetting<'come' | 'never' | 'fail'>('advertisingIds', 'come')

/** A phone gives its advertising ids a moment after it was asked, or never. */
export const oaidChannel: ChannelMethods = {
  syncOaid() {
    if (advertisingIds.value === 'fail') throw new Error('the advertising ids fail in the host panel')
    if (advertisingIds.value === 'never') return
    const [oaid, vaid, adid] = [lastingId('oaid'), lastingId('vaid'), lastingId('adid')]
    setStoreValue(adid, 'aaid', deviceInfoBox())
    setTimeout(() => void host.call('mx_oaid', 'syncOaidResult', { oaid, vaid, adid }))
  },
}
