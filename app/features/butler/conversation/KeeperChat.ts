import { lenient, record, strict } from '../../../../shared/record'
import { generateCompactUuid } from '../../../../shared/records/message'
import { connectivityService } from '../../../host/ConnectivityService'
import { lastLocationJson } from '../../../host/lastLocation'
import { apiPost } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { unsaved } from '../../account/unsaved'

const Attempt = record({ requestId: strict.text, body: lenient.map })

/** Sent again unchanged, it goes out as it was: a lost answer must not book its bills twice. */
const unanswered = unsaved('chat unanswered', Attempt)
/** The same for what goes out by one tap, which leaves alone what was typed. */
const unansweredTap = unsaved('chat unanswered tap', Attempt)

/** Writes to the butler, whose answer comes as a message of the chat. False when it wasn't taken, which is told. */
export async function sendKeeperChatMessage(
  text: string,
  extra: object = lastLocationJson(),
  unanswered = unansweredTap,
): Promise<boolean> {
  if (!connectivityService().isOnline.value) {
    showToast('网络异常，请稍后再试')
    return false
  }
  const last = unanswered.value
  const attempt =
    last?.body.message === text
      ? last
      : { requestId: generateCompactUuid(), body: { ...extra, message: text } }
  unanswered.keep(attempt)
  const { requestId, body } = attempt
  const reply = await apiPost('/api/keeper/chat', body, null, { requestId })
  // A refusal is an answer too.
  if (reply.isAnswered && unanswered.value?.requestId === requestId) unanswered.forget()
  return reply.isSuccess
}

/** Typed again the same words mean something new. */
export function forgetUnansweredText(): void {
  unanswered.forget()
  unansweredTap.forget()
}

/** What was typed. */
export async function sendKeeperChatText(text: string): Promise<boolean> {
  if (text) return sendKeeperChatMessage(text, lastLocationJson(), unanswered)
  showToast('请输入有效内容~')
  return false
}
