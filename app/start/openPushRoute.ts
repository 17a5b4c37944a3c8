import { jsonMapOf } from '../../shared/json'
import { type PushMessageModel, parsePushPayload } from '../../shared/records/push'
import { launchSourceService } from '../core/launchSource'
import { getLogger } from '../core/log'
import { manifestValue } from '../core/manifest'
import { appRouter } from '../core/router'
import { currentLoginToken } from '../features/account/LoginAuthStore'
import { openBillDetailById } from '../features/bill/detail/openBillDetail'
import { pushRoute } from '../features/home/navigation'
import { mxPush, pushBrand } from '../host/push'
import { overlayService } from '../ui/overlay'

const log = getLogger('AppLog')
const xiaomiChannel = '130623'

/** The phone gets what is meant for the stored user, and a tap opens it. */
export async function startPush(): Promise<void> {
  const service = { biz: manifestValue('biz'), url: manifestValue('push/url') }
  const channel = pushBrand() === 'xiaomi' && { channelId: xiaomiChannel }
  await mxPush().start({ ...service, ...channel }, openPushRoute)
  if (currentLoginToken()) mxPush().bindUser(currentLoginToken())
}

/** Opens what a tapped push is about, once the home page is there. */
export async function openPushRoute(payload: string): Promise<void> {
  await launchSourceService().launchGate
  launchSourceService().handleLaunchSource('push', payload)
  let message: PushMessageModel
  try {
    message = parsePushPayload(JSON.parse(payload))
  } catch (error) {
    return log.warning(`外部跳转 -> 推送消息无法读取: ${error}`)
  }
  log.info(`外部跳转 -> 推送消息: ${payload}`)
  // It would lie over the page that opens: a comment that is being typed is meant for the bill that shows now.
  overlayService().putAside()
  const { route, extra } = message
  if (route.startsWith('/home')) return pushRoute(route)
  if (route === '/bill/select_transaction_details') return openBillDetailFromPush(message)
  if (!isShown(message)) setTimeout(() => void appRouter().push(route, extra), 50)
}

/** Whoever left the app on that very page is back on it. What it is about, such as a vault, may stand in the extra. */
function isShown({ route, extra }: PushMessageModel): boolean {
  const shown = appRouter().top?.state
  const about = jsonMapOf(shown?.extra)
  return shown?.location === route && Object.entries(extra).every(([key, value]) => about[key] === value)
}

async function openBillDetailFromPush({ extra }: PushMessageModel): Promise<void> {
  const id = /^\d{1,15}$/.test(String(extra.flow_id)) ? Number(extra.flow_id) : 0
  if (id > 0) await openBillDetailById(id)
}
