import { lifecycleChannelName } from '../AppLifecycleTracker'
import { adSdkChannelName } from '../adSdk'
import { host } from '../bridge'
import { connectivityChannelName } from '../ConnectivityService'
import { chatSdkChannelName } from '../chatSdk'
import { launchChannelName } from '../LaunchManageModule'
import { localNotificationsChannelName } from '../localNotifications'
import { keyboardChannelName } from '../onScreenKeyboard'
import { PanelConnection } from '../panelChannel'
import { permissionsChannelName } from '../permissions'
import { pushChannelName } from '../push'
import { adSdkChannel } from './ads/adSdk'
import { chatSdkChannel } from './chat/chatSdk'
import { connectivityChannel } from './connectivity'
import { deviceInfoChannel, oaidChannel, packageInfoChannel } from './deviceInfo'
import { filesChannel, removeOldFilesLater } from './files'
import { askedFor } from './homeScreen/placedWidgets'
import { keyboardChannel } from './keyboard'
import { lifecycleChannel, sendAdLifecycle, sendLifecycleSignals } from './lifecycle'
import { contentChannel, deliverHeldLink, launchChannel } from './links'
import { locationChannel, restartWhenRevoked } from './location'
import { logChannel } from './log'
import { netExtensionChannel } from './netExtension'
import { permissionsChannel } from './permissions'
import { localNotificationsChannel, pushChannel } from './push'
import { analysisChannel, crashChannel, errorChannel } from './reports'
import { baseChannel, clipboardChannel, deviceChannel } from './system'

/** The browser plays the phone: one file per channel, put together here. */
export function startBrowserHost(): PanelConnection {
  const panel = new PanelConnection()
  host.provide('fplugin.base/channel', baseChannel)
  host.provide('mx_base_log', logChannel(panel))
  host.provide('mx_base_analysis', analysisChannel)
  host.provide('mx_bugly', crashChannel)
  host.provide('mx_apm', errorChannel)
  host.provide('device', deviceChannel(panel))
  host.provide('mx_base_deviceinfo', deviceInfoChannel)
  host.provide('mx_oaid', oaidChannel)
  host.provide('package_info', packageInfoChannel)
  host.provide('mx_as', { getAndroidImei: () => null })
  host.provide('mx_as_juliang_platform', { report: () => {} })
  host.provide('clipboard', clipboardChannel)
  host.provide('mx_net_extension', netExtensionChannel)
  host.provide(connectivityChannelName, connectivityChannel)
  host.provide(lifecycleChannelName, lifecycleChannel)
  host.provide('mx_location', locationChannel)
  restartWhenRevoked()
  host.provide(permissionsChannelName, permissionsChannel)
  void sendLifecycleSignals()
  void sendAdLifecycle()
  host.provide(keyboardChannelName, keyboardChannel())
  host.provide('files', filesChannel)
  removeOldFilesLater()
  host.provide(adSdkChannelName, adSdkChannel)
  // Only what a start asks of them.
  host.provide('mx_share', { 'wechat:init': () => {}, 'tencent:init': () => {} })
  host.provide('mxmid/channel', { 'mx_login:privacy_ok': () => {} })
  host.provide(launchChannelName, launchChannel)
  host.provide('content_resolver', contentChannel)
  host.provide(pushChannelName, pushChannel)
  host.provide(localNotificationsChannelName, localNotificationsChannel)
  host.provide(chatSdkChannelName, chatSdkChannel)
  // How vendors bring the chat's pushes is no matter of a browser.
  host.provide('mx_im', { initChannel: () => {}, loginSuccess: () => {} })
  host.provideRest(async () => (await import('./laterChannels')).laterChannels)
  deliverHeldLink()
  if (askedFor.value) void import('./homeScreen/emptyWidget').then(({ askApp }) => askApp())
  return panel
}
