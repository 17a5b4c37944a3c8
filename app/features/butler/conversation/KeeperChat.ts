import { generateCompactUuid } from '../../../../shared/records/message'
import { single } from '../../../core/single'
import { connectivityService } from '../../../host/ConnectivityService'
import { lastLocationJson } from '../../../host/lastLocation'
import { apiPost } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'

/** What somebody writes to the butler. The answer comes as a message of the chat. */
class KeeperChat {
  /** Sent again unchanged, it goes out under the same name: a lost answer must not book its bills twice. */
  private unanswered = { text: '', requestId: '' }

  /** False when it wasn't taken, which the person has been told then. */
  async send(text: string, extra: object): Promise<boolean> {
    if (!connectivityService().isOnline.value) {
      showToast('网络异常，请稍后再试')
      return false
    }
    if (this.unanswered.text !== text) this.unanswered = { text, requestId: generateCompactUuid() }
    const { requestId } = this.unanswered
    const reply = await apiPost('/api/keeper/chat', { ...extra, message: text }, null, { requestId })
    // A refusal is an answer too.
    if (reply.code !== -1 && this.unanswered.requestId === requestId)
      this.unanswered = { text: '', requestId: '' }
    return reply.isSuccess
  }
}

const keeperChat = single(() => new KeeperChat())

export const sendKeeperChatMessage = (text: string, extra: object = lastLocationJson()): Promise<boolean> =>
  keeperChat().send(text, extra)

/** What was typed. */
export async function sendKeeperChatText(text: string): Promise<boolean> {
  if (text) return sendKeeperChatMessage(text)
  showToast('请输入有效内容~')
  return false
}
