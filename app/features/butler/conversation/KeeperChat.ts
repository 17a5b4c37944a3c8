import { lenient, record, strict, type ValueOf } from '../../../../shared/record'
import { generateCompactUuid } from '../../../../shared/records/message'
import { connectivityService } from '../../../host/ConnectivityService'
import { lastLocationJson } from '../../../host/lastLocation'
import { apiPost } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { unsaved } from '../../account/unsaved'
import type { ImMessageBody } from '../../chat/imTypes'

const Attempt = record({ requestId: strict.text, body: lenient.map })

/** What was typed. Sent again unchanged, it goes out as it was: a lost answer must not book its bills twice. */
const unanswered = unsaved('chat unanswered', Attempt)

const newAttempt = (message: string): ValueOf<typeof Attempt> => ({
  requestId: generateCompactUuid(),
  body: { ...lastLocationJson(), message },
})

/** Writes to the butler, whose answer comes as a message of the chat. False when it wasn't taken, which is told. */
export async function sendKeeperChatMessage(
  text: string,
  { requestId, body } = newAttempt(text),
): Promise<boolean> {
  if (!connectivityService().isOnline.value) {
    showToast('网络异常，请稍后再试')
    return false
  }
  const reply = await apiPost('/api/keeper/chat', body, null, { requestId })
  // A refusal is an answer too.
  if (reply.isAnswered && unanswered.value?.requestId === requestId) unanswered.forget()
  return reply.isSuccess
}

/** What was typed. */
export async function sendKeeperChatText(text: string): Promise<boolean> {
  if (!text) {
    showToast('请输入有效内容~')
    return false
  }
  const last = unanswered.value
  const attempt = last?.body.message === text ? last : newAttempt(text)
  unanswered.keep(attempt)
  return sendKeeperChatMessage(text, attempt)
}

/** From now on the same words mean something new. */
export const forgetUnansweredText = () => unanswered.forget()

/** The text whose answer got lost, when it is one of these messages; else nothing. */
export function arrivedText(messages: readonly ImMessageBody[]): string {
  const last = unanswered.value
  const isThere = last && messages.some(({ extension }) => extension?.local_id === last.requestId)
  return isThere ? String(last.body.message) : ''
}
