import { type JsonObject, jsonMapOf } from '../../../shared/json'
import type { TMMessage } from '../../../shared/records/message'
import { trackCmgoEvent } from '../../core/analytics'
import { apiGetList } from '../../net/apiRequest'
import { currentGroupId } from './conversations'

// The butler has something to say at its time, such as the summary of a week. One of the pair's apps fetches it from
// the server and posts it into their group.

const pushTemplate = {
  name: 'fenmo',
  title_args: ['啾朵口袋'],
  content_args: ['叮叮叮·今日总结请查收～'],
}

export function onHomeMainMessage({ type }: TMMessage): void {
  if (type.name === 'sendIMCustomMessage') void checkKeeperSchedule()
}

/** The server tells with each report that the app is in use whether something waits. */
export function onUserOnlineReply(data: unknown): void {
  if (jsonMapOf(data).has_scheduled === true) void checkKeeperSchedule()
}

export async function checkKeeperSchedule(): Promise<void> {
  const asIs = { fromJson: (json: JsonObject) => json }
  const { dataOnSuccess: messages } = await apiGetList('/api/keeper/scheduled', asIs)
  if (Array.isArray(messages)) await Promise.all(messages.map(sendScheduled))
}

/** One that doesn't arrive is handed out again by the server. */
async function sendScheduled(message: JsonObject): Promise<void> {
  const texts = Object.entries(message).map(([key, value]) => [
    key,
    typeof value === 'string' ? value : JSON.stringify(value),
  ])
  const params = { ...Object.fromEntries(texts), isKeeper: 'true' }
  const { sendImCustomMessage } = await import('./sendImCustomMessage')
  const status = await sendImCustomMessage(currentGroupId(), params, { em_push_template: pushTemplate })
  const type = message.msg_type
  if (status.name === 'ok' && type)
    trackCmgoEvent('AIMessage.Send.SUC', { type: type === 'flow' ? 'regular' : type })
}
