import { isWebAddress } from '../../core/webRoute'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { alipay, openPocket } from './alipay'
import { openShortcuts } from './autoBookkeeping'
import { openOtherApp } from './otherApps'
import type { PaymentAppName } from './paymentApps/openPaymentApp'

/** The beginnings of the addresses that an app on the phone opens, with spaces between them. */
export const installedSchemes = new PanelSetting(
  'installedSchemes',
  'http https tel mailto market weixin alipay alipays shortcuts',
)

const schemeOf = (address: string) => new URL(address).protocol.slice(0, -1)

/** What opens the bill list of a payment app. */
const billLists: Partial<Record<string, PaymentAppName>> = {
  'weixin://': 'wechat',
  'alipays://platformapi/startapp': 'alipay',
}

function isInstalled(address: string): boolean {
  const scheme = schemeOf(address)
  const isAlipay = /^alipays?$/.test(scheme)
  return installedSchemes.value.split(/\s+/).includes(scheme) && (!isAlipay || alipay.isInstalled.value)
}

async function launch(address: string): Promise<boolean> {
  if (!isInstalled(address)) return false
  const billList = billLists[address]
  if (billList) (await import('./paymentApps/openPaymentApp')).openPaymentApp(billList)
  else if (schemeOf(address) === 'alipay') await openPocket(address)
  else if (schemeOf(address) === 'shortcuts') openShortcuts()
  else openOtherApp('其他应用', address)
  return true
}

export const urlLauncherChannel: ChannelMethods = {
  canLaunch: isInstalled,
  launch,
  /** Web addresses belong to the browser. */
  launchApp: (address: string) => !isWebAddress(address) && launch(address),
}
