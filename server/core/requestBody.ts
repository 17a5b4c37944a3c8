import { createDecipheriv } from 'node:crypto'
import type { Context } from 'hono'
import { Refusal } from './Refusal'

/** For the person, wherever a check has no words of its own. */
export const wrongContent = '请求内容不正确'

/** ms in which nothing more has come. */
const longestPause = 15_000
/** Lists and objects in one another: whatever checks or writes them goes down level by level. */
const mostLevels = 100

/** What was sent, decrypted when it must be. A browser sends no body with GET, also when the call is encrypted. */
export async function bodyOf(context: Context, key: Buffer | null, largest: number): Promise<unknown> {
  const { method } = context.req
  if (method === 'GET' || method === 'DELETE') return undefined
  const bytes = await bytesOf(context, largest)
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

async function bytesOf(context: Context, largest: number): Promise<Buffer<ArrayBuffer>> {
  const reader = context.req.raw.body?.getReader()
  if (!reader) return Buffer.alloc(0)
  const refuse = (message: string, code: number) => {
    // The rest of the body may still be on its way and must not be taken for the next call.
    context.header('Connection', 'close')
    return new Refusal(message, code)
  }
  let isStuck = false
  const giveUp = setTimeout(() => {
    isStuck = true
    void reader.cancel()
  }, longestPause)
  const pieces: Uint8Array[] = []
  let length = 0
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      giveUp.refresh()
      length += piece.value.length
      if (length > largest) throw refuse('请求内容过大', 413)
      pieces.push(piece.value)
    }
  } finally {
    clearTimeout(giveUp)
  }
  if (isStuck) throw refuse('请求内容没有传完', 408)
  return Buffer.concat(pieces)
}
