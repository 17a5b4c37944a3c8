import { generateCompactUuid } from '../../../../shared/records/message'
import { single } from '../../../core/single'
import { connectivityService } from '../../../host/ConnectivityService'
import { lastLocationJson } from '../../../host/lastLocation'
import { apiPost } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'

/** What somebody writes to the butler. The answer comes as a message of the chat. */
class KeeperChat {
  /** Sent again unchanged, it goes out as it was: a lost answer must not book its bills twice. */
  private unanswered: { requestId: string; body: { message: string } } | null = null

  /** Typed again the same words mean something new. */
  forgetUnanswered(): void {
    this.unanswered = null
  }

  /** False when it wasn't taken, which the person has been told then. */
  async send(text: string, extra: object): Promise<boolean> {
    if (!connectivityService().isOnline.value) {
      showToast('网络异常，请稍后再试')
      return false
    }
    if (this.unanswered?.body.message !== text)
      this.unanswered = { requestId: generateCompactUuid(), body: { ...extra, message: text } }
    const attempt = this.unanswered
    const { requestId } = attempt
    const reply = await apiPost('/api/keeper/chat', attempt.body, null, { requestId })
    // A refusal is an answer too.
    if (reply.isAnswered && this.unanswered === attempt) this.forgetUnanswered()
    return reply.isSuccess
  }
}

const keeperChat = single(() => new KeeperChat())

export const sendKeeperChatMessage = (text: string, extra: object = lastLocationJson()): Promise<boolean> =>
  keeperChat().send(text, extra)

export const forgetUnansweredText = () => keeperChat().forgetUnanswered()

/** What was typed. */
export async function sendKeeperChatText(text: string): Promise<boolean> {
  if (text) return sendKeeperChatMessage(text)
  showToast('请输入有效内容~')
  return false
}
