import { createCipheriv, createHash } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import { dirname } from 'node:path'
import type { Context, Hono } from 'hono'
import { routePath } from 'hono/route'
import type { z } from 'zod'
import { dayPattern, daysBetween, formatDate, minutePattern, parseDate } from '../../shared/dates'
import type { Filings } from '../../shared/records/filings'
import { type Stored, storedBy } from './addresses'
import { addressOf, calledAddress, connectionOf, type Network, withNeighbours } from './addressOf'
import type { Connections } from './Connections'
import { remember } from './callers'
import type { Change, Database } from './database'
import type { ServerKeys } from './keys'
import type { LiveMessage, LiveMessages } from './LiveMessages'
import { memoryFor } from './memory'
import { pack } from './pack'
import { Refusal, signedInElsewhere } from './Refusal'
import { bytesOf, contentOf, wrongContent } from './requestBody'
import { inRound } from './rounds'
import { type Share, Shares } from './Shares'
import type { Sockets } from './Sockets'
import { StoredToday } from './StoredToday'
import type { User } from './schema'
import type { SettingsFile } from './settingsFile/SettingsFile'
import { ofPeople } from './strangers'
import { type From, othersFirst, Turns } from './Turns'

/** What every feature of the server works with. */
export interface Services {
  db: Database
  keys: ServerKeys
  live: LiveMessages
  connections: Connections
  sockets: Sockets
  /** What people upload. */
  filesFolder: string
  /** The logs of phones. */
  logsFolder: string
  settingsFile: SettingsFile
  network: Network
  /** The app shows what is only for developers. */
  debug: boolean
  /** Other companies are played, on a machine that isn't for the public: codes may be seen. */
  hasStandIns: boolean
  /** Where the web pages stand, and the origins whose pages may talk to the app. */
  site: { url: string; trustedOrigins: string }
  contact: { mail: string; service: string; feedback: string }
  filings: Filings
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
  /** How a picture is kept that was sent. */
  stored: Stored
  /** See `addressOf`. */
  address: string | null
  /**
   * The time that the caller's phone shows, such as "2027-01-31 07:05", where that may be: what people enter belongs to
   * its day. What earns something, and what is due for all, goes by the server's.
   */
  phoneTime: string
  /** Its day. */
  today: string
  /** What is asked for; see `once`. */
  request: {
    call: string
    id: string
    contentHash: string
    size: number
    bringsMany: boolean
    address: string | null
  }
  /** As sent: in a call that needs no sign-in it may open nothing. */
  token: string
  /** "name:password" as sent, and as little checked. */
  basicCredential: string
}

/**
 * Tells a running app about a change, once the change is stored. Without a message it only gets at once what it would
 * find by itself soon, as in the chat.
 */
export type Tell = (userId: number, message?: LiveMessage) => Promise<void>

interface OpenCall<Body, Query> extends Omit<Call<Body, Query>, 'caller'> {
  /** Who calls, when the call names a sign-in that counts. */
  signedIn(): Promise<User | null>
}

interface Schemas<Body, Query> {
  body?: z.ZodType<Body>
  query?: z.ZodType<Query>
  /** Bytes, where somebody who is signed in may send more than usual. */
  largestBody?: number
  /** The words for whoever sends more. */
  tooLarge?: string
  /** It waits for another process, and other calls of the same person needn't wait for it. */
  isSlow?: boolean
  /** It may add many rows at once, and ends first where somebody has stored too much within a day. */
  bringsMany?: boolean
  /** Who is signed in by what the call brings; by the app's own token unless told. */
  userOf?(token: string): Promise<User | null>
}

/** What has come with a call, read and in bytes. */
interface Sent {
  content: unknown
  size: number
}

interface Reply {
  code: number
  data: unknown
  msg: string
}

/** An answer that is no JSON. It goes out in clear. */
export class FileReply {
  constructor(
    readonly name: string,
    readonly type: string,
    readonly content: Uint8Array<ArrayBuffer>,
  ) {}
}

const usualLargestBody = 1024 * 1024
const longestRequestId = 100
/** Bytes; a connection takes them at once. */
const soonSent = 16 * 1024
const longestUnpacked = 2000
/** ms; anybody may call what isn't there, as often as they like. */
const betweenMissing = 10_000

/**
 * The bookkeeping API. Every call is answered with status 200 and {code, data, msg}, a refusal too; an encrypted
 * call gets an encrypted and signed answer. Only a `FileReply` goes out as it is.
 */
