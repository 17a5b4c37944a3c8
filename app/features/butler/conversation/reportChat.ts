import { trackEvent } from '../../../core/analytics'
import { showToast } from '../../../ui/toast'
import { currentGroupId, loadLocalMessages, loadMessages } from '../../chat/conversations'

/** Those who run the app hear which chat it is about, and how far it had come. */
export async function reportChat(): Promise<void> {
  showToast('举报成功')
  const groupId = currentGroupId()
  // A phone that has never opened the chat has nothing of it yet.
  const newest = (await loadLocalMessages(groupId))[0] ?? (await loadMessages(groupId))[0]
  trackEvent('AI_chat_report', { group_id: groupId, message_id: newest?.id ?? '' })
}
