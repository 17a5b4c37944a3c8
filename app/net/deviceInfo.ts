import { getStoreValue, StoreBox } from '../core/StoreBox'

const box = new StoreBox('device_info')

/** What is known of the phone, sent with each call. Empty facts are left out. */
export function deviceInfoMap(): Record<string, string> {
  const facts = { os: getStoreValue('android', 'os', box), appv: getStoreValue('0.1.0', 'appv', box) }
  return Object.fromEntries(Object.entries(facts).filter(([, value]) => value !== ''))
}
