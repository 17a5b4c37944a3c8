import { LoginType } from '../../shared/records/loginType'
import { isDebugEnabled, manifestValue } from '../core/manifest'
import { userService } from '../features/account/UserService'
import { handleUserMessages } from '../features/account/userMessages'
import { startAds } from '../features/ad/startAds'
import { initIMService } from '../features/chat/imSignIn'
import { followMessageQueue } from '../features/chat/messageQueue'
import { tellConsent } from '../features/login/outsideApps'
import { resumeUserSession } from '../features/match/pushedMatch'
import { host } from '../host/bridge'
import { connectivityService } from '../host/ConnectivityService'
import { crashReporter } from '../host/CrashReporter'
import { deviceId } from '../host/device'
import { guarded } from '../host/PrivacyInitCoordinator'
import { initInstallAttribution } from '../net/installAttribution'
import { fetchCosCredentials } from '../net/upload/cosCredentials'
import { initUploader } from '../net/uploadFile'
import { configureFeedbackHooks } from './configureFeedbackHooks'
import { startPush } from './openPushRoute'

const startCrashReporter = () =>
  crashReporter().initCrashReporter(manifestValue('bugly/android'), deviceId(), isDebugEnabled())

/** The app's own services, once the person has agreed. One that fails doesn't hold up the next. */
export async function onPrivacyGranted(): Promise<void> {
  await guarded('crash reports', startCrashReporter)
  await guarded('connectivity', () => connectivityService().startConnectivityMonitor())
  await guarded('ways to sign in', setUpLogin)
  await guarded('uploads', setUpUploads)
  await guarded('messages', handleUserMessages)
  await guarded('message queue', followMessageQueue)
  // The stored user will do until the server answers.
  if (userService().isLoggedIn()) void guarded('stored user', resumeUserSession)
  await guarded('chat', initIMService)
  await guarded('push', startPush)
  await guarded('ads', startAds)
  await guarded('system bars', () => host.invoke('device', 'systemBars', 'both shown'))
  await guarded('help and feedback', configureFeedbackHooks)
  void guarded('install attribution', initInstallAttribution)
}

async function setUpLogin(): Promise<void> {
  tellConsent(LoginType.members)
  if (userService().isLoggedIn()) return
  const { prepareCarrier } = await import('../features/login/OneTapCarrier')
  await prepareCarrier()
}

function setUpUploads(): void {
  initUploader({
    biz: manifestValue('biz'),
    bucket: manifestValue('cos/bucket_name'),
    region: manifestValue('cos/bucket_region'),
    accessBase: manifestValue('cos/url'),
    uploadHost: manifestValue('cos/upload_host'),
    userId: () => String(userService().currentUserId() ?? 0),
    credentials: fetchCosCredentials,
    switches: { first: false, second: true },
  })
}
