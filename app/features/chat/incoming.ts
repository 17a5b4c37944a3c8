import { isJsonObject, type JsonObject } from '../../../shared/json'
import { packageText } from '../../core/texts/packageTexts'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { type ChatSdkEvents, handleChatSdkEvents, type SdkMessage, sdkMessageId } from '../../host/chatSdk'
import { showLocalNotification } from '../../host/localNotifications'
import { showToast } from '../../ui/toast'
import { forgetHistory, markMessageRevoked } from './conversations'
import { type ImMessageBody, MXIMChatType, MXIMMessageStatus, MXIMMessageType, MXIMStatus } from './imTypes'
import { announceLiveStream } from './liveMessages'
import { conversationKey, mxim } from './MXIM'
import { newMessageNotificationText } from './newMessageNotificationText'
import { toImMessage } from './toImMessage'

/** Each chat notification takes the place of the one before. */
const notificationId = 58

/** What the phone's chat client tells, from now on. */
export function registerImListeners(): void {
  const { log } = mxim()
  const becomes = (status: MXIMStatus) => mxim().onImStatusChanged(status)
  handleChatSdkEvents({
    connected() {
      becomes(MXIMStatus.connectOK)
      announceLiveStream()
    },
    disconnected: () => becomes(MXIMStatus.disconnect),
    loggedInOnOtherDevice(device) {
      log.info(`其他设备登录: ${device}`)
      becomes(MXIMStatus.kickoff)
    },
    kickedByOtherDevice() {
      showToast('其他设备登录，请重新登录')
      becomes(MXIMStatus.kickoff)
    },
    tokenWillExpire() {
      log.info('im token 将要过期:')
      becomes(MXIMStatus.tokenWillExpire)
    },
    tokenDidExpire() {
      log.info('im token 已经过期:')
      becomes(MXIMStatus.tokenDidExpire)
    },
    offlineSyncStarted() {
      log.info('开始接收离线消息')
      becomes(MXIMStatus.offlineMessagesSyncStart)
    },
    offlineSyncFinished() {
      log.info('离线消息接收完成')
      becomes(MXIMStatus.offlineMessagesSyncFinish)
    },
    messagesReceived: (messages) => eachInOrder(messages, onNewImMessage),
    commandsReceived: (messages) => eachInOrder(messages, onCommand),
    messagesRead: onImReadReceipt,
    groupMessagesRead: () => mxim().tellListeners((listener) => listener.onGroupRead?.()),
    messagesRecalled(recalls) {
      log.info('onMessagesRecalled')
      for (const { id, message } of recalls) {
        if (message) void onImMessageRevoked(message)
        else mxim().notifyMessageStatus(id, MXIMMessageStatus.revoke)
      }
    },
    messageContentChanged: onImMessageContentChanged,
    // It may have been read in another window.
    conversationUpdated() {
      log.info('_onConversationUpdate')
      return mxim().refreshUnreadCount()
    },
    historyCleared: forgetHistory,
    conversationRead: () => log.info('_onConversationRead'),
    reactionsChanged: () => mxim().tellListeners((listener) => listener.onReactionsChanged?.()),
    sendSucceeded: ({ localId, message }) => onImMessageSendResult(localId, message),
    sendFailed: ({ localId, message, error }) => onImMessageSendResult(localId, message, error),
  })
  log.info('set listeners done.')
}

async function eachInOrder<Item>(items: readonly Item[], take: (item: Item) => unknown): Promise<void> {
  for (const item of items) await take(item)
}

/** They tell of changes to the book, and don't wait for the login to the chat. */
async function onCommand(message: SdkMessage): Promise<void> {
  mxim().log.info(`_onRecvNewMessage ${message.localId}`)
  const command = await toImMessage(message)
  if (!command) return
  mxim().tellListeners((listener) => void listener.onCommand?.(command))
  await afterNewImMessage(command)
}

async function onNewImMessage(message: SdkMessage): Promise<void> {
  const im = mxim()
  if (!(await im.ensureImLogin())) return
  im.log.info(`_onRecvNewMessage ${message.localId}`)
  const body = await toImMessage(message)
  if (!body) return im.log.info(`unknow msg type ${message.body.type}`)
  // What nobody has opened yet is loaded as a whole.
  const loaded = im.loaded.get(conversationKey(body.sender, body.receiver))
  if (loaded?.some(({ id }) => id === body.id)) return
  loaded?.unshift(body)
  im.tellListeners((listener) => listener.onNewMessage?.(body))
  await showImMessageNotification(body)
  await afterNewImMessage(body)
}

