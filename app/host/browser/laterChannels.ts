import { albumChannelName } from '../album'
import { appWidgetsChannelName } from '../appWidgets'
import { autoSaveChannelName } from '../autoSave'
import type { HostChannels } from '../bridge'
import { captureChannelName } from '../captureElement'
import { filePickerChannelName } from '../filePicker'
import { appSettingsChannelName, commonChannelName } from '../makerPages'
import { motionSensorsChannelName } from '../orientationSensor'
import { recorderChannelName } from '../recorder'
import { fileShareChannelName } from '../shareFiles'
import { ratingChannelName } from '../storeRating'
import { urlLauncherChannelName } from '../urlLauncher'
import { albumChannel } from './album'
import { alipayChannel } from './alipay'
import { accessibilityService, appIntentsChannel, autoSaveChannel } from './autoBookkeeping'
import { captureChannel } from './capture'
import { carrierChannel } from './carrierLogin'
import { contentCheckChannel } from './contentCheck'
import { filePickerChannel } from './filePicker'
import { appWidgetsChannel } from './homeScreen/appWidgets'
import { motionSensorsChannel } from './motionSensors'
import { cosSdkChannel, harmonyUploadChannel } from './objectStorage'
import { appSettingsChannel, makerPagesChannel } from './otherApps'
import { outsideLoginChannel } from './outsideLogin'
import { recorderChannel } from './recorder'
import { shareChannel } from './share'
import { fileShareChannel } from './shareFiles'
import { ratingChannel } from './storeRating'
import { upgradeChannel } from './upgrade'
import { urlLauncherChannel } from './urlLauncher'

/** What no start of the app needs. */
export const laterChannels: HostChannels = {
  [captureChannelName]: captureChannel,
  [motionSensorsChannelName]: motionSensorsChannel,
  [albumChannelName]: albumChannel,
  [appWidgetsChannelName]: appWidgetsChannel,
  [recorderChannelName]: recorderChannel,
  [filePickerChannelName]: filePickerChannel,
  [urlLauncherChannelName]: urlLauncherChannel,
  [ratingChannelName]: ratingChannel,
  [fileShareChannelName]: fileShareChannel,
  mx_alipay_auth: alipayChannel,
  mx_share: shareChannel,
  'mxmid/channel': outsideLoginChannel,
  mx_login_sso: carrierChannel,
  [commonChannelName]: { ...makerPagesChannel, ...appIntentsChannel },
  [appSettingsChannelName]: appSettingsChannel,
  get [autoSaveChannelName]() {
    return accessibilityService.value === 'missing' ? undefined : autoSaveChannel
  },
  cos_sdk: cosSdkChannel,
  mx_upload: { ...harmonyUploadChannel, ...contentCheckChannel },
  'mx_upgrade/channel': upgradeChannel,
}
