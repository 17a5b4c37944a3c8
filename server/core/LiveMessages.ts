import { formatDate } from '../../shared/dates'
import type { TMMessageBodyType } from '../../shared/records/message'
import { generateCompactUuid } from '../../shared/records/message'
import type { Database } from './database'

export interface LiveMessage {
  type: TMMessageBodyType
  data?: object
  /** Further keys at the top level of the message. */
  more?: object
}

interface Stream {
  userId: number
  tokenHash: string
  write(line: string): void
  end(): void
  /** The phone opens a new one, which goes on after the last message that came. */
  fail(error: unknown): void
}

/** Commands write from a process of their own. */
const pauseBetweenLooks = 2000

const keptFor = 7 * 24 * 60 * 60 * 1000

function textOf({ type, data = {}, more = {} }: LiveMessage): string {
  return JSON.stringify({ ...more, type: type.number, data, msg_id: generateCompactUuid() })
}

/**
 * What the server tells running apps. A message is a row written in the transaction of its change and sent after
 * the commit, so no change goes untold and nothing is told that didn't happen.
 */
export class LiveMessages {
  private readonly streams = new Set<{ stream: Stream; pump: () => Promise<void> }>()
  private readonly timers = new Set<ReturnType<typeof setTimeout>>()

  constructor(private readonly db: Database) {}

  async write(change: Database, userId: number, message: LiveMessage): Promise<void> {
    const row = { user_id: userId, text: textOf(message), at: Date.now() }
    await change.insertInto('live_message').values(row).execute()
  }

  /** For what makes sense to the app only once it has dealt with the messages before. */
  writeLater(userId: number, message: LiveMessage, delay: number): void {
    const timer = setTimeout(async () => {
      this.timers.delete(timer)
      await this.write(this.db, userId, message)
      await this.deliver([userId])
    }, delay)
    this.timers.add(timer)
  }

  /** After a commit: every stream sends what it hasn't sent yet. */
  async deliver(userIds: Iterable<number>): Promise<void> {
    const told = new Set(userIds)
    await Promise.all(
      [...this.streams].filter(({ stream }) => told.has(stream.userId)).map(({ pump }) => pump()),
    )
  }

  /** Sends what came after that message, then everything new. The first line names the newest message. */
  async open(stream: Stream, after: number | null): Promise<() => void> {
    const newest = await this.newestId(stream.userId)
    // An id from before a reset of the data is ahead of every message there is.
    let last = after === null || after > newest ? newest : after
    let lastLogRequest = 0
    let sending = Promise.resolve()
    const sendNew = async () => {
      const rows = await this.db
        .selectFrom('live_message')
        .selectAll()
        .where('user_id', '=', stream.userId)
        .where('id', '>', last)
        .orderBy('id')
        .execute()
      for (const { id, text } of rows) {
        stream.write(JSON.stringify({ id, text }))
        last = id
      }
      const request = await this.openLogRequest(stream.userId)
      if (request && request.id !== lastLogRequest) {
        stream.write(JSON.stringify({ logRequest: request.reason }))
        lastLogRequest = request.id
      }
    }
    const pump = () => {
      sending = sending.then(sendNew).catch(stream.fail)
      return sending
    }
    stream.write(JSON.stringify({ newest, time: formatDate(new Date(), 'yyyy-MM-dd HH:mm:ss') }))
    const entry = { stream, pump }
    this.streams.add(entry)
    await pump()
    const timer = setInterval(pump, pauseBetweenLooks)
    return () => {
      clearInterval(timer)
      this.streams.delete(entry)
    }
  }

  /** A sign-in has ended: its window gets one last message, asks the server, and is signed out. */
  endStreamsOf(tokenHash: string, lastMessage: LiveMessage): void {
    for (const entry of this.streams) {
      if (entry.stream.tokenHash !== tokenHash) continue
      this.streams.delete(entry)
      entry.stream.write(JSON.stringify({ id: 0, text: textOf(lastMessage) }))
      entry.stream.end()
    }
  }

  endAll(): void {
    for (const timer of this.timers) clearTimeout(timer)
    for (const { stream } of this.streams) stream.end()
    this.streams.clear()
  }

  async forgetOld(): Promise<void> {
    await this.db
      .deleteFrom('live_message')
      .where('at', '<', Date.now() - keptFor)
      .execute()
  }

  /** It stays open until the logs have come, so that a phone that is off gets it at its next start. */
  private openLogRequest(userId: number) {
    return this.db
      .selectFrom('log_request')
      .select(['id', 'reason'])
      .where('user_id', '=', userId)
      .where('answered_at', 'is', null)
      .orderBy('id', 'desc')
      .executeTakeFirst()
  }

  private async newestId(userId: number): Promise<number> {
    const row = await this.db
      .selectFrom('live_message')
      .select(({ fn }) => fn.max('id').as('id'))
      .where('user_id', '=', userId)
      .executeTakeFirst()
    return row?.id ?? 0
  }
}
