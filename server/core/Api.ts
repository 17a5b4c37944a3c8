import { createCipheriv, createDecipheriv } from 'node:crypto'
import type { Context, Hono } from 'hono'
import type { z } from 'zod'
import type { Change, Database } from './database'
import type { ServerKeys } from './keys'
import type { LiveMessage, LiveMessages } from './LiveMessages'
import { Refusal, signedInElsewhere } from './Refusal'
import type { SettingsFile } from './SettingsFile'
import type { User } from './schema'

/** What every feature of the server works with. */
export interface Services {
  db: Database
  keys: ServerKeys
  live: LiveMessages
  /** What people upload. */
  filesFolder: string
  settingsFile: SettingsFile
  /** A developer's machine: codes may be seen. */
  debug: boolean
  /** Where the web pages stand, and the origins whose pages may talk to the app. */
  site: { url: string; trustedOrigins: string }
  contact: { mail: string; service: string }
  log(line: string): void
}

/** A checked call of a signed-in person. */
export interface Call<Body, Query> {
  caller: User
  body: Body
  query: Query
  /** A part of the path, such as the id in "/api/flows/:id". */
  param(name: string): string
  /** Where the caller reaches this server: addresses of its pictures begin with it. */
  origin: string
  requestId: string
}

/** Tells a running app about a change, once the change is stored. */
export type Tell = (userId: number, message: LiveMessage) => Promise<void>

interface OpenCall<Body, Query> extends Omit<Call<Body, Query>, 'caller'> {
  /** As sent: it may open nothing. */
  token: string
  /** Who calls, when the call names a sign-in that counts. */
  signedIn(): Promise<User | null>
}

interface Schemas<Body, Query> {
  body?: z.ZodType<Body>
  query?: z.ZodType<Query>
  /** Bytes, where a body may be larger than usual. */
  largestBody?: number
}

const usualLargestBody = 1024 * 1024
/** For the person, wherever a check has no words of its own. */
const wrongContent = '请求内容不正确'

/**
 * The bookkeeping API. Every call is answered with status 200 and {code, data, msg}, a refusal too; an encrypted
 * call gets an encrypted and signed answer.
 */
export class Api {
  constructor(
    private readonly app: Hono,
    readonly services: Services,
  ) {}

  /** A call of a signed-in person. */
  on<Body = undefined, Query = undefined>(
    method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
    path: string,
    schemas: Schemas<Body, Query>,
    handle: (call: Call<Body, Query>) => Promise<unknown>,
  ): void {
    this.app.on(method, path, (context) =>
      this.answer(context, schemas.largestBody, async (sent) => {
        const caller = await this.callerOf(context)
        return handle({ ...this.read(context, sent, schemas), caller })
      }),
    )
  }

  /** A call that needs no sign-in. */
  open<Body = undefined, Query = undefined>(
    method: 'GET' | 'POST',
    path: string,
    schemas: Schemas<Body, Query>,
    handle: (call: OpenCall<Body, Query>) => Promise<unknown>,
  ): void {
    this.app.on(method, path, (context) =>
      this.answer(context, schemas.largestBody, (sent) => handle(this.read(context, sent, schemas))),
    )
  }

  /** What no feature answers. */
  refuseTheRest(pattern: string): void {
    this.app.all(pattern, (context) =>
      this.answer(context, undefined, async () => {
        this.services.log(`not there yet: ${context.req.method} ${context.req.path}`)
        throw new Refusal('该功能还没有开放，敬请期待~', 404)
      }),
    )
  }

  /** Changes the data in one transaction; the people named in it are told once it is safely stored. */
  async change<Result>(make: (change: Change, tell: Tell) => Promise<Result>): Promise<Result> {
    const { db, live } = this.services
    const told = new Set<number>()
    const result = await db.transaction().execute((change) =>
      make(change, async (userId, message) => {
        told.add(userId)
        await live.write(change, userId, message)
      }),
    )
    void live.deliver(told)
    return result
  }

