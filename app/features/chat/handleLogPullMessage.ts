import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { logService } from '../../host/LogService'

/** The reasons for those that are under way. */
const uploading = new Set<string>()

/**
 * The people who run the app ask for the logs of this phone. The server asks again whenever the phone is back, until
 * they have come.
 */
export async function handleLogPullMessage(reason: string, uid: number): Promise<void> {
  const log = getLogger('MQService')
  log.info(`日志的 消息到达 ${reason}`)
  if (!reason || uploading.has(reason)) return
  const atUser = manifestValue('logger/atUser')
  const notice = { userIdText: String(uid), reason, mentionUserIds: atUser ? [atUser] : [] }
  uploading.add(reason)
  await logService()
    .uploadLogs({ uid, fromMQ: true }, notice)
    .catch((error) => log.warning(`the logs can't be uploaded: ${error}`))
  uploading.delete(reason)
}
