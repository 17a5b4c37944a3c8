import type { JsonObject } from '../../../shared/json'
import { getLogger } from '../../core/log'
import type { SdkMessage } from '../../host/chatSdk'

/** A message on its way, with what an interceptor has found out about it. */
export interface MessageInterceptPass {
  message: SdkMessage
  extra: JsonObject
}

export interface MessageInterceptReject {
  error: string | object
}

/** Looks at a message on its way out or in. It may change or stop it. */
export type MessageInterceptor = (
  passed: MessageInterceptPass,
) => Promise<MessageInterceptPass | MessageInterceptReject>

export async function runInterceptors(
  interceptors: readonly MessageInterceptor[],
  message: SdkMessage,
  way: 'Request' | 'Response',
): Promise<MessageInterceptPass | MessageInterceptReject> {
  let passed: MessageInterceptPass = { message, extra: {} }
  for (const intercept of interceptors) {
    const result = await intercept(passed).catch((thrown: unknown) => ({ thrown }))
    if ('thrown' in result) {
      getLogger('MX_Open_IM').warning(`_run${way}MessageInterceptors error: ${result.thrown}`)
      return { error: 'interceptorState is not InterceptorStateOK' }
    }
    if ('error' in result) return result
    passed = result
  }
  return passed
}
