import { setTimeout as pause } from 'node:timers/promises'
import { promisify } from 'node:util'
import { gunzip, type InputType, type ZlibOptions } from 'node:zlib'
import { z } from 'zod'
import { reportKinds } from '../../../shared/reportKinds'
import type { Api } from '../../core/Api'
import { requireDisk } from '../../core/disk'
import { Refusal } from '../../core/Refusal'
import { Turns } from '../../core/Turns'
import { keepLog } from './logs'
import { answerLogRequests, reportKeeper, takeNotice } from './store'

/** Of the phone's own making. Those of the server have a space. */
const id = z.string().regex(/^\S{1,64}$/)
const deviceId = z.string().max(64)

const batch = z.object({
  records: z
    .array(
      z.object({
        id,
        kind: z.enum(reportKinds),
        device_id: deviceId,
        // It has come as JSON: to look at each value would take long.
        content: z.record(z.string(), z.unknown()),
      }),
    )
    .max(100),
})

const log = z.object({
  id,
  device_id: deviceId,
  uid: z.union([z.string(), z.number()]).nullish(),
  fromMQ: z.boolean().nullish(),
  /** As Base64. */
  gzip: z.string(),
})

const notice = z.object({
  msg_type: z.literal('text'),
  content: z.object({ text: z.string().max(2000) }),
  mention: z.object({ user_ids: z.array(z.string()) }).optional(),
})

/** What a shortcut has read from the screen of a payment, as Base64. */
const longestPayment = 20_000

const largestLog = 10 * 1024 * 1024
/** Bytes in a ms. A log of some kB may unpack to megabytes, and while the disk is busy with them everybody's bills wait. */
const logsWritten = 20_000
/** Beside the event loop: one that somebody has packed badly on purpose takes half a second. */
const unpack = promisify<InputType, ZlibOptions, Buffer>(gunzip)

async function unpackLog(gzip: string): Promise<string> {
  try {
    return (await unpack(Buffer.from(gzip, 'base64'), { maxOutputLength: largestLog })).toString()
  } catch (error) {
    const isTooLarge = error instanceof RangeError
    throw isTooLarge ? new Refusal('日志过大', 413) : new Refusal('日志无法读取')
  }
}

/** What phones tell the people who run the app. */
export function phoneReportRoutes(api: Api): void {
  const { db, settingsFile, logsFolder } = api.services
  const keepReports = reportKeeper(db)
  const keep: typeof keepReports = (...reports) => {
    requireDisk(logsFolder)
    return keepReports(...reports)
  }
  /** Logs that are still being written would make room for each other. */
  const turns = new Turns({ all: 1, waiting: 20 })

  for (const path of ['/api/v2/poke/events', '/api/v2/poke/users', '/mxops/api/apm/ingest/bulk']) {
    api.open('POST', path, { body: batch }, async ({ body }) => {
      const reports = body.records.map((record) => ({
        ...record,
        content: JSON.stringify(record.content),
        at: Date.now(),
      }))
      await keep(null, reports)
      return null
    })
  }

  api.open(
    'POST',
    '/api/phone/logs',
    { body: log, largestBody: largestLog },
    async ({ body, signedIn, address }) => {
      const user = await signedIn()
      if (body.uid && String(body.uid) !== String(user?.id)) throw new Refusal('不能上传其他用户的日志', 403)
      requireDisk(logsFolder)
      const { id, device_id } = body
      const userId = user?.id ?? null
      const content = await turns.take(
        user?.id ?? 'signed out',
        async () => {
          const text = await unpackLog(body.gzip)
          await pause(text.length / logsWritten)
          return keepLog(logsFolder, { id, user_id: userId, device_id }, text)
        },
        { isStranger: !user, network: address, kind: 'log' },
      )
      await keep(userId, [{ id, kind: 'log', device_id, content, at: Date.now() }])
      if (user && body.fromMQ) await answerLogRequests(db, user.id)
      return null
    },
  )

  api.on('POST', '/api/phone/log_notice', { body: notice }, async ({ caller, body }) => {
    if (!(await takeNotice(db, caller.id))) throw new Refusal('没有请求过该用户的日志', 403)
    const report = { id: crypto.randomUUID(), kind: 'notice', device_id: '' }
    await keep(caller.id, [{ ...report, content: JSON.stringify(body), at: Date.now() }])
    const { botAddress } = settingsFile.read()
    if (botAddress) await tellBot(botAddress, body)
    return null
  })

  api.on(
    'POST',
    '/api/auto/log',
    { body: z.object({ text: z.string().max(longestPayment) }) },
    async ({ caller, body, request }) => {
      const id = `auto ${caller.id} ${request.id || crypto.randomUUID()}`
      await keep(caller.id, [{ id, kind: 'auto', device_id: '', content: body.text, at: Date.now() }])
      return null
    },
  )

  const install = z.looseObject({ device_id: deviceId.min(1, '缺少设备标识') })
  api.open('POST', '/api/device/report', { body: install }, async ({ body }) => {
    const { device_id } = body
    const id = `install ${device_id}`
    await db.deleteFrom('phone_report').where('id', '=', id).execute()
    const content = JSON.stringify(body)
    await keep(null, [{ id, kind: 'install', device_id, content, at: Date.now() }])
    return { status: settingsFile.read().installStatus }
  })
}

/** The address holds a token: no error may show it. */
async function tellBot(address: string, body: unknown): Promise<void> {
  const reply = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(5000),
  }).catch(() => null)
  if (reply?.status !== 200) throw new Refusal(reply?.statusText ?? '机器人没有应答', reply?.status ?? 502)
}
