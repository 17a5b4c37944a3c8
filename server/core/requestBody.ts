import { createDecipheriv, randomInt } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Context } from 'hono'
import { Refusal } from './Refusal'
import type { Share } from './Shares'

/** For the person, wherever a check has no words of its own. */
export const wrongContent = '请求内容不正确'

/** ms in which nothing more has come, and in which everything has to. */
const longestPause = 15_000
const longestTime = 180_000
/** Lists and objects in one another: whatever checks or writes them goes down level by level. */
const mostLevels = 100
/** Reading a list of empty lists takes a hundred times as long as a text of that length. */
const mostValues = (bytes: number) => Math.min(20_000 + bytes / 10, 400_000)
/** Different ones: each that is new takes as long as a hundred values. Bills have thirty. */
const mostNames = 1000
const mostFormFields = 50
/** Bytes of what stands above the content of a field: its name, and that of a file. */
const longestHead = 5000
/** Bytes that a call takes until it has come whole, however little it sends: also its connection is one of few. */
const sizeOfCall = 100 * 1024

/** A call may come byte by byte, and each piece takes as long as a thousand bytes. Networks bring hundreds at once. */
export const mostPieces = (bytes: number) => 1000 + bytes / 100

/**
 * What comes with a call is taken apart also where nobody reads it, as with GET. Whoever reads refuses too many pieces with
 * words; where they go on, or the answer is out before they have come, the connection ends.
 */
export function limitPieces(request: IncomingMessage, response: ServerResponse): void {
  const { socket } = request
  let [length, count] = [0, 0]
  const take = request.push
  request.push = (piece, encoding) => {
    if (socket.destroyed && piece !== null) return false
    length += piece?.length ?? 0
    count += 1
    if (count <= 2 * mostPieces(length)) return take.call(request, piece, encoding)
    socket.destroy()
    return false
  }
  const endUnlessComplete = () => {
    if (!request.complete && request.headers['transfer-encoding']) socket.destroySoon()
  }
  // The last pieces may just be taken apart.
  response.once('finish', () => setImmediate(endUnlessComplete))
}

/** Of what is too large so many bytes more are read: a browser hears no answer before it has sent all. */
const thrownAway = 20 * 1024 * 1024

interface Room {
  largest: number
  /** What whoever sends more is told. */
  tooLarge?: string | undefined
  /** In bytes of the server's memory. */
  share: Share
}

/** What was sent, decrypted when it must be. */
export async function contentOf(
  bytes: Buffer<ArrayBuffer>,
  type: string,
  key: Buffer | null,
): Promise<unknown> {
  if (bytes.length === 0) return undefined
  // A form with a file always comes in clear.
  if (type.startsWith('multipart/form-data')) return formOf(bytes, type)
  const text = key ? decrypted(bytes, key) : bytes
  if (!isUsual(text)) throw new Refusal(wrongContent)
  try {
    return JSON.parse(text.toString('utf8'))
  } catch {
    throw new Refusal(unreadable)
  }
}

const unreadable = '请求内容无法读取'

function decrypted(bytes: Buffer, key: Buffer): Buffer {
  try {
    const decipher = createDecipheriv('aes-128-cbc', key, key)
    return Buffer.concat([decipher.update(bytes.toString('latin1'), 'base64'), decipher.final()])
  } catch {
    throw new Refusal(unreadable)
  }
}

/** A longer one is no boundary, and looking for it would take minutes. */
const boundary = /;\s*boundary=(?:"([^"\\]{1,70})"|([^\s";\\]{1,70}))\s*(?:;|$)/

async function formOf(bytes: Buffer<ArrayBuffer>, type: string): Promise<unknown> {
  const [, quoted, plain] = boundary.exec(type) ?? []
  const name = quoted ?? plain
  if (!name) throw new Refusal(wrongContent)
  const between = `--${name}`
  for (let [at, fields] = [bytes.indexOf(between), 0]; at >= 0; fields += 1) {
    const begin = at + between.length
    const head = bytes.subarray(begin, begin + longestHead)
    const isLast = head.indexOf('--') === 0
    if (fields > mostFormFields || !(isLast || head.includes('\r\n\r\n'))) throw new Refusal(wrongContent)
    at = bytes.indexOf(between, begin)
  }
  // A caller may name several boundaries: only the one that was looked for counts.
  const headers = { 'Content-Type': `multipart/form-data; boundary="${name}"` }
  const form = new Response(bytes, { headers }).formData()
  return Object.fromEntries(await form.catch(() => []))
}

const [quote, backslash, comma, colon] = [34, 92, 44, 58]
/** "[" and "]"; with a further bit they are "{" and "}". */
const [opening, closing] = [91, 93]
const brace = 32
/** Names are told apart by a number below this. Nobody outside knows how it comes about. */
const differentNames = 2 ** 16
const factor = randomInt(2 ** 30) * 4 + 3

/** Whether reading this text of JSON takes no more time and depth than what apps send. */
function isUsual(text: Buffer): boolean {
  const most = mostValues(text.length)
  const known = new Uint8Array(differentNames)
  let [values, level, isText, names, hash] = [0, 0, false, 0, 0]
  for (let at = 0; at < text.length; at += 1) {
    const byte = text[at] as number
    if (isText) {
      hash = Math.imul(hash ^ byte, factor)
      if (byte === backslash) at += 1
      else if (byte === quote) isText = false
    } else if (byte === quote) {
      isText = true
      hash = 0
    } else if (byte === colon) {
      const place = hash >>> 16
      if (known[place] === 0) names += 1
      known[place] = 1
      if (names > mostNames) return false
    } else if (byte === comma) values += 1
    else if ((byte & ~brace) === opening) {
      values += 1
      level += 1
      if (level > mostLevels) return false
    } else if ((byte & ~brace) === closing) level -= 1
    if (values > most) return false
  }
  return true
}

/** A browser sends no body with GET, also when the call is encrypted. */
export async function bytesOf(
  context: Context,
  { largest, tooLarge = '请求内容过大', share }: Room,
): Promise<Buffer<ArrayBuffer>> {
  const { method } = context.req
  const reader = method === 'GET' || method === 'DELETE' ? null : context.req.raw.body?.getReader()
  if (!reader) return Buffer.alloc(0)
  let refusal: Refusal | undefined
  const refuse = (message: string, code: number) => {
    refusal = new Refusal(message, code)
    // The rest of the body may still be on its way and must not be taken for the next call.
    context.header('Connection', 'close')
    // Which fails where the phone has gone away.
    reader.cancel().catch(() => {})
  }
  const giveUp = () => refuse('请求内容没有传完', 408)
  const timers = [setTimeout(giveUp, longestPause), setTimeout(giveUp, longestTime)]
  share.giveUp = () => refuse('服务器繁忙，请稍后再试', 503)
  share.grow(sizeOfCall)
  const pieces: Uint8Array[] = []
  let [length, count] = [0, 0]
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      timers[0]?.refresh()
      length += piece.value.length
      count += 1
      if (count > mostPieces(length)) refuse(wrongContent, 400)
      if (length > largest + thrownAway) refuse(tooLarge, 413)
      if (length > largest) continue
      share.grow(piece.value.length)
      pieces.push(piece.value)
    }
    if (length > largest) refuse(tooLarge, 413)
  } catch {
    giveUp()
  } finally {
    for (const timer of timers) clearTimeout(timer)
    share.giveUp = null
  }
  if (refusal) throw refusal
  return Buffer.concat(pieces)
}
