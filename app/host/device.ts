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

export const isIphone = () => getStoreValue('', 'os', deviceInfoBox()) === 'ios'

export const deviceBrand = () => getStoreValue('', 'brand', deviceInfoBox())