export class Api {
  /** A phone asks for much at once when the app starts. */
  private readonly turns = new Turns({ waiting: 100 })
  private readonly slowTurns = new Turns({ waiting: 5 })
  /** Bytes of what was sent, until the call is answered. */
  private readonly memory = new Shares({ each: 40 * 1024 * 1024, all: memoryFor(200 * 1024 * 1024, 0.2) })
  /** Bytes of answers that somebody hasn't read yet. All bills of 27 years, as a file, are 30 MB. */
  readonly unread = new Shares({ each: 80 * 1024 * 1024, all: memoryFor(400 * 1024 * 1024, 0.2) })
  private readonly stored: StoredToday
  private toldMissing = 0

  constructor(
    private readonly app: Hono,
    readonly services: Services,
  ) {
    // Where the book lies: the files in it may have a disk of their own.
    this.stored = new StoredToday(dirname(services.filesFolder))
  }

  /** A call of a signed-in person. */
  on<Body = undefined, Query = undefined>(
    method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
    path: string,
    schemas: Schemas<Body, Query>,
    handle: (call: Call<Body, Query>) => Promise<unknown>,
  ): void {
    this.app.on(method, path, (context) =>
      this.answer(context, schemas, async (sent) => {
        // Not earlier: the sign-in may have ended while the call had to wait.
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
      this.answer(context, schemas, (sent) => handle(this.read(context, sent, schemas))),
    )
  }

  /** What no feature answers. */
  refuseTheRest(pattern: string): void {
    this.app.all(pattern, (context) =>
      this.answer(context, {}, async () => {
        if (Date.now() > this.toldMissing + betweenMissing) {
          this.toldMissing = Date.now()
          const { pathname } = new URL(context.req.url)
          this.services.log(`not there yet: ${context.req.method.slice(0, 10)} ${pathname.slice(0, 100)}`)
        }
        throw new Refusal('该功能还没有开放，敬请期待~', 404)
      }),
    )
  }

  /** Changes the data in one transaction; the people named in it are told once it is safely stored. */
  async change<Result>(make: (change: Change, tell: Tell) => Promise<Result>): Promise<Result> {
    const { db, live, connections } = this.services
    const told = new Set<number>()
    const result = await db.transaction().execute((change) =>
      make(change, async (userId, message) => {
        told.add(userId)
        if (message) await live.write(change, userId, message)
      }),
    )
    void connections.deliver(told)
    return result
  }

  /**
   * Carries a call out in one transaction, and only once. Replies get lost and browsers repeat calls by themselves:
   * a call that comes again is answered with what it has made, before any check of its own. With other content, such
   * as a corrected amount, it is carried out to correct that: `made` is what it has to change.
   */
  async once<Made>(
    { caller, request }: Pick<Call<unknown, unknown>, 'caller' | 'request'>,
    carryOut: (change: Change, tell: Tell, made?: Made) => Promise<Made>,
  ): Promise<Made> {
    return this.change(async (change, tell) => {
      const key = { user_id: caller.id, call: request.call, request_id: request.id }
      const earlier = await change
        .selectFrom('carried_out')
        .select(['content_hash', 'made'])
        .where(({ and }) => and(key))
        .executeTakeFirst()
      const earlierMade: Made | undefined = earlier && JSON.parse(earlier.made)
      if (earlier?.content_hash === request.contentHash) return earlierMade as Made
      // A card in the chat may show what the call changes.
      await tell(caller.id)
      const made = await this.stored.count(caller.id, change, request, () =>
        carryOut(change, tell, earlierMade),
      )
      if (request.id) {
        const row = { ...key, content_hash: request.contentHash, made: JSON.stringify(made ?? null) }
        await change.replaceInto('carried_out').values(row).execute()
      }
      return made
    })
  }

  /** What a call of the caller's has made, if it was carried out, and then each of its further steps. */
  async madeBefore<Made>(callerId: number, call: string, id: string, steps = 1): Promise<Made[]> {
    const rows = await this.services.db
      .selectFrom('carried_out')
      .select('made')
      .where('user_id', '=', callerId)
      .where('call', '=', call)
      .where(
        'request_id',
        'in',
        Array.from({ length: steps }, (_, step) => idOfStep(id, step)),
      )
      .execute()
    return rows.map(({ made }) => JSON.parse(made))
  }

  /**
   * As `once`, for what may change more rows than others should wait for: step by step, each in a transaction of its own,
   * until one leaves no rest, or the sign-in ends. Each gets what the one before has made, and what it has made itself
   * with other content. A call that comes again goes on where it was cut off.
   */
  async onceInSteps<Made extends { rest: unknown }>(
    { caller, request, token }: Pick<Call<unknown, unknown>, 'caller' | 'request' | 'token'>,
    carryOut: (change: Change, tell: Tell, last?: Made, made?: Made) => Promise<Made>,
  ): Promise<Made> {
    // Its hash is worked out only once.
    const whole = { ...request }
    const carryOutStep = (step: number, last?: Made) => {
      const id = whole.id && idOfStep(whole.id, step)
      // What was sent is stored once.
      const size = step > 0 ? 0 : whole.size
      return this.once<Made>({ caller, request: { ...whole, id, size } }, (change, tell, made) =>
        carryOut(change, tell, last, made),
      )
    }
    let last = await carryOutStep(0)
    for (let step = 1; last.rest; step += 1) {
      await othersFirst()
      await this.userOf(token)
      last = await carryOutStep(step, last)
    }
    return last
  }

  private read<Body, Query>(
    context: Context,
    { content, size }: Sent,
    schemas: Schemas<Body, Query>,
  ): OpenCall<Body, Query> {
    const query = checked(schemas.query, context.req.query())
    const phoneTime = phoneTimeOf(context)
    const id = context.req.header('X-Request-ID') ?? ''
    if (id.length > longestRequestId) throw new Refusal(wrongContent)
    const address = addressOf(context, this.services.network)
    return {
      body: checked(schemas.body, content),
      query,
      param: (name) => context.req.param(name) ?? '',
      origin: calledAddress(context, this.services.network).origin,
      stored: storedBy(this.services.network.names),
      address,
      phoneTime,
      today: phoneTime.slice(0, dayPattern.length),
      request: {
        call: `${context.req.method} ${routePath(context)}`,
        id,
        size,
        bringsMany: schemas.bringsMany ?? false,
        address,
        get contentHash() {
          return hashOf([context.req.path, content ?? null, ...(query === undefined ? [] : [query])])
        },
      },
      token: tokenOf(context),
      basicCredential: basicCredentialOf(context),
      signedIn: () => this.signedIn(context),
    }
  }

  private signedIn(context: Context): Promise<User | null> {
    return this.callerOf(context).catch((error) => {
      if (error instanceof Refusal) return null
      throw error
    })
  }

  async callerOf(context: Context): Promise<User> {
    const token = tokenOf(context)
    if (!token) throw new Refusal('请先登录', 401)
    return this.userOf(token)
  }

  /** Refused when the sign-in has ended. */
  private async userOf(token: string): Promise<User> {
    const user = await userOfToken(this.services, token)
    if (!user) throw new Refusal('其他设备登录，请重新登录', signedInElsewhere)
    return user
  }

  private async answer(
    context: Context,
    { largestBody, tooLarge, isSlow, userOf }: Omit<Schemas<unknown, unknown>, 'body' | 'query'>,
    handle: (sent: Sent) => Promise<unknown>,
  ): Promise<Response> {
    const { network } = this.services
    const { signal } = context.req.raw
    // Or whoever uses the same browser after a sign-out could read it there.
    context.header('Cache-Control', 'no-store')
    let key: Buffer | null | undefined
    let share: Share | undefined
    try {
      const user = await (userOf ? userOf(tokenOf(context)) : this.signedIn(context))
      if (user) remember(context.req.header('Authorization') ?? '', user.id)
      const address = addressOf(context, network)
      const neighbours = address && withNeighbours(address)
      // There are hundreds of calls: whoever isn't signed in would have as many shares of the server's memory.
      const owner = user ? `user ${user.id}` : `strangers at ${neighbours}`
      share = this.memory.begin(owner)
      const largest = (user && largestBody) || usualLargestBody
      const from: From = { network: neighbours, isStranger: !user }
      const bytes = await bytesOf(context, { largest, tooLarge, share }).catch(async (refusal) => {
        // Hundreds may stop in the middle at the same moment, and each answer takes the work of a key.
        await new Promise<void>((goOn) => inRound({ ...from, person: user?.id ?? owner, goOn }))
        throw refusal
      })
      const turns = isSlow ? this.slowTurns : this.turns
      // What is read first takes long where much was sent.
      const kind = `${context.req.method} ${routePath(context)}${bytes.length > soonSent ? ' with much' : ''}`
      from.kind = kind
      // Nobody reads the answer of a phone that has gone. What it wants changed has come whole, and is.
      from.signal = ['GET', 'HEAD'].includes(context.req.method) ? signal : undefined
      if (user) ofPeople.add(connectionOf(context))
      const answer = await turns.take(
        user?.id ?? `${address} ${routePath(context)}`,
        async () => {
          key = this.keyOf(context)
          const type = context.req.header('Content-Type') ?? ''
          const content = await contentOf(bytes, type, key)
          if (bytes.length > usualLargestBody) await othersFirst()
          const data = await handle({ content, size: bytes.length })
          if (data instanceof FileReply) {
            return context.body(data.content, 200, {
              'Content-Type': data.type,
              'Content-Disposition': `attachment; filename="${data.name}"`,
              'Content-Length': String(data.content.length),
            })
          }
          from.signal?.throwIfAborted()
          return this.write(context, key, { code: 200, data: data ?? null, msg: '' })
        },
        from,
      )
      this.holdUntilRead(context, owner, answer)
      return answer
    } catch (error) {
      if (signal.aborted) return context.body(null)
      return this.write(context, key, this.refusalOf(context, error))
    } finally {
      ofPeople.delete(connectionOf(context))
      share?.end()
    }
  }

  /** Whoever leaves most of them lying loses one, and its connection. */
  private holdUntilRead({ env }: Context, owner: string, { headers }: Response): void {
    const size = Number(headers.get('Content-Length'))
    const outgoing: ServerResponse = env.outgoing
    if (size < soonSent || outgoing.closed) return
    const share = this.unread.begin(owner, () => outgoing.destroy())
    outgoing.once('close', () => share.end())
    share.grow(size)
  }

  private refusalOf(context: Context, error: unknown): Reply {
    if (error instanceof Refusal) return { code: error.code, data: null, msg: error.message }
    const reason = error instanceof Error ? error.stack : error
    this.services.log(`${context.req.method} ${routePath(context)} failed: ${reason}`)
    return { code: 500, data: null, msg: '服务器开小差了，请稍后再试~' }
  }

  /** With which the call is encrypted, and its answer. */
  private keyOf({ req }: Context): Buffer | null {
    if (req.header('AESEnable') !== 'YES') return null
    const wrapped = req.header('X-Encryption-Key')
    const { keys } = this.services
    return wrapped ? keys.unwrapRequestKey(wrapped) : Buffer.from(keys.aesBodyKey)
  }

  private async write(context: Context, known: Buffer | null | undefined, reply: Reply): Promise<Response> {
    // Whoever asks for too much is refused without the work of a key.
    if (reply.code === 503 && context.req.header('AESEnable') === 'YES') return context.body(null, 503)
    const key = known === undefined ? this.keyOf(context) : known
    const text = JSON.stringify(reply)
    if (!key) return jsonOf(context, text)
    // Encrypted text can't be packed on its way.
    const isPacked = context.req.header('X-Accept-Packed') === 'gzip' && text.length > longestUnpacked
    const content = isPacked ? await pack(text) : Buffer.from(text)
    const cipher = createCipheriv('aes-128-cbc', key, key)
    const encrypted = Buffer.concat([cipher.update(content), cipher.final()]).toString('base64')
    return jsonOf(context, encrypted, {
      'X-Encryption-Sign': this.services.keys.sign(encrypted),
      'Access-Control-Expose-Headers': 'X-Encryption-Sign',
    })
  }
}

function jsonOf(context: Context, text: string, headers?: Record<string, string>): Response {
  const length = Buffer.byteLength(text)
  // Until it is read a long text takes three times its length, and its bytes only once.
  return context.body(length > soonSent ? Buffer.from(text) : text, 200, {
    ...headers,
    'Content-Type': 'application/json',
    'Content-Length': String(length),
  })
}

/** Nobody when that sign-in has ended. */
export function userOfToken({ db, keys }: Pick<Services, 'db' | 'keys'>, token: string) {
  return db
    .selectFrom('session')
    .innerJoin('user', 'user.id', 'session.user_id')
    .selectAll('user')
    .where('token_hash', '=', keys.hash(token))
    .where('ended_at', 'is', null)
    .executeTakeFirst()
}

const idOfStep = (id: string, step: number) => (step > 0 ? `${id} ${step}` : id)

export function tokenOf(context: Context): string {
  return /^Bearer (.+)$/.exec(context.req.header('Authorization') ?? '')?.[1] ?? ''
}

function basicCredentialOf(context: Context): string {
  const sent = /^Basic (.+)$/.exec(context.req.header('Authorization') ?? '')?.[1] ?? ''
  return Buffer.from(sent, 'base64').toString()
}

/** No place on earth is more than a day ahead or behind. */
function phoneTimeOf({ req }: Context): string {
  const now = formatDate(new Date(), minutePattern)
  const told = req.header('X-Phone-Time') ?? ''
  const isPossible =
    /^\d{4}-\d\d-\d\d ([01]\d|2[0-3]):[0-5]\d$/.test(told) && parseDate(told.slice(0, 10)) !== null
  return isPossible && Math.abs(daysBetween(now.slice(0, 10), told.slice(0, 10))) <= 1 ? told : now
}

const hashOf = (content: unknown) => createHash('sha256').update(JSON.stringify(content)).digest('base64')

function checked<Value>(schema: z.ZodType<Value> | undefined, value: unknown): Value {
  if (!schema) return undefined as Value
  const result = schema.safeParse(value, { error: () => wrongContent })
  if (result.success) return result.data
  throw new Refusal(result.error.issues[0]?.message ?? wrongContent)
}
