import { showToast } from '../../ui/toast'
import { currentGroupId } from './conversations'
import { sendImCustomMessage } from './sendImCustomMessage'

/** Nothing else that the app sends by itself has a text to be checked. Only a developer's server takes it. */
export async function sendStandInText(text: string): Promise<void> {
  const data = JSON.stringify({ link: { content: text } })
  const params = { msg_type: 'link', isKeeper: 'false', stand_in: 'true', body: text, data }
  const { name } = await sendImCustomMessage(currentGroupId(), params)
  if (name !== 'ok') showToast('发送失败')
}
