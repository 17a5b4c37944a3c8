import { manifestValue } from '../../core/manifest'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { apiGet } from '../../net/apiRequest'
import { sopStore, sopUserId } from './SopStore'

const remindKey = 'remindBug'

/** False when the server's answer didn't come, or came too late: then everything stays as it is. */
export async function checkFeedbackReplyRemind(): Promise<boolean> {
  const userId = sopUserId()
  const { timesRead } = sopStore()
  const path = `/bug/${manifestValue('sop/biz')}/${userId}/reply/remind`
  const reply = await apiGet<number>(path, null, {}, { bizType: 'sop' })
  if (!reply.isSuccess || userId !== sopUserId()) return false
  const store = sopStore()
  // Counted before the answers were looked at.
  if (timesRead !== store.timesRead) return false
  // Until the answers are looked at, whatever the server says by now.
  const kept = getStoreValue(0, remindKey, store)
  const count = kept >= 1 ? kept : (reply.data ?? 0)
  if (count !== kept) setStoreValue(count, remindKey, store)
  store.hasNewReply.value = count >= 1
  return true
}

/** The answers are being looked at. */
export function clearFeedbackReplyRemind(): void {
  const store = sopStore()
  store.timesRead += 1
  store.hasNewReply.value = false
  setStoreValue(0, remindKey, store)
}
