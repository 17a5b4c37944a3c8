import { setTimeout } from 'node:timers/promises'
import type Sqlite from 'better-sqlite3'
import { HelperProcess } from './HelperProcess'

/** Pages that go into the book while everybody waits: a slow disk writes 3,000 in a second. */
const [usually, most] = [250, 1000]
/** Pages: only a step of long work changes so many. */
const many = 100
/** ms */
const betweenLooks = 250
/** ms, for gigabytes on a slow disk */
const longest = 60 * 60_000

interface Counts {
  log: number
  checkpointed: number
}

/**
 * What is written waits beside the book, in `book.db-wal`, while somebody reads what stood there before. Usually the server
 * brings it in as it goes. What has gathered during a copy of the book is too much for that: another process does it.
 */
export class WaitingPages {
  private readonly writer = new HelperProcess<string, true>(new URL('./pageWriter.ts', import.meta.url), {
    longest,
  })
  private readonly counts: Sqlite.Statement<[], Counts>
  private isHelped = false
  private broughtIn: Promise<void> | undefined
  private last = 0

  constructor(private readonly sqlite: Sqlite.Database) {
    sqlite.pragma(`wal_autocheckpoint = ${usually}`)
    this.counts = sqlite.prepare('pragma wal_checkpoint(NOOP)')
    // A server that was killed may have left many.
    this.afterChange()
  }

  /** What whoever has changed much waits for: pages would else come faster than the other process brings them in. */
  afterChange(): Promise<void> | undefined {
    const { log } = this.count()
    const written = log - this.last
    this.last = log
    if (this.areTooMany() && !this.isHelped) void this.getHelp()
    return written > many ? this.broughtIn?.catch(() => {}) : undefined
  }

  private async getHelp(): Promise<void> {
    this.isHelped = true
    this.sqlite.pragma('wal_autocheckpoint = 0')
    try {
      while (this.sqlite.open && this.areTooMany()) {
        this.broughtIn = this.bringIn()
        await this.broughtIn
      }
    } catch {
      // Where no other process can do it, the server does.
    }
    this.broughtIn = undefined
    this.isHelped = false
    if (this.sqlite.open) this.sqlite.pragma(`wal_autocheckpoint = ${usually}`)
  }

  private async bringIn(): Promise<void> {
    let last: number
    do {
      last = this.count().checkpointed
      await this.writer.ask(0, this.sqlite.name)
    } while (this.areTooMany() && this.count().checkpointed > last)
    // Somebody still reads the book as it was.
    if (this.areTooMany()) await setTimeout(betweenLooks)
  }

  private areTooMany(): boolean {
    const { log, checkpointed } = this.count()
    return log - checkpointed > most
  }

  /** Of the pages in `book.db-wal`, and those among them that the book has, too. */
  private count(): Counts {
    return this.counts.get() ?? { log: 0, checkpointed: 0 }
  }
}
