import { getStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'
import { host } from './bridge'

/** The light tick after a key of a keypad. A phone that can't tick isn't worth an error. */
export function lightHaptic(): void {
  host.invoke('device', 'haptic', 'light').catch(() => {})
}

/** Whether the text was copied. */
export async function copyText(text: string): Promise<boolean> {
  return host.invoke('clipboard', 'copy', text).then(
    () => true,
    () => false,
  )
}

/** Empty too when the phone doesn't give it away. */
export async function readClipboard(): Promise<string> {
  return host.invoke<string>('clipboard', 'read').catch(() => '')
}

/** What the phone tells of itself, with what stands for a fact that it hasn't told. */
const facts = {
  brand: '',
  model: '',
  from: '',
  deviceid: '',
  os: 'android',
  osv: 0,
  appv: '',
  appc: 0,
  aid: '',
  oaid: '',
  vaid: '',
  aaid: '',
  sw: 0,
  sh: 0,
  idfa: '',
  idfv: '',
  packageName: '',
  locale: '',
  account_country_code: '',
}

/** The phone's facts, as they travel with each call. Empty ones are left out. */
export function deviceInfoMap(): Record<string, string | number> {
  const known = Object.entries(facts).map(([key, missing]): [string, string | number] => {
    const value = getStoreValue<string | number>(missing, key, deviceInfoBox())
    return [key, key === 'osv' ? String(value) : value]
  })
  return Object.fromEntries(known.filter(([, value]) => value !== ''))
}

export const isIphone = () => getStoreValue('', 'os', deviceInfoBox()) === 'ios'

export const deviceBrand = () => getStoreValue('', 'brand', deviceInfoBox())

export const deviceId = () => getStoreValue('', 'deviceid', deviceInfoBox())
