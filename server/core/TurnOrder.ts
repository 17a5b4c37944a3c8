import { Latest } from './Latest'

/** By the id, or by whatever tells somebody who isn't signed in. */
export type Person = number | string

export interface Asking {
  person: Person
  /** Where the person calls from. */
  network?: string | null | undefined
  /** Nobody is signed in. */
  isStranger?: boolean
  /** What is asked for, such as the path of a call. */
  kind?: string
  /** Of a caller who may go away: then nothing more is worked out. */
  signal?: AbortSignal | undefined
}

/** Since which turn somebody has had none. */
interface Rest {
  since: number
}

interface Waiting<One> {
  one: One
  lane: Lane<One>
  network: Rest
  person: Rest
}

/** For those who ask for what is alike. */
class Lane<One> {
  /** The longer the higher. */
  constructor(readonly rank: number) {}

  /** µs of the server's time, as far as they count: of longer work they count double, or four times. */
  had = 0
  readonly waiting: Waiting<One>[] = []
  readonly rests = new Latest<Rest>()
}

/** µs; what takes less than the first, the second or longer is each among its like. */
const lengths = [10_000, 40_000]
/** µs. However long one piece of work was, others come first for no longer. */
const mostOwed = 40_000

/**
 * Who comes next. Work that takes alike long has a lane, for people who are signed in and for strangers. They share the
 * server's time, of which short work gets more; what one doesn't need the others have. In each whoever has rested longest comes first, together with all
 * others of the same network. So nobody gets more by asking for more, for what is costly, for next to nothing again and
 * again, or with many accounts.
 */
export class TurnOrder<One extends Asking> {
  private readonly lanes = new Map<string, Lane<One>>()
  /** What the lane had had whose turn it was last: whoever wanted nothing meanwhile has saved nothing. */
  private clock = 0
  private count = 0
  /** µs that a piece of work takes: of each kind, and of each person's. */
  private readonly usual = new Latest<number>(50_000)

  add(one: One): void {
    const { person, network, isStranger = false } = one
    const time = this.usualTime(one)
    const rank = lengths.filter((length) => time > length).length
    const name = `${isStranger} ${rank}`
    const lane = this.lanes.get(name) ?? new Lane(rank)
    this.lanes.set(name, lane)
    this.count += 1
    // Whoever is new comes after those who wait already.
    const restOf = (name: string) => lane.rests.get(name) ?? lane.rests.set(name, { since: this.count })
    const rests = { network: restOf(`at ${network ?? person}`), person: restOf(`${person}`) }
    lane.waiting.push({ one, lane, ...rests })
  }

  /** The returned function is told how long (µs) it has taken. */
  take(): { one: One; charge(time: number): void } | undefined {
    let lane: Lane<One> | undefined
    for (const other of this.lanes.values()) {
      if (other.waiting.length === 0) continue
      other.had = Math.max(other.had, this.clock)
      if (!lane || (other.had - lane.had || other.rank - lane.rank) < 0) lane = other
    }
    if (!lane) return undefined
    this.clock = lane.had
    const next = lane.waiting.reduce((first, other) => (hasRestedLonger(other, first) ? other : first))
    lane.waiting.splice(lane.waiting.indexOf(next), 1)
    this.count += 1
    next.network.since = this.count
    next.person.since = this.count
    return { one: next.one, charge: (time) => this.charge(next, time) }
  }

  private charge({ one, lane }: Waiting<One>, time: number): void {
    lane.had = Math.min(lane.had + time * 2 ** lane.rank, this.clock + mostOwed)
    if (one.signal?.aborted) return
    for (const kind of kindsOf(one)) {
      const before = this.usual.get(kind) ?? time
      // What has taken long once may have been unlucky.
      this.usual.set(kind, before + (time - before) / (time < before ? 2 : 5))
    }
  }

  private usualTime(one: One): number {
    const [own = '', ofAll = ''] = kindsOf(one)
    return this.usual.get(own) ?? this.usual.get(ofAll) ?? 0
  }
}

const kindsOf = ({ person, kind }: Asking) => (kind ? [`${person} ${kind}`, kind] : [])

function hasRestedLonger<One>(one: Waiting<One>, other: Waiting<One>): boolean {
  const sinceOf = ({ network, person }: Waiting<One>) => Math.max(network.since, person.since)
  return (sinceOf(one) - sinceOf(other) || one.person.since - other.person.since) < 0
}
