import { manifestValue } from '../../../core/manifest'
import { getStoreValue, StoreBox } from '../../../core/StoreBox'
import { ChatSdkError } from '../../chatSdk'
import { plainFetch } from '../../network'
import { chatCut } from './chatSettings'

/** Who is signed in to the chat on this phone: "name:token" under "login". */
export const chatLoginBox = new StoreBox('host.chat')
export const chatLoginKey = 'login'

export const serviceAddress = (path: string) => manifestValue('im/url') + path

const notReachable = 300
const refused = 210

/** A call of the chat service by somebody's chat login. */
export async function callChatService<Data>(
  credential: string,
  method: 'GET' | 'POST',
  path: string,
  body?: object,
  address = serviceAddress(path),
): Promise<Data> {
  if (chatCut.value) throw new ChatSdkError(notReachable, 'the panel has cut the chat')
  const reply = await plainFetch(address, {
    method,
    headers: { Authorization: `Bearer ${credential}`, 'Content-Type': 'application/json' },
    ...(body && { body: JSON.stringify(body) }),
  }).then(
    (response) => response.json(),
    () => null,
  )
  if (!reply || reply.code >= 500) throw new ChatSdkError(notReachable, 'the chat service is not reachable')
  if (reply.code !== 200) throw new ChatSdkError(refused, reply.msg)
  return reply.data
}

/** The butler writes to who is signed in here. Only a developer's server takes that. */
export function sendStandInMessage(kind: string): Promise<void> {
  const path = '/im/stand-in'
  // The panel knows no manifest; it comes from the same server.
  return callChatService(getStoreValue('', chatLoginKey, chatLoginBox), 'POST', path, { kind }, path)
}
