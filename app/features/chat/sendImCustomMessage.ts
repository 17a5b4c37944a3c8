import type { JsonObject } from '../../../shared/json'
import { chatSdk, type SdkMessage } from '../../host/chatSdk'
import { MXIMSendMSGStatus } from './imTypes'
import { runInterceptors } from './interceptors'
import { conversationKey, mxim } from './MXIM'
import { toImMessage } from './toImMessage'

/** Puts a message of one of the app's own kinds into a group. It shows at once; what can't be sent goes again. */
export async function sendImCustomMessage(
  groupId: string,
  params: Record<string, string>,
  attributes: JsonObject = {},
): Promise<MXIMSendMSGStatus> {
  const im = mxim()
  const { ok, loginFail, unknowFail } = MXIMSendMSGStatus
  if (Object.keys(params).length === 0) return unknowFail
  if (!(await im.ensureImLogin()) || !im.chatUser) return loginFail
  try {
    const written = outgoing(groupId, im.chatUser.userId, params, attributes)
    const result = await runInterceptors(im.requestInterceptors, written, 'Request')
    if ('error' in result) return unknowFail
    const { message } = result
    const body = await toImMessage(message, { isIntercepted: false })
    if (body) {
      // What nobody has opened yet is loaded as a whole.
      im.loaded.get(conversationKey(body.sender, body.receiver))?.unshift(body)
      im.tellListeners((listener) => listener.onNewMessage?.(body))
      im.log.info(`绑定UI时ID: ${body.id}`)
    }
    await chatSdk.sendMessage(message)
    im.log.info(`发送完成ID: ${message.localId}`)
    im.log.info('_onConversationUpdate')
    return ok
  } catch (error) {
    im.log.warning(`sendMessage Exception : ${error}`)
    return unknowFail
  }
}

function outgoing(
  group: string,
  from: string,
  params: Record<string, string>,
  attributes: JsonObject,
): SdkMessage {
  const at = Date.now()
  return {
    id: null,
    localId: `${at}${Math.floor(Math.random() * 99_999)}`,
    conversation: group,
    from,
    to: group,
    at,
    chatType: 'groupChat',
    status: 'create',
    isRead: true,
    isOnline: true,
    attributes,
    body: { type: 'custom', event: '', params },
  }
}
