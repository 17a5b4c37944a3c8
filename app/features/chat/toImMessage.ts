import type { JsonObject } from '../../../shared/json'
import { keeperNamePrefix } from '../../../shared/records/chat'
import { type SdkMessage, sdkMessageId } from '../../host/chatSdk'
import { type ImMessageBody, MXIMMessageChatType, MXIMMessageStatus, MXIMMessageType } from './imTypes'
import { runInterceptors } from './interceptors'
import { mxim } from './MXIM'

/** Nothing for a kind that the app doesn't know, and for what an interceptor stops. */
export async function toImMessage(
  message: SdkMessage,
  { isIntercepted = true } = {},
): Promise<ImMessageBody | null> {
  const passed = await runInterceptors(isIntercepted ? mxim().responseInterceptors : [], message, 'Response')
  const body = 'error' in passed ? null : buildImMessageBody(passed.message)
  // The butler has a face of its own: asking for its profile would only hold its messages up.
  if (
    body?.isOnline &&
    body.chatType === MXIMMessageChatType.groupChat &&
    !body.sender.startsWith(keeperNamePrefix)
  )
    body.senderProfile = await mxim().getImUserInfo(body.sender)
  return body
}

function buildImMessageBody(source: SdkMessage): ImMessageBody | null {
  const content = contentOf(source)
  return (
    content && {
      conversationId: source.conversation,
      sender: source.from,
      receiver: source.to,
      chatType: MXIMMessageChatType[source.chatType],
      source,
      time: source.at,
      isOnline: source.isOnline,
      status: statusOf(source),
      id: sdkMessageId(source),
      senderProfile: null,
      ...content,
    }
  )
}

function contentOf({
  body,
  attributes,
}: SdkMessage): Pick<ImMessageBody, 'type' | 'text' | 'extension'> | null {
  if (body.type === 'text') return { type: MXIMMessageType.text, text: body.text, extension: attributes }
  if (body.type === 'cmd') return { type: MXIMMessageType.cmd, text: body.action, extension: null }
  if (body.type !== 'custom') return null
  const extension: JsonObject = { ...body.params, ...attributes }
  return { type: MXIMMessageType.custom, text: body.event, extension }
}

function statusOf({ attributes, status, isRead }: SdkMessage): MXIMMessageStatus {
  if ('revoke' in attributes) return MXIMMessageStatus.revoke
  if (status === 'fail') return MXIMMessageStatus.fail
  if (status !== 'success') return MXIMMessageStatus.sending
  return isRead ? MXIMMessageStatus.normal : MXIMMessageStatus.unread
}
