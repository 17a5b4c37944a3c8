import { isToday } from '../../../../shared/dates'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { openAppSettings } from '../../../host/permissions'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { loadNotifySwitches, type NotifySwitches, notifyMarks } from '../notifySwitch'
import { notifyGuideLog } from '../settings/notifySettings'
import { showNotificationDialog } from './NotificationDialog'

interface Cause {
  /** For the person. */
  reason: string
  /** For the measures of use. */
  from: string
}

const toKeepBooks: Cause = { reason: '允许应用发送通知，以便提醒您记账', from: '记一笔' }
const toHearTheButler: Cause = {
  reason: '开启后可及时收到AI管家对自己和对方的回复消息提醒',
  from: 'AI聊天',
}

const areOn = ({ pushEnabled, notifyEnabled }: NotifySwitches) => pushEnabled && notifyEnabled

/** Leads whoever agrees to the switch that is off. `noteAsked` runs once the question has closed, whatever was said. */
async function askForNotifications(
  switches: NotifySwitches,
  { reason, from }: Cause,
  noteAsked?: () => void,
): Promise<void> {
  const texts = { confirmText: '去开启', cancelText: '暂不开启', from }
  const isWanted = await showNotificationDialog(reason, '开启消息通知', texts)
  noteAsked?.()
  if (!isWanted) return
  if (switches.pushEnabled) {
    notifyMarks().awaitingPushSettings = false
    void appRouter().push('/mine/notify_set/notifySet', { autoEnablePush: true })
  } else {
    await openAppSettings()
    notifyMarks().awaitingPushSettings = true
  }
}

/** For a feature whose news would be missed. `noteAsked` doesn't run when there was nothing to ask. */
export async function promptEnableNotifications(
  reason: string,
  from: string,
  noteAsked?: () => void,
): Promise<void> {
  const switches = await loadNotifySwitches()
  if (!areOn(switches)) await askForNotifications(switches, { reason, from }, noteAsked)
}

const commentPrompted = 'comment_open_notify_prompt_time'
const isCommentNotifyPrompted = () => getStoreValue(false, commentPrompted, userStore())

/** Whoever writes to the partner wants to hear the answer. Asks once, whatever is said to it. */
export async function promptNotificationsAfterComment(): Promise<void> {
  if (isCommentNotifyPrompted()) return
  const switches = await loadNotifySwitches()
  if (areOn(switches)) return
  await askForNotifications(switches, toKeepBooks, () => setStoreValue(true, commentPrompted, userStore()))
}

const promptedAt = 'ai_chat_notify_prompt_time'
const dayLength = 24 * 60 * 60_000
/** After the registration, which is on day 1. */
const promptDays = [3, 7, 15]

/** The prompts that may come again: together one a day. */
export const canPromptAiChatNotify = () => !isToday(new Date(getStoreValue(0, promptedAt, userStore())))
export const markAiChatPromptShown = () => setStoreValue(Date.now(), promptedAt, userStore())

/** Asks new people who have just entered a bill. */
export async function handleHomeNotifyGuide(): Promise<void> {
  const marks = notifyMarks()
  if (!isNewUser() || !marks.billSavedSinceGuide) return
  marks.billSavedSinceGuide = false
  await askOnPromptDay(toKeepBooks)
}

/** Asks new people whom the butler has just answered. */
export async function promptAiChatNotification(): Promise<void> {
  if (isNewUser()) await askOnPromptDay(toHearTheButler)
}

const isNewUser = () => getStoreValue(false, 'is_new_user', userStore())

async function askOnPromptDay(cause: Cause): Promise<void> {
  const switches = await loadNotifySwitches()
  if (areOn(switches)) return
  const registeredAt = userService().userCreatedAt()
  if (!registeredAt) return notifyGuideLog.warning('handleHomeNotifyGuide missing registerAt')
  const day = Math.floor((Date.now() - registeredAt.getTime()) / dayLength) + 1
  if (!promptDays.includes(day) || !canPromptAiChatNotify()) return
  markAiChatPromptShown()
  await askForNotifications(switches, cause)
}
