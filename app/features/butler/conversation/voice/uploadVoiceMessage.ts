import { isDebugEnabled } from '../../../../core/manifest'
import { lastLocationJson } from '../../../../host/lastLocation'
import type { Recording } from '../../../../host/recorder'
import { apiPost } from '../../../../net/apiRequest'
import { showToast } from '../../../../ui/toast'

/** Both windows get it as a message of the chat. */
export async function uploadVoiceMessage({ sound, length, words }: Recording): Promise<boolean> {
  const form = new FormData()
  form.set('file', sound, `tm_${Date.now()}`)
  form.set('duration', String(length))
  for (const [name, value] of Object.entries(lastLocationJson())) form.set(name, String(value))
  if (words && isDebugEnabled()) form.set('words', words)
  const { isSuccess, msg } = await apiPost('/api/keeper/speech', form)
  // What the server says has been shown already.
  if (!isSuccess && !msg) showToast('发送失败')
  return isSuccess
}
