import { Refusal } from './Refusal'

interface Limits {
  /** How much goes on at once, for one person and for all. */
  each?: number
  all?: number
  /** How much else of one person may wait. */
  waiting: number
}

/** People take turns: however much one of them wants done, everybody else waits for little of it. */
export class Turns {
  /** For whom something goes on now, as often as it does. */
  private readonly going: number[] = []
  /** First comes whoever has waited longest since the last turn. */
  private readonly waiting = new Map<number, (() => void)[]>()

  constructor(private readonly limits: Limits) {}

  async take<Result>(userId: number, work: () => Promise<Result>): Promise<Result> {
    if (this.hasRoom(userId)) this.going.push(userId)
    else await this.wait(userId)
    try {
      return await work()
    } finally {
      // Only then: what has arrived from others meanwhile comes first.
      setImmediate(() => this.end(userId))
    }
  }

  private hasRoom(userId: number): boolean {
    const { each = 1, all = Number.POSITIVE_INFINITY } = this.limits
    return this.going.length < all && this.going.filter((id) => id === userId).length < each
  }

  private wait(userId: number): Promise<void> {
    const own = this.waiting.get(userId) ?? []
    if (own.length >= this.limits.waiting) throw new Refusal('操作太频繁了，请稍后再试', 429)
    this.waiting.set(userId, own)
    return new Promise((begin) => own.push(begin))
  }

  private end(userId: number): void {
    this.going.splice(this.going.indexOf(userId), 1)
    this.goLast(userId)
    const next = [...this.waiting].find(([id, own]) => own.length > 0 && this.hasRoom(id))
    if (!next) return
    const [nextId, own] = next
    this.going.push(nextId)
    own.shift()?.()
  }

  private goLast(userId: number): void {
    const own = this.waiting.get(userId) ?? []
    this.waiting.delete(userId)
    if (own.length > 0) this.waiting.set(userId, own)
  }
}