  private read<Body, Query>(
    context: Context,
    sent: unknown,
    schemas: Schemas<Body, Query>,
  ): OpenCall<Body, Query> {
    return {
      body: checked(schemas.body, sent),
      query: checked(schemas.query, context.req.query()),
      param: (name) => context.req.param(name) ?? '',
      origin: new URL(context.req.url).origin,
      requestId: context.req.header('X-Request-ID') ?? '',
      token: tokenOf(context),
      signedIn: () =>
        this.callerOf(context).catch((error) => {
          if (error instanceof Refusal) return null
          throw error
        }),
    }
  }

  async callerOf(context: Context): Promise<User> {
    const token = tokenOf(context)
    if (!token) throw new Refusal('请先登录', 401)
    const user = await this.services.db
      .selectFrom('session')
      .innerJoin('user', 'user.id', 'session.user_id')
      .selectAll('user')
      .where('token_hash', '=', this.services.keys.hash(token))
      .where('ended_at', 'is', null)
      .executeTakeFirst()
    if (!user) throw new Refusal('账号已在其他设备登录，请重新登录', signedInElsewhere)
    return user
  }

  private async answer(
    context: Context,
    largestBody = usualLargestBody,
    handle: (sent: unknown) => Promise<unknown>,
  ): Promise<Response> {
    const secure = context.req.header('AESEnable') === 'YES'
    const wrappedKey = context.req.header('X-Encryption-Key')
    const { keys, log } = this.services
    const key = !secure ? null : wrappedKey ? keys.unwrapRequestKey(wrappedKey) : Buffer.from(keys.aesBodyKey)

    let reply: { code: number; data: unknown; msg: string }
    try {
      reply = { code: 200, data: (await handle(await bodyOf(context, key, largestBody))) ?? null, msg: '' }
    } catch (error) {
      if (error instanceof Refusal) {
        reply = { code: error.code, data: null, msg: error.message }
      } else {
        log(
          `${context.req.method} ${context.req.path} failed: ${error instanceof Error ? error.stack : error}`,
        )
        reply = { code: 500, data: null, msg: '服务器开小差了，请稍后再试~' }
      }
    }
    const text = JSON.stringify(reply)
    if (!key) return context.body(text, 200, { 'Content-Type': 'application/json' })
    const cipher = createCipheriv('aes-128-cbc', key, key)
    const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]).toString('base64')
    return context.body(encrypted, 200, {
      'Content-Type': 'application/json',
      'X-Encryption-Sign': keys.sign(encrypted),
      'Access-Control-Expose-Headers': 'X-Encryption-Sign',
    })
  }
}

function tokenOf(context: Context): string {
  return /^Bearer (.+)$/.exec(context.req.header('Authorization') ?? '')?.[1] ?? ''
}

function checked<Value>(schema: z.ZodType<Value> | undefined, value: unknown): Value {
  if (!schema) return undefined as Value
  const result = schema.safeParse(value, { error: () => wrongContent })
  if (result.success) return result.data
  throw new Refusal(result.error.issues[0]?.message ?? wrongContent)
}

/** What was sent, decrypted when it must be. A browser sends no body with GET, also when the call is encrypted. */
async function bodyOf(context: Context, key: Buffer | null, largest: number): Promise<unknown> {
  const { method } = context.req
  if (method === 'GET' || method === 'DELETE') return undefined
  const text = await textOf(context, largest)
  if (text === '') return undefined
  try {
    if (!key) return JSON.parse(text)
    const decipher = createDecipheriv('aes-128-cbc', key, key)
    return JSON.parse(Buffer.concat([decipher.update(text, 'base64'), decipher.final()]).toString('utf8'))
  } catch {
    throw new Refusal('请求内容无法读取')
  }
}

async function textOf(context: Context, largest: number): Promise<string> {
  const pieces: Uint8Array[] = []
  let length = 0
  for await (const piece of context.req.raw.body ?? []) {
    length += piece.length
    if (length > largest) {
      // The rest of the body is still on its way and must not be taken for the next call.
      context.header('Connection', 'close')
      throw new Refusal('请求内容过大', 413)
    }
    pieces.push(piece)
  }
  return Buffer.concat(pieces).toString('utf8')
}
