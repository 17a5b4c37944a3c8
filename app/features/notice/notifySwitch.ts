import { isToday } from '../../../shared/dates'
import { NotifySettingsModel } from '../../../shared/records/notifySettings'
import { getStoreValue, type StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { getPushSwitchState } from '../../host/push'
import { apiGet } from '../../net/apiRequest'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { notifyGuideLog, notifySettings, notifySettingsPath } from './settings/notifySettings'

/** Of this run of the app, for all prompts. */
export const notifyMarks = single(() => ({
  billSavedSinceGuide: false,
  /** A prompt has led to the phone's settings. */
  awaitingPushSettings: false,
}))

/** Without both nothing is told. */
export interface NotifySwitches {
  /** The phone's. */
  pushEnabled: boolean
  /** The main switch on the server; off when it can't be asked. */
  notifyEnabled: boolean
}

export async function loadNotifySwitches(): Promise<NotifySwitches> {
  const settings = (await apiGet(notifySettingsPath, NotifySettingsModel)).dataOnSuccess
  return { pushEnabled: await getPushSwitchState(), notifyEnabled: settings?.enable === true }
}

const guidedAt = 'home_matched_notify_guide_time'

/** Whoever was led to the notifications today is left alone. */
export const shouldShowMatchedNotifyGuide = (store: StoreBox): boolean =>
  !isToday(new Date(getStoreValue(0, guidedAt, store)))

/** Partners hear of each other as soon as the phone allows it. */
export async function syncNotifySwitchOnHome(): Promise<void> {
  if (!userService().isMatched() || !shouldShowMatchedNotifyGuide(commonStore())) return
  const { pushEnabled, notifyEnabled } = await loadNotifySwitches()
  if (pushEnabled && !notifyEnabled) await handleNotifySwitchAfterSettings()
}

export async function handleNotifySwitchAfterSettings(): Promise<void> {
  try {
    if (await getPushSwitchState()) await notifySettings().switchOn()
  } catch (error) {
    notifyGuideLog.severe('handleNotifySwitchAfterSettings', error)
  }
}

/** For who was led to the phone's settings by a prompt. The app's own settings (`NotifySetVM`) look by themselves. */
export function recheckNotifyAfterSettings(): void {
  if (!notifyMarks().awaitingPushSettings || !appLifecycleTracker().isForeground.value) return
  notifyMarks().awaitingPushSettings = false
  void handleNotifySwitchAfterSettings()
}

const firstLaunch = 'is_first_launch'

/** An account that has been there before keeps what it has, also on a new phone. */
export async function syncNotifyOnFirstLaunch(): Promise<void> {
  const isNewUser = getStoreValue(false, 'is_new_user', userStore())
  if (!isNewUser || !getStoreValue(true, firstLaunch, commonStore())) return
  const reply = await notifySettings().begin(await getPushSwitchState())
  if (!reply.isSuccess) notifyGuideLog.warning(`更新通知设置失败: ${reply.code} ${reply.msg}`)
  setStoreValue(false, firstLaunch, commonStore())
}
