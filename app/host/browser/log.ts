import { base64FromBytes } from '../../../shared/base64'
import type { JsonObject } from '../../../shared/json'
import { generateCompactUuid } from '../../../shared/records/message'
import { LogLevel } from '../../core/log'
import { lookupServiceOrNull } from '../../core/serviceRegistry'
import { NetHostAdapter } from '../../net/NetHostAdapter'
import type { ChannelMethods } from '../bridge'
import { deviceId } from '../device'
import { plainFetch } from '../network'
import type { PanelConnection } from '../panelChannel'
import { logFile } from './LogFile'
import { lastReports } from './reports'

/**
 * The log of the phone: the panel, a file that is uploaded on request, and the browser's console. That one is slow, so
 * the built app tells it only what went wrong.
 */
export function logChannel(panel: PanelConnection): ChannelMethods {
  return {
    setup_mxlog() {},
    mxlogWithLevel({ msg, level, tag = '' }: { msg: string; level: number; tag?: string }) {
      if (level >= LogLevel.severe) console.error(`[${tag}] ${msg}`)
      else if (level >= LogLevel.warning) console.warn(`[${tag}] ${msg}`)
      else if (import.meta.env.DEV) console.info(`[${tag}] ${msg}`)
      panel.tell({ time: Date.now(), tag, message: msg, level })
      logFile().append(`${new Date().toISOString()} ${level} [${tag}] ${msg}`)
    },
    async uploadLog({ uid, fromMQ = false }: { uid?: number; fromMQ?: boolean }) {
      const device_id = deviceId()
      const gzip = await gzipped(await logFile().read())
      const log = { id: generateCompactUuid(), device_id, uid, fromMQ, gzip }
      await tellServer('/api/phone/logs', log, fromMQ ? longestUnseenUpload : longestUpload)
    },
    clearLog() {
      lastReports.value = ''
      return logFile().clear()
    },
    postNotice: (message: JsonObject) => tellServer('/api/phone/log_notice', message),
  }
}

const longestUpload = 60_000
/** Nobody waits for it, and the line may be slow. */
const longestUnseenUpload = 300_000

/** A tenth of its size, as Base64. */
async function gzipped(text: string): Promise<string> {
  const packed = new Blob([text]).stream().pipeThrough(new CompressionStream('gzip'))
  return base64FromBytes(new Uint8Array(await new Response(packed).arrayBuffer()))
}

/** With the sign-in, when there is one: it tells whose logs these are. */
async function tellServer(address: string, body: JsonObject, patience = longestUpload): Promise<void> {
  const token = lookupServiceOrNull(NetHostAdapter)?.bearerToken()
  const reply = await plainFetch(address, {
    method: 'POST',
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(patience),
  })
  const { code, msg } = await reply.json()
  if (code !== 200) throw new Error(`code = ${code}, msg = ${msg}`)
}
