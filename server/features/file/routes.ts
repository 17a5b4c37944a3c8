import { readFileSync } from 'node:fs'
import type { ReadableStream } from 'node:stream/web'
import { serveStatic } from '@hono/node-server/serve-static'
import type { Context, Hono } from 'hono'
import { getMimeType, mimes } from 'hono/utils/mime'
import type { Api } from '../../core/Api'
import { addressOf, calledAddress, callerOf, type Network, withNeighbours } from '../../core/addressOf'
import { Refusal } from '../../core/Refusal'
import { Turns } from '../../core/Turns'
import { credentialsOf, isClosed, openSignIn, type Uploader, uploaderOf } from './credentials'
import { pieceByPiece } from './pieceByPiece'
import { StorageRefusal } from './StorageRefusal'
import {
  countUpload,
  isOwnKey,
  isRecording,
  largestFile,
  leastCounted,
  removeHalfFiles,
  removeObject,
  storeObject,
} from './store'

const path = '/files/'
/** Behind the address of a video: its picture at second 1. The phone that sends the video brings it along. */
const frameQuery = '?vframe/jpg/offset/1'
/** Of a video that the phone couldn't play. */
const neutralFrame = readFileSync(new URL('neutral-frame.jpg', import.meta.url))

/** Phones record and choose more than web pages usually show. */
const mediaTypes = {
  ...mimes,
  flac: 'audio/flac',
  heic: 'image/heic',
  jfif: 'image/jpeg',
  m4a: 'audio/mp4',
  m4v: 'video/mp4',
  mkv: 'video/x-matroska',
  mov: 'video/quicktime',
  wav: 'audio/wav',
}

const isFrame = (context: Context) => context.req.url.endsWith(frameQuery)
const keyOf = (asked: string, context: Context) =>
  `${asked.slice(path.length)}${isFrame(context) ? '.frame.jpg' : ''}`

/** Storage for what people upload: written with short-lived credentials, read by everyone who has the address. */
export function fileRoutes(api: Api, app: Hono): void {
  const { db, keys, filesFolder, network, log } = api.services
  /** As many as a browser sends at once. */
  const turns = new Turns({ each: 6, waiting: 100 })
  /** To one address: hundreds at once would leave no time for anybody else. Those that are taken soon end soon. */
  const sending = new Turns({ each: 50, waiting: 1000 })
  removeHalfFiles(filesFolder)

  api.on('GET', '/file/token/tencent', {}, async ({ caller, token }) =>
    credentialsOf(keys, { userId: caller.id, tokenHash: keys.hash(token) }),
  )

  async function upload(context: Context, { userId, tokenHash }: Uploader) {
    const key = keyOf(context.req.path, context)
    if (!isOwnKey(key, userId) || isRecording(key)) throw new StorageRefusal(400, 'InvalidObjectName')
    const announced = Number(context.req.header('Content-Length') ?? largestFile)
    if (announced > largestFile) throw new StorageRefusal(400, 'EntityTooLarge')
    const sender = { userId, address: addressOf(context, network) }
    const count = (size: number) =>
      countUpload(api.services, sender, size, new StorageRefusal(402, 'PaymentRequired'))
    // What is announced may never come: only as much again as has come is counted ahead.
    let counted = leastCounted
    await count(counted)
    const takeRoom = async (arrived: number) => {
      if (arrived <= counted) return
      const more = Math.min(counted, announced - counted)
      await count(more)
      counted += more
    }
    const content = (context.req.raw.body ?? new Blob().stream()) as ReadableStream
    const requireSignIn = async () => {
      if ((await openSignIn(db, userId))?.tokenHash !== tokenHash)
        throw new StorageRefusal(403, 'AccessDenied')
    }
    const eTag = await storeObject(filesFolder, key, content, takeRoom, requireSignIn)
    // A closed account takes along the files that are there by then. No other file goes: it may be a face already, and
    // anything could take its place.
    if (await isClosed(db, userId)) {
      await removeObject(filesFolder, key)
      throw new StorageRefusal(403, 'AccessDenied')
    }
    return { accessUrl: calledAddress(context, network).href, eTag }
  }

  app.put(`${path}*`, async (context) => {
    const header = (name: string) => context.req.header(`X-Cos-${name}`) ?? ''
    const [id, secret, token] = [header('Secret-Id'), header('Secret-Key'), header('Security-Token')]
    try {
      const uploader = await uploaderOf(api.services, id, secret, token)
      const from = { network: addressOf(context, network), kind: 'upload' }
      return context.json(await turns.take(uploader.userId, () => upload(context, uploader), from))
    } catch (error) {
      // The rest of the file may still be on its way and must not be taken for the next call.
      context.header('Connection', 'close')
      if (error instanceof Refusal) return context.json({ errorCode: 'UploadConflict' }, 409)
      if (error instanceof StorageRefusal) return context.json({ errorCode: error.errorCode }, error.status)
      log(`storing a file failed: ${error}`)
      return context.json({ errorCode: 'InternalError' }, 500)
    }
  })

  app.get(
    `${path}*`,
    async (context: Context, next) => {
      const { incoming, outgoing } = context.env
      const address = callerOf(incoming, network.isBehindProxy)
      const ended = new Promise((end) => outgoing.once('close', end))
      const hasTurn = await new Promise((tell) => {
        const send = () => {
          tell(true)
          return ended
        }
        sending.take(address, send, { isStranger: true }).catch(() => tell(false))
      })
      if (!hasTurn) return context.body(null, 503)
      await next()
      if (!context.res.body) return
      // One customer may have thousands of networks beside each other.
      context.res = new Response(pieceByPiece(context.res.body, withNeighbours(address)), context.res)
    },
    serveStatic({
      root: filesFolder,
      rewriteRequestPath: keyOf,
      onFound: (file, context) => showSafely(file, context, network),
    }),
    (context) =>
      isFrame(context)
        ? context.body(neutralFrame, 200, { 'Content-Type': 'image/jpeg' })
        : context.notFound(),
  )
}

/** Nobody installs or opens what strangers have led them to, under the app's own name. */
const download = 'attachment; filename="file.bin"'

/** What asks for a file that a page shows. Older phones don't say; Safari plays no download. */
const inPages = ['image', 'video', 'audio', undefined]

/** Anybody may have uploaded this: only what can't run a script is shown, the rest is a download. */
function showSafely(file: string, context: Context, { names }: Network): void {
  const type = getMimeType(file, mediaTypes) ?? ''
  const isShown = /^(image|audio|video)\//.test(type) && !type.startsWith('image/svg')
  context.header('Content-Type', isShown ? type : 'application/octet-stream')
  // By a link a stranger's picture would fill the window below that name. On this machine the makers look at it.
  const isInPage = inPages.includes(context.req.header('Sec-Fetch-Dest'))
  context.header('Vary', 'Sec-Fetch-Dest')
  if (!isShown) context.header('Content-Disposition', download)
  else if (!isInPage && names.includes(new URL(context.req.url).hostname))
    context.header('Content-Disposition', 'attachment')
  context.header('X-Content-Type-Options', 'nosniff')
  // Pictures are packed already; to do so for everybody who asks for a large one would take all time of the machine.
  context.header('Cache-Control', 'public, max-age=31536000, immutable, no-transform')
}
