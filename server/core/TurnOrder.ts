import { Latest } from './Latest'

/** By the id, or by whatever tells somebody who isn't signed in. */
export type Person = number | string

export interface Asking {
  person: Person
  /** Where the person calls from. */
  network?: string | null | undefined
  /** Nobody is signed in. */
  isStranger?: boolean
  /** What a phone hears by itself, and nobody has asked for. */
  isNews?: boolean
  /** A further piece of long work, also where each is short or waits for the disk. */
  isRest?: boolean
  /** What is asked for, such as the path of a call. */
  kind?: string
  /** Of a caller who may go away: then nothing more is worked out. */
  signal?: AbortSignal | undefined
}

/** What somebody has had of something (ms), until `at`. */
export interface Had {
  time: number
  at: number
}

/** A person, or all at one address. */
interface Payer {
  /** How much counts of what something takes. */
  part: number
  account: {
    /** When whoever has had nothing comes first no longer. */
    paid: number
    /** Of the server's time. */
    had: Had
  }
}

/** What a kind usually takes (ms), and how often it was asked for. */
interface Usual {
  time: number
  count: number
}

interface Waiting<One> {
  one: One
  /** First the person: what comes from an address for minutes may be thousands of people's. */
  payers: [Payer, ...Payer[]]
  usual: { ofPerson: Usual; ofAll: Usual }
}

/** What one person waits for, one thing after the other. */
interface Line<One> {
  name: string
  things: Waiting<One>[]
  /** When the first of them became the first. */
  since: number
}

/** What is alike shares the server's time with all else that there is. */
interface Lane {
  /** Twice as much where it gets half as much. */
  counts: number
  had: number
}

/** ms; what takes longer has a lane of its own. */
const long = 10
/** What has taken long once may have been unlucky: about so many tell together what is usual. */
const lookedAt = 5
/**
 * So many people may each count on an equal part of the server's time. Were there as many as some dozen addresses bring
 * together, each could go on for ever without owing anything.
 */
const parts = 200
/** And all who share an address on that of so many. */
const inNetwork = 2
/** ms: whatever somebody has had within seconds, nobody comes after others for longer. */
const longestOwed = 10_000
/** ms for which somebody who has rested comes before all who never stop: enough for the start of an app. */
const longestSaved = 10_000
/**
 * ms. Whoever has just opened the app has had more within these seconds than each of a hundred who never stop, but less
 * within minutes.
 */
const halfForgotten = 5 * 60_000
/**
 * ms within such minutes: more than an app takes to start, and more than most people need. Whoever has had more has lanes
 * apart from all others, and comes neither before nor after them: somebody may have been busy, while hundreds have rested
 * to come all at once.
 */
const levels = [100, 400]

/**
 * Who comes next. Each piece of work is due when its part of the server's time has passed since it was asked for, or since
 * what the same person has had before was due; what is due first comes first. So whoever wants little waits for little,
 * however many others want much or come at once, and long work comes to its end.
 */
export class TurnOrder<One extends Asking> {
  private readonly lines = new Map<string, Line<One>>()
  private readonly accounts = new Latest<Payer['account']>(50_000)
  private readonly kinds = new Latest<Usual>()
  /** For each person, who begins with what it takes others: a few whose books are full make nobody else's saves long work. */
  private readonly ownKinds = new Latest<Usual>(50_000)
  /**
   * First news, for which thousands of windows may wait. Then what is short, and what takes long: for strangers, for people,
   * and for those who have had more.
   */
  private readonly lanes = [2, 2, 4, 1, 2, ...levels.flatMap(() => [1, 2])].map(
    (counts): Lane => ({ counts, had: 0 }),
  )
  /** What the lane had had whose turn it was last: whoever wanted nothing meanwhile has saved nothing. */
  private clock = 0

  constructor(private readonly now = () => performance.now()) {}

  add(one: One): void {
    const { person, network, isStranger, kind = '' } = one
    const payer = (name: string, part: number): Payer => ({
      part,
      account: this.accounts.get(name) ?? this.accounts.set(name, { paid: 0, had: { time: 0, at: 0 } }),
    })
    // A stranger may be anybody at that address.
    const name = isStranger ? `strangers at ${network ?? person}` : `${person}`
    const payers: [Payer, ...Payer[]] = [payer(name, 1)]
    if (network && !isStranger) payers.push(payer(`at ${network}`, 1 / inNetwork))
    const ofAll = this.kinds.get(kind) ?? this.kinds.set(kind, { time: 0, count: 0 })
    const own = `${name} ${kind}`
    const ofPerson = this.ownKinds.get(own) ?? this.ownKinds.set(own, { time: ofAll.time, count: 0 })
    const line = this.lines.get(name) ?? { name, things: [], since: this.now() }
    line.things.push({ one, payers, usual: { ofPerson, ofAll } })
    this.lines.set(name, line)
  }

  private laneOf({ one, payers, usual }: Waiting<One>): Lane {
    const had = stillHad(payers[0].account.had, halfForgotten, this.now())
    const who = one.isStranger ? 0 : 1 + levels.filter((level) => had > level).length
    const isLong = one.isRest || usual.ofPerson.time > long
    return this.lanes[one.isNews ? 0 : 1 + who * 2 + Number(isLong)] as Lane
  }

  /** The returned function is told how long it has taken, and for how long others have waited for that (ms). */
  take(): { one: One; charge(time: number, kept?: number): void } | undefined {
    const firsts = new Map<Lane, { line: Line<One>; due: number }>()
    for (const line of this.lines.values()) {
      const [first] = line.things as [Waiting<One>]
      const { payers, usual } = first
      const lane = this.laneOf(first)
      const time = Math.min(usual.ofPerson.time, long) * lane.counts
      const due = payers.reduce((sum, payer) => sum + owed(payer, line.since, time), line.since)
      if (due < (firsts.get(lane)?.due ?? Number.POSITIVE_INFINITY)) firsts.set(lane, { line, due })
    }
    for (const lane of firsts.keys()) lane.had = Math.max(lane.had, this.clock)
    const [first] = [...firsts].sort(([one], [other]) => one.had - other.had)
    if (!first) return undefined
    const [lane, { line }] = first
    const { one, payers, usual } = line.things.shift() as Waiting<One>
    line.since = this.now()
    if (line.things.length === 0) this.lines.delete(line.name)
    this.clock = lane.had
    const charge = (time: number, kept = time) => {
      const cost = kept * lane.counts
      lane.had += cost
      const now = this.now()
      for (const payer of payers) {
        const { account } = payer
        account.paid = now + owed(payer, now, cost)
        account.had = { time: stillHad(account.had, halfForgotten, now) + cost, at: now }
      }
      if (!one.kind) return
      for (const known of [usual.ofPerson, usual.ofAll]) {
        // It may have ended early.
        if (one.signal?.aborted && time < known.time) continue
        known.count += 1
        known.time += (time - known.time) / Math.min(known.count, lookedAt)
      }
    }
    return { one, charge }
  }
}

/**
 * ms for which whoever has just come is before the payer, who would then have had so much more (ms) of the server's time.
 * Below 0 the payer comes first.
 */
function owed({ account, part }: Payer, since: number, time: number): number {
  const before = Math.max(-longestSaved * part, account.paid - since)
  return Math.min(before + time * parts * part, longestOwed * part)
}

/** What counts of it now, where half is forgotten after so many ms. */
export const stillHad = ({ time, at }: Had, halfForgotten: number, now: number) =>
  time * 0.5 ** (Math.max(0, now - at) / halfForgotten)
