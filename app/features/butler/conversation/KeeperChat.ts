import { lenient, record, strict, type ValueOf } from '../../../../shared/record'
import { generateCompactUuid } from '../../../../shared/records/message'
import { ValueNotifier } from '../../../core/Observable'
import { SharedScope } from '../../../core/SharedScope'
import type { Unsaved } from '../../../core/Unsaved'
import { connectivityService } from '../../../host/ConnectivityService'
import { lastLocationJson } from '../../../host/lastLocation'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiPost } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { claimUnsaved, unsaved, unsavedText } from '../../account/unsaved'
import type { ImMessageBody } from '../../chat/imTypes'

const Attempt = record({ requestId: strict.text, body: lenient.map })
type Attempt = ValueOf<typeof Attempt>

const newAttempt = (message: string): Attempt => ({
  requestId: generateCompactUuid(),
  body: { ...lastLocationJson(), message },
})

async function send({ requestId, body }: Attempt): Promise<ApiResponse<null> | null> {
  if (connectivityService().isOnline.value) return apiPost('/api/keeper/chat', body, null, { requestId })
  showToast('网络异常，请稍后再试')
  return null
}

/** Writes to the butler, whose answer comes as a message of the chat. False when it wasn't taken, which is told. */
export async function sendKeeperChatMessage(text: string): Promise<boolean> {
  const reply = await send(newAttempt(text))
  return reply?.isSuccess ?? false
}

/** What is typed to the butler in one window of the phone, until the butler has it. */
export class TypedToKeeper {
  readonly text = new ValueNotifier('')
  /** Sent again unchanged, it goes out as it was: a lost answer must not book its bills twice. */
  private unanswered: Unsaved<Attempt> | null = null
  private isLeft = false
  private letGo = () => {}
  /** What wasn't sent stands there again then. */
  readonly ready = this.takeUp()

  leave(): void {
    this.isLeft = true
    this.letGo()
  }

  readonly send = async (text: string): Promise<boolean> => {
    if (!text) {
      showToast('请输入有效内容~')
      return false
    }
    const last = this.unanswered?.value
    const attempt = last?.body.message === text ? last : newAttempt(text)
    this.unanswered?.keep(attempt)
    const reply = await send(attempt)
    // A refusal is an answer too.
    if (reply?.isAnswered && this.unanswered?.value?.requestId === attempt.requestId) this.forgetUnanswered()
    return reply?.isSuccess ?? false
  }

  /** From now on the same words mean something new. */
  forgetUnanswered(): void {
    this.unanswered?.forget()
  }

  /** The text whose answer got lost, when it is one of these messages; else nothing. */
  arrivedIn(messages: readonly ImMessageBody[]): string {
    const last = this.unanswered?.value
    const isThere = last && messages.some(({ extension }) => extension?.local_id === last.requestId)
    return isThere ? String(last.body.message) : ''
  }

  private async takeUp(): Promise<void> {
    const claimed = await claimUnsaved('chat')
    if (!claimed || this.isLeft) return claimed?.letGo()
    this.letGo = claimed.letGo
    this.unanswered = unsaved(`${claimed.place} unanswered`, Attempt)
    const unsent = unsavedText(claimed.place)
    this.text.value = (unsent.value ?? '') + this.text.value
    const keep = () => {
      if (this.text.value) return unsent.keep(this.text.value)
      unsent.forget()
      this.forgetUnanswered()
    }
    keep()
    this.text.subscribe(keep)
  }
}

/** The chat may lie in the stack twice. */
export const typedToKeeper = new SharedScope(
  'chat',
  () => new TypedToKeeper(),
  (typed) => typed.leave(),
)
