import { albumChannelName } from '../album'
import { host } from '../bridge'
import { captureChannelName } from '../captureElement'
import { launchChannelName } from '../LaunchManageModule'
import { PanelConnection } from '../panelChannel'
import { permissionsChannelName } from '../permissions'
import { ratingChannelName } from '../storeRating'
import { urlLauncherChannelName } from '../urlLauncher'
import { albumChannel } from './album'
import { captureChannel } from './capture'
import { carrierChannel } from './carrierLogin'
import { connectionsChannel } from './connections'
import { connectivityChannel, connectivityChannelName } from './connectivity'
import { contentCheckChannel } from './contentCheck'
import { deviceInfoChannel, oaidChannel, packageInfoChannel } from './deviceInfo'
import { filesChannel } from './files'
import { keyboardChannel, keyboardChannelName } from './keyboard'
import { lifecycleChannel, lifecycleChannelName, sendLifecycleSignals } from './lifecycle'
import { contentChannel, deliverHeldLink, launchChannel } from './links'
import { locationChannel, restartWhenRevoked } from './location'
import { logChannel } from './log'
import { cosSdkChannel, harmonyUploadChannel } from './objectStorage'
import { makerPagesChannel, upgradeChannel } from './otherApps'
import { outsideLoginChannel } from './outsideLogin'

import { permissionsChannel, pushChannel } from './permissions'
import { analysisChannel, crashChannel, errorChannel } from './reports'
import { rewardedVideoChannel } from './rewardedVideo'
import { shareChannel } from './share'
import { ratingChannel } from './storeRating'
import { baseChannel, clipboardChannel, deviceChannel } from './system'
import { urlLauncherChannel } from './urlLauncher'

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
  host.provide('mx_net_extension', connectionsChannel)
  host.provide(connectivityChannelName, connectivityChannel)
  host.provide(lifecycleChannelName, lifecycleChannel)
  host.provide('mx_location', locationChannel)
  restartWhenRevoked()
  host.provide(permissionsChannelName, permissionsChannel)
  host.provide(albumChannelName, albumChannel)
  host.provide(captureChannelName, captureChannel)
  void sendLifecycleSignals()
  host.provide(keyboardChannelName, keyboardChannel())
  host.provide('files', filesChannel)
  host.provide('cos_sdk', cosSdkChannel)
  host.provide('mx_upload', { ...harmonyUploadChannel, ...contentCheckChannel })
  host.provide(urlLauncherChannelName, urlLauncherChannel)
  host.provide('rewarded_video', rewardedVideoChannel)
  host.provide('mx_share', shareChannel)
  host.provide(ratingChannelName, ratingChannel)
  host.provide('mxmid/channel', outsideLoginChannel)
  host.provide('mx_login_sso', carrierChannel)
  host.provide('mx_upgrade/channel', upgradeChannel)
  host.provide('app.fenmo/commonChannel', makerPagesChannel)
  host.provide(launchChannelName, launchChannel)
  host.provide('content_resolver', contentChannel)
  host.provide('push/channel', pushChannel)
  deliverHeldLink()
  return panel
}
