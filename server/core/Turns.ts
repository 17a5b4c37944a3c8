import { AsyncLocalStorage } from 'node:async_hooks'
import { afterArrivals, nextRound } from './arrivals'
import { Taken } from './CallLine'
import { Refusal } from './Refusal'

/** By the id, or by whatever tells somebody who isn't signed in. */
type Person = number | string

interface Limits {
  /** How much goes on at once, for one person and for all. */
  each?: number
  all?: number
  /** How much else of one person may wait. */
  waiting: number
}

export interface From {
  /** Where the person calls from. Several people of one network come after those of others. */
  network?: string | null
  /** Of a caller who may go away: then nothing more is worked out. */
  signal?: AbortSignal | undefined
  /** Nobody is signed in. They and people take turns: of each there may be many. */
  isStranger?: boolean
  /** What is asked for, such as the path of a call: what has lately taken long comes after what hasn't. */
  kind?: string
  /** Told after each piece of work how long (µs) it has taken. */
  onSpent?: (time: number) => void
}

interface Turn extends From {
  person: Person
  /** `spent` when it went on last. */
  since: number
  isOver: boolean
}

/** What a person or a network has had since nobody had to wait. */
interface Had {
  taken: Taken
  /** The number of the last turn. */
  last: number
}

interface Waiting {
  /** ms */
  since: number
  turn: Turn
  isBegun: boolean
  goOn(): void
}

const present = new AsyncLocalStorage<{ turns: Turns; turn: Turn }>()

/**
 * Between two pieces of long work: whoever waits and has had less of the server comes first. Never inside a transaction,
 * which keeps all others waiting.
 */
export async function othersFirst(): Promise<void> {
  const going = present.getStore()
  await (going ? going.turns.pause(going.turn) : nextRound())
}

/** ms */
const patience = 100

/** µs below which it doesn't matter who has had more. */
const unit = 10_000
/** µs below which it doesn't matter what takes longer. */
const short = 30_000

/**
 * People take turns: however much one of them wants done, everybody else waits for one piece of it. In each round of the
 * event loop one thing begins or goes on, so that what others have sent meanwhile is known by then.
 */
export class Turns {
  /** For whom something goes on now, as often as it does. */
  private readonly going: Person[] = []
  private waiting: Waiting[] = []
  private readonly had = new Map<Person, Had>()
  /** µs that a piece of work of each kind takes lately */
  private readonly usual = new Map<string, number>()
  private count = 0
  private isRoundTaken = false
  /** Whether the last turn went to somebody who had waited long. */
  private isForPatient = false
  private isForOldest = false
  private isForStrangers = false

  constructor(private readonly limits: Limits) {}

  async take<Result>(person: Person, work: () => Promise<Result>, from: From = {}): Promise<Result> {
    const turn: Turn = { ...from, person, since: 0, isOver: false }
    if (this.waiting.length > 0 || this.isRoundTaken || !this.hasRoom(person)) {
      const own = this.waiting.filter(({ turn }) => turn.person === person)
      if (own.length >= this.limits.waiting) throw new Refusal('操作太频繁了，请稍后再试', 503)
      await this.wait(turn, false)
    } else this.begin(turn)
    try {
      turn.signal?.throwIfAborted()
      return await present.run({ turns: this, turn }, work)
    } finally {
      this.charge(turn)
      turn.isOver = true
      this.going.splice(this.going.indexOf(person), 1)
      if (this.going.length + this.waiting.length === 0) this.had.clear()
      this.next()
    }
  }

  async pause(turn: Turn): Promise<void> {
    // What a call has set off may go on after it.
    if (turn.isOver) return void (await nextRound())
    this.charge(turn)
    await this.wait(turn, true)
    turn.signal?.throwIfAborted()
  }

  private hasRoom(person: Person): boolean {
    const { each = 1, all = Number.POSITIVE_INFINITY } = this.limits
    return this.going.length < all && this.going.filter((one) => one === person).length < each
  }

  private begin(turn: Turn): void {
    this.going.push(turn.person)
    this.takeRound(turn)
  }

  private takeRound(turn: Turn): void {
    turn.since = this.spent()
    this.isRoundTaken = true
    afterArrivals(() => {
      this.isRoundTaken = false
      this.next()
    })
  }

  private wait(turn: Turn, isBegun: boolean): Promise<void> {
    return new Promise((goOn) => {
      this.waiting.push({ since: performance.now(), turn, isBegun, goOn })
      this.next()
    })
  }

  /**
   * Of those who can go on, whoever wants what takes little, or else has had least; among equals the one whose network's
   * last turn was longest ago.
   */
  private next(): void {
    if (this.isRoundTaken) return
    const ready = this.waiting.filter((one) => one.isBegun || this.hasRoom(one.turn.person))
    let [first] = ready
    if (!first) return
    const now = performance.now()
    this.isForPatient = !this.isForPatient && now - first.since > patience
    if (this.isForPatient) {
      // Ever new callers, who have had nothing, keep nobody waiting for long; nor does whoever asks for much that is short
      // and much that is long keep others from what takes long.
      this.isForOldest = !this.isForOldest
      const patient = ready.filter(({ since }) => now - since > patience)
      if (!this.isForOldest) first = this.firstOf(patient, 1) ?? first
    } else {
      this.isForStrangers = !this.isForStrangers
      const some = ready.filter(({ turn }) => (turn.isStranger ?? false) === this.isForStrangers)
      first = this.firstOf(some) ?? this.firstOf(ready) ?? first
    }
    const { turn, isBegun, goOn } = first
    this.waiting = this.waiting.filter((one) => one !== first)
    if (isBegun) this.takeRound(turn)
    else this.begin(turn)
    goOn()
  }

  /** From another place on, what is asked for doesn't matter. */
  private firstOf(ready: Waiting[], from = 0): Waiting | undefined {
    let [first, least] = [undefined as Waiting | undefined, [Number.POSITIVE_INFINITY]]
    for (const one of ready) {
      const had = this.hadBy(one.turn).slice(from)
      const place = had.findIndex((value, index) => value !== least[index])
      if (place >= 0 && (had[place] ?? 0) < (least[place] ?? 0)) [first, least] = [one, had]
    }
    return first
  }

  /** Whoever has less in the first place that differs comes first. */
  private hadBy({ person, network, kind = '' }: Turn): number[] {
    const own = this.had.get(person)
    const ofNetwork = network ? this.had.get(network) : undefined
    return [
      Math.floor((this.usual.get(kind) ?? 0) / short),
      Math.floor(((own?.taken.time ?? 0) + (ofNetwork?.taken.time ?? 0)) / unit),
      ofNetwork?.last ?? 0,
      own?.last ?? 0,
    ]
  }

  private charge({ person, network, kind, signal, since, onSpent }: Turn): void {
    const took = this.spent() - since
    const before = this.usual.get(kind ?? '') ?? took
    // Of a caller who has gone nothing was worked out.
    if (kind && !signal?.aborted) this.usual.set(kind, before + (took - before) / 5)
    this.count += 1
    onSpent?.(took)
    for (const one of [person, network]) {
      if (!one) continue
      const { taken } = this.had.get(one) ?? { taken: new Taken() }
      taken.add(took)
      this.had.set(one, { taken, last: this.count })
    }
  }

  /** µs of the processor: on a busy machine all takes long. Where there is room for few, the time for which they have it. */
  private spent(): number {
    if (this.limits.all) return performance.now() * 1000
    const { user, system } = process.cpuUsage()
    return user + system
  }
}
