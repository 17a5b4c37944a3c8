import { getStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'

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
