import { createDecipheriv } from 'node:crypto'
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

interface Room {
  largest: number
  /** In bytes of the server's memory. */
  share: Share
}

/** What was sent, decrypted when it must be. A browser sends no body with GET, also when the call is encrypted. */
export async function bodyOf(context: Context, key: Buffer | null, room: Room): Promise<unknown> {
  const { method } = context.req
  if (method === 'GET' || method === 'DELETE') return undefined
  const bytes = await bytesOf(context, room)
  if (bytes.length === 0) return undefined
  const type = context.req.header('Content-Type') ?? ''
  if (type.startsWith('multipart/form-data')) return formOf(bytes, type)
  const content = contentOf(bytes.toString('utf8'), key)
  if (isDeeperThan(content, mostLevels)) throw new Refusal(wrongContent)
  return content
}

/** A form with a file always comes in clear. */
async function formOf(bytes: Buffer<ArrayBuffer>, type: string): Promise<unknown> {
  const form = new Response(bytes, { headers: { 'Content-Type': type } }).formData()
  return Object.fromEntries(await form.catch(() => []))
}

function contentOf(text: string, key: Buffer | null): unknown {
  try {
    if (!key) return JSON.parse(text)
    const decipher = createDecipheriv('aes-128-cbc', key, key)
    return JSON.parse(Buffer.concat([decipher.update(text, 'base64'), decipher.final()]).toString('utf8'))
  } catch {
    throw new Refusal('请求内容无法读取')
  }
}

function isDeeperThan(content: unknown, levels: number): boolean {
  if (typeof content !== 'object' || content === null) return false
  return levels === 0 || Object.values(content).some((inner) => isDeeperThan(inner, levels - 1))
}

async function bytesOf(context: Context, { largest, share }: Room): Promise<Buffer<ArrayBuffer>> {
  const reader = context.req.raw.body?.getReader()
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
  const pieces: Uint8Array[] = []
  let length = 0
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      timers[0]?.refresh()
      length += piece.value.length
      if (length > largest) refuse('请求内容过大', 413)
      else share.grow(piece.value.length)
      pieces.push(piece.value)
    }
  } catch {
    giveUp()
  } finally {
    for (const timer of timers) clearTimeout(timer)
    share.giveUp = null
  }
  if (refusal) throw refusal
  return Buffer.concat(pieces)
}
