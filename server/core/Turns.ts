import { Refusal } from './Refusal'

/** By the id, or by whatever tells somebody who isn't signed in. */
type Person = number | string

interface Limits {
  /** How much goes on at once, for one person and for all. */
  each?: number
  all?: number
  /** How much else of one person may wait. */
  waiting: number
  /** ms for which at most a person rests after long work, so that the server can turn to others. */
  longestRest?: number
}

/** ms; what takes longer is long. */
const usualTime = 100

/** People take turns: however much one of them wants done, everybody else waits for little of it. */
export class Turns {
  /** For whom something goes on now, as often as it does. */
  private readonly going: Person[] = []
  /** First comes whoever has waited longest since the last turn. */
  private readonly waiting = new Map<Person, (() => void)[]>()

  constructor(private readonly limits: Limits) {}

  async take<Result>(person: Person, work: () => Promise<Result>): Promise<Result> {
    if (this.hasRoom(person)) this.going.push(person)
    else await this.wait(person)
    const begin = process.cpuUsage()
    try {
      return await work()
    } finally {
      // Not by the clock: on a busy machine all takes long.
      const { user, system } = process.cpuUsage(begin)
      const took = (user + system) / 1000
      const rest = took > usualTime ? Math.min(took, this.limits.longestRest ?? 0) : 0
      // Never at once: what has arrived from others meanwhile comes first.
      if (rest > 0) setTimeout(() => this.end(person), rest)
      else setImmediate(() => this.end(person))
    }
  }

  private hasRoom(person: Person): boolean {
    const { each = 1, all = Number.POSITIVE_INFINITY } = this.limits
    return this.going.length < all && this.going.filter((one) => one === person).length < each
  }

  private wait(person: Person): Promise<void> {
    const own = this.waiting.get(person) ?? []
    if (own.length >= this.limits.waiting) throw new Refusal('操作太频繁了，请稍后再试', 503)
    this.waiting.set(person, own)
    return new Promise((begin) => own.push(begin))
  }

  private end(person: Person): void {
    this.going.splice(this.going.indexOf(person), 1)
    this.goLast(person)
    const next = [...this.waiting].find(([one, own]) => own.length > 0 && this.hasRoom(one))
    if (!next) return
    const [first, own] = next
    this.going.push(first)
    own.shift()?.()
  }

  private goLast(person: Person): void {
    const own = this.waiting.get(person) ?? []
    this.waiting.delete(person)
    if (own.length > 0) this.waiting.set(person, own)
  }
}
