import type { Duplex } from 'node:stream'
import { inRound } from './rounds'
import { Shares } from './Shares'
import { ofPeople } from './strangers'

/** An open way to somebody's phone, such as its live stream. */
export interface Connection {
  userId: number
  /** Of the sign-in that has opened it, and that ends it. */
  tokenHash: string
  /** It belongs to a running app, and not to the phone itself. */
  isOfApp?: boolean
  socket: Duplex
  /** Sends everything that the phone doesn't have yet. */
  sendNew(): Promise<void>
  /** The phone opens a new one and goes on there. */
  fail(error: unknown): void
  end(): void
  /** The sign-in is over: an end, with a last word where there is one. */
  signOut(): void
}

/** Commands write from a process of their own. */
const pauseBetweenLooks = 2000

/**
 * All phones that can be reached now. Each gets what is new for its user as it connects, after a commit, and within
 * two seconds what a command has written.
 */
export class Connections {
  private readonly open = new Map<Connection, () => Promise<void>>()
  /** Each tab of a phone has three. */
  private readonly shares = new Shares({ each: 30, all: 3000 })

  constructor(private readonly isSignedIn: (tokenHash: string) => Promise<boolean> = async () => true) {}

  /** Done when the first has been sent. Whoever opened the connection calls the returned function at its end. */
  async add(connection: Connection): Promise<() => void> {
    let sending = Promise.resolve()
    let coming: Promise<void> | null = null
    /** Whatever comes until its turn goes along. */
    const send = () => {
      coming ??= this.inTurn(connection, () => {
        coming = null
        sending = sending.then(() => connection.sendNew()).catch((error) => connection.fail(error))
        return sending
      })
      return coming
    }
    this.open.set(connection, send)
    ofPeople.add(connection.socket)
    const share = this.shares.begin(String(connection.userId), () => {
      ofPeople.delete(connection.socket)
      connection.end()
    })
    share.grow(1)
    // It may have ended after the connection was let in, and before it was among those that end with it.
    if (!(await this.isSignedIn(connection.tokenHash))) this.signOut(connection.tokenHash)
    else await send()
    const timer = setInterval(send, pauseBetweenLooks)
    return () => {
      clearInterval(timer)
      share.end()
      ofPeople.delete(connection.socket)
      this.open.delete(connection)
    }
  }

  /** Somebody may have thirty connections, and news for all of them with each call: nobody else waits for more than one. */
  private async inTurn({ userId }: Connection, look: () => Promise<void>): Promise<void> {
    // Whoever asks has to know first that it is asked for.
    await null
    await new Promise<void>((done) => {
      // Calls of the same person needn't wait for it.
      inRound({
        person: `news for ${userId}`,
        kind: 'news',
        isNews: true,
        goOn: () => void look().then(done),
      })
    })
  }

  async deliver(userIds: Iterable<number>): Promise<void> {
    const told = new Set(userIds)
    // There may be thousands of others.
    const theirs = [...this.open].filter(([{ userId }]) => told.has(userId))
    await Promise.all(theirs.map(([, send]) => send()))
  }

  /** Whether an app of theirs runs and hears the server. */
  hasApp(userId: number): boolean {
    return [...this.open.keys()].some((connection) => connection.isOfApp && connection.userId === userId)
  }

  signOut(tokenHash: string): void {
    for (const connection of this.open.keys()) {
      if (connection.tokenHash !== tokenHash) continue
      this.open.delete(connection)
      connection.signOut()
    }
  }

  endAll(): void {
    for (const connection of this.open.keys()) connection.end()
    this.open.clear()
  }
}
