import { generateCompactUuid, TMMessageBodyType } from '../../shared/records/message'
import { type Connection, Connections } from './Connections'
import type { Database } from './database'
import { deleteOlder } from './deleteOlder'
import { now } from './moments'

export interface LiveMessage {
  type: TMMessageBodyType
  data?: object
  /** Further keys at the top level of the message. */
  more?: object
}

interface Stream extends Omit<Connection, 'sendNew'> {
  write(line: string): void
  /** Whether much of what was sent is still unread: the rest waits in the book. */
  isBehind(): boolean
  /** Waits before more of a long backlog is made ready, for the phone and for others. False when nobody reads it. */
  keepsUp(): Promise<boolean>
  /** What travels along. */
  sendMore(): Promise<void>
}

const keptFor = 7 * 24 * 60 * 60 * 1000
const atOnce = 200
/** Some weeks of two busy people. An app that was away for longer loads its pages anew all the same. */
const mostMissed = 2000

/**
 * A partner may change something a hundred times a second, and the app loads its pages anew for each message. After so many
 * looks that have found some within a second (ms) the next ones go out together, and of each kind only the newest.
 */
const [mostLooks, second] = [4, 1000]
const mostOfKind = 3

function newestOfEachKind<Row extends { text: string }>(rows: Row[]): Row[] {
  const counts = new Map<unknown, number>()
  const isAmongNewest = ({ text }: Row) => {
    const { type } = JSON.parse(text)
    const count = (counts.get(type) ?? 0) + 1
    counts.set(type, count)
    return count <= mostOfKind
  }
  return rows.toReversed().filter(isAmongNewest).reverse()
}

function textOf({ type, data = {}, more = {} }: LiveMessage): string {
  return JSON.stringify({ ...more, type: type.number, data, msg_id: generateCompactUuid() })
}

/** The window asks the server because of this message, and is signed out there. */
export const lastWord = JSON.stringify({
  id: 0,
  text: JSON.stringify({ type: TMMessageBodyType.state.number }),
})

/**
 * What the server tells running apps. A message is a row written in the transaction of its change and sent after
 * the commit, so no change goes untold and nothing is told that didn't happen.
 */
export class LiveMessages {
  private readonly timers = new Set<ReturnType<typeof setTimeout>>()

  constructor(
    private readonly db: Database,
    private readonly connections = new Connections(),
    private readonly log: (line: string) => void = console.error,
  ) {}

  async write(change: Database, userId: number, message: LiveMessage): Promise<void> {
    const row = { user_id: userId, text: textOf(message), at: Date.now() }
    await change.insertInto('live_message').values(row).execute()
  }

  /** For what makes sense to the app only once it has dealt with the messages before. */
  writeLater(userId: number, message: LiveMessage, delay: number): void {
    const send = async () => {
      this.timers.delete(timer)
      await this.write(this.db, userId, message)
      await this.connections.deliver([userId])
    }
    const fail = (error: Error) => this.log(`a message for user ${userId} failed: ${error.stack}`)
    const timer = setTimeout(() => void send().catch(fail), delay)
    this.timers.add(timer)
  }

  /** Sends what came after that message, then everything new. The first line names the newest message. */
  async open(stream: Stream, after: number | null): Promise<() => void> {
    const newest = await this.newestId(stream.userId)
    // An id from before a reset of the data is ahead of every message there is.
    const known = after === null || after > newest ? newest : after
    const tooOld = await this.tooOldFor(stream.userId)
    let last = Math.max(known, tooOld)
    let [looks, since] = [0, 0]
    const hasHeardMuch = () => {
      const now = performance.now()
      if (now > since + second) [looks, since] = [0, now]
      return looks >= mostLooks
    }
    const sendNew = async () => {
      if (stream.isBehind()) return
      let isMore = !hasHeardMuch()
      while (isMore) {
        const rows = await this.db
          .selectFrom('live_message')
          .selectAll()
          .where('user_id', '=', stream.userId)
          .where('id', '>', last)
          .orderBy('id')
          .limit(atOnce)
          .execute()
        for (const { id, text } of newestOfEachKind(rows)) {
          stream.write(JSON.stringify({ id, text }))
          last = id
        }
        if (rows.length > 0) looks += 1
        isMore = rows.length === atOnce && (await stream.keepsUp())
      }
      await stream.sendMore()
    }
    stream.write(JSON.stringify({ newest, time: now() }))
    if (known < tooOld) stream.write(lastWord)
    return this.connections.add({ ...stream, isOfApp: true, sendNew })
  }

  /** Before the connections end. */
  stop(): void {
    for (const timer of this.timers) clearTimeout(timer)
  }

  async forgetOld(): Promise<void> {
    await deleteOlder(this.db, 'live_message', Date.now() - keptFor)
  }

  /** A partner may have changed something a million times meanwhile: the newest message that doesn't matter any more. */
  private async tooOldFor(userId: number): Promise<number> {
    const row = await this.db
      .selectFrom('live_message')
      .select('id')
      .where('user_id', '=', userId)
      .orderBy('id', 'desc')
      .offset(mostMissed)
      .limit(1)
      .executeTakeFirst()
    return row?.id ?? 0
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
