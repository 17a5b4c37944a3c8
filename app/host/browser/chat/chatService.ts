import { manifestValue } from '../../../core/manifest'
import { ChatSdkError } from '../../chatSdk'
import { plainFetch } from '../plainFetch'

export const serviceAddress = (path: string) => manifestValue('im/url') + path

const notReachable = 300
const refused = 210

/** A call of the chat service by somebody's chat login. */
export async function callChatService<Data>(
  credential: string,
  method: 'GET' | 'POST',
  path: string,
  body?: object,
): Promise<Data> {
  const reply = await plainFetch(serviceAddress(path), {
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
