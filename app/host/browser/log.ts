import type { JsonObject } from '../../../shared/json'
import { generateCompactUuid } from '../../../shared/records/message'
import { LogLevel } from '../../core/log'
import { getStoreValue } from '../../core/StoreBox'
import { lookupServiceOrNull } from '../../core/serviceRegistry'
import { deviceInfoBox } from '../../core/stores'
import { NetHostAdapter } from '../../net/NetHostAdapter'
import type { ChannelMethods } from '../bridge'
import type { PanelConnection } from '../panelChannel'
import { logFile } from './LogFile'
import { plainFetch } from './plainFetch'

/** The log of the phone: the browser's console, the panel, and a file that is uploaded on request. */
export function logChannel(panel: PanelConnection): ChannelMethods {
  return {
    setup_mxlog() {},
    mxlogWithLevel({ msg, level, tag = '' }: { msg: string; level: number; tag?: string }) {
      const write =
        level >= LogLevel.severe ? console.error : level >= LogLevel.warning ? console.warn : console.info
      write(`[${tag}] ${msg}`)
      panel.tell({ time: Date.now(), tag, message: msg, level })
      logFile().append(`${new Date().toISOString()} ${level} [${tag}] ${msg}`)
    },
    async uploadLog({ uid, fromMQ }: { uid?: number; fromMQ?: boolean }) {
      const device_id = getStoreValue('', 'deviceid', deviceInfoBox())
      const text = await logFile().read()
      await tellServer('/api/phone/logs', { id: generateCompactUuid(), device_id, uid, fromMQ, text })
    },
    postNotice: (message: JsonObject) => tellServer('/api/phone/log_notice', message),
  }
}

const longestUpload = 60_000

/** With the sign-in, when there is one: it tells whose logs these are. */
async function tellServer(address: string, body: JsonObject): Promise<void> {
  const token = lookupServiceOrNull(NetHostAdapter)?.bearerToken()
  const reply = await plainFetch(address, {
    method: 'POST',
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(longestUpload),
  })
  const { code, msg } = await reply.json()
  if (code !== 200) throw new Error(`code = ${code}, msg = ${msg}`)
}