async function afterNewImMessage(body: ImMessageBody): Promise<void> {
  const im = mxim()
  // How many have come meanwhile is counted once, when the conversation is told to have changed.
  if (im.pagesInView.size > 0) return im.log.info('is in chat, return')
  const own = im.chatUser?.userId
  if (body.sender === own) return im.log.info(`self is sender, return,userinfo:${own},sender:${body.sender}`)
  if (!body.isOnline) return
  if (body.type !== MXIMMessageType.cmd)
    await im.refreshUnreadCount(body.conversationId, MXIMChatType[body.chatType.name])
  logInAppNotification(body)
}

/** Whoever is in the app sees by the number of unread messages that one has come. */
const logInAppNotification = ({ text, id }: ImMessageBody) =>
  mxim().log.info(`应用内通知: ${text ? id : '------ 默认文案 ------'}`)

/** While the app isn't in front. What came before this phone was there again shows no more. */
async function showImMessageNotification(message: ImMessageBody): Promise<void> {
  const { isOnline, sender, source } = message
  const { config, chatUser, log } = mxim()
  const isSeen = appLifecycleTracker().state.value === 'resumed'
  if (isSeen || !isOnline) return log.info('in app,return')
  const own = chatUser?.userId
  if (sender === own) return log.info(`self is sender,return _userInfo:${own},sender:${sender}`)
  if (!config) return
  const attributes: JsonObject = source?.attributes ?? {}
  if (attributes.em_ignore_notification === true) return
  const push = attributes.em_push_ext
  const payload = isJsonObject(push) && isJsonObject(push.custom) ? JSON.stringify(push.custom) : ''
  await showLocalNotification({
    id: notificationId,
    title: packageText('mx_im', 'newMessage'),
    text: imNotificationBody(message),
    payload,
    channel: config.channel,
  })
}

const imNotificationBody = ({ type, text, extension }: ImMessageBody) =>
  newMessageNotificationText(
    type === MXIMMessageType.text ? { text: text ?? '' } : { extension: extension ?? {} },
  )

/** The partner has read them. */
async function onImReadReceipt(messages: readonly SdkMessage[]): Promise<void> {
  const im = mxim()
  if (!(await im.ensureImLogin())) return
  im.log.info(`_onMsgReadReceipt [${messages.length}]`)
  for (const id of messages.map(sdkMessageId)) {
    im.log.info(`readed msg id ${id}`)
    const message = im.findCachedMessage(id)
    if (message?.status !== MXIMMessageStatus.unread) continue
    message.status = MXIMMessageStatus.normal
    im.notifyMessageStatus(id, MXIMMessageStatus.normal)
  }
}

const sendingStatus = {
  create: MXIMMessageStatus.create,
  progress: MXIMMessageStatus.sending,
  success: MXIMMessageStatus.success,
  fail: MXIMMessageStatus.fail,
}

/** A message of this phone has arrived, or can't be sent. */
async function onImMessageSendResult(
  localId: string,
  message: SdkMessage,
  error?: ChatSdkEvents['sendFailed']['error'],
): Promise<void> {
  const im = mxim()
  im.log.info(`_onMsgDelivered ${localId} ${sdkMessageId(message)}`)
  if (error)
    im.log.info(`_onMsgDelivered error:id--${localId} errorCode:${error.code} errorDes:${error.description}`)
  if (message.body.type === 'cmd') return im.notifyMessageStatus(localId, sendingStatus[message.status])
  const sent = im.findCachedMessage(localId)
  if (!sent || (sent.status !== MXIMMessageStatus.sending && sent.status !== MXIMMessageStatus.create)) return
  const converted = await toImMessage(message, { isIntercepted: false })
  Object.assign(sent, {
    status: error ? MXIMMessageStatus.fail : MXIMMessageStatus.unread,
    source: message,
    extension: converted?.extension ?? null,
    id: sdkMessageId(message),
  })
  im.log.info(`onMsgDelivered：${localId}-->${sent.id},${sent.status}`)
  im.tellListeners((listener) => listener.onMessageUpdated?.(localId, sent))
}

async function onImMessageRevoked(message: SdkMessage): Promise<void> {
  const id = sdkMessageId(message)
  mxim().log.info(`_onMessageRevoked [${id}]`)
  const cached = mxim().findCachedMessage(id)
  if (cached) cached.status = MXIMMessageStatus.undo
  mxim().notifyMessageStatus(id, MXIMMessageStatus.revoke)
  await markMessageRevoked(message)
}

/** A card follows what it shows, such as a bill that was changed or deleted. */
async function onImMessageContentChanged(message: SdkMessage): Promise<void> {
  const id = sdkMessageId(message)
  mxim().log.info(`_onMessageContentChanged [${id}]`)
  const changed = await toImMessage(message)
  if (!changed) return
  const shown = Object.assign(mxim().findCachedMessage(id) ?? {}, changed)
  mxim().tellListeners((listener) => listener.onMessageUpdated?.(id, shown))
}
