import { generateCompactUuid } from '../../../../../shared/records/message'
import { getLogger } from '../../../../core/log'
import { lastLocationJson } from '../../../../host/lastLocation'
import type { Recording } from '../../../../host/recorder'
import { apiPost } from '../../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../../ui/dialogs/CustomMessageDialog'
import { showToast } from '../../../../ui/toast'

/** Both windows get it as a message of the chat. */
export async function uploadVoiceMessage({ sound, length, words }: Recording): Promise<boolean> {
  const form = new FormData()
  form.set('file', sound, `tm_${Date.now()}`)
  form.set('duration', String(length))
  for (const [name, value] of Object.entries(lastLocationJson())) form.set(name, String(value))
  if (words) form.set('words', words)
  return send(form, generateCompactUuid())
}

/** Nobody wants to say it all again because the network was gone. It arrives once, however often it is sent. */
async function send(form: FormData, requestId: string): Promise<boolean> {
  const { isSuccess, isAnswered, msg } = await apiPost('/api/keeper/speech', form, null, { requestId })
  if (isSuccess) return true
  getLogger('VoiceInput').severe(`startOrStopRecording: ${msg}`)
  // What the server says has been shown already.
  if (!msg) showToast('发送失败')
  return !isAnswered && (await isWantedAgain()) === true && send(form, requestId)
}

const isWantedAgain = () =>
  showCustomMessageDialog({
    title: '语音没有发出去',
    content: '刚才说的话还在，要再发一次吗？',
    confirmText: '再发一次',
    buttons: 'both',
  })
