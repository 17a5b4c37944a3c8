import { BillFlowModel } from '../../../../shared/records/bill'
import { CustomMessageType } from '../../../../shared/records/chat'
import { PromotionMsgType, PromotionType, type ThreadMessageItem } from '../../../../shared/records/promotion'
import type { Recording } from '../../../host/recorder'
import { userService } from '../../account/UserService'
import {
  type ImMessage,
  type ImMessageBody,
  MXIMMessageChatType,
  MXIMMessageStatus,
  MXIMMessageType,
} from '../../chat/imTypes'

/** A message that no chat service knows. */
function localMessage(body: Partial<ImMessageBody>, sentByMe = false): ImMessage {
  const name = userService().getUserInfo()?.im_name ?? ''
  return {
    sentByMe,
    avatarUrl: '',
    body: {
      id: '',
      conversationId: '',
      sender: name,
      receiver: name,
      type: MXIMMessageType.text,
      chatType: MXIMMessageChatType.groupChat,
      source: null,
      time: 0,
      isOnline: false,
      status: MXIMMessageStatus.normal,
      senderProfile: null,
      extension: null,
      text: null,
      ...body,
    },
  }
}

export const ownTextMessage = (text: string, sender?: string): ImMessage =>
  localMessage({ text, ...(sender !== undefined && { sender, receiver: sender }) }, true)

const cardOf = (kind: CustomMessageType, extension: Record<string, string>): Partial<ImMessageBody> => ({
  type: MXIMMessageType.custom,
  extension: { ...extension, msg_type: kind.value },
})

export const ownVoiceMessage = (url: string, { length: duration }: Recording): ImMessage =>
  localMessage(
    { id: url, ...cardOf(CustomMessageType.audio, { data: JSON.stringify({ url, duration }) }) },
    true,
  )

/** A script may name a real bill, which nobody must change or delete here; without any id the editor makes a new one. */
const idOfNoBill = Number.MAX_SAFE_INTEGER

const nobody = { sender: '', receiver: '' }

/** A line of a script, as it would come from the chat. */
export function buildKeeperChatMessage(
  { type, content, flow }: ThreadMessageItem,
  thread: PromotionType,
  { isKeeper = false } = {},
): ImMessage {
  const writer = { isKeeper: String(isKeeper) }
  const receiver = String(userService().currentUserId() ?? '')
  if (type === PromotionMsgType.text)
    return localMessage({
      text: content.replaceAll('\\n', '\n'),
      extension: writer,
      ...(thread === PromotionType.chat ? { receiver } : nobody),
    })
  if (type === PromotionMsgType.image)
    return localMessage({ ...cardOf(CustomMessageType.image, { ...writer, content }), ...nobody })
  const data = JSON.stringify({ flows: [BillFlowModel.toJson({ ...flow, id: idOfNoBill })] })
  return localMessage({ ...cardOf(CustomMessageType.flow, { isKeeper: 'true', data }), receiver })
}
