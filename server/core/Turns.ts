import { AsyncLocalStorage } from 'node:async_hooks'
import { withNeighbours } from './addressOf'
import { nextRound } from './arrivals'
import { Latest } from './Latest'
import { Refusal } from './Refusal'
import { inRound } from './rounds'
import { type Asking, type Had, type Person, stillHad } from './TurnOrder'

interface Limits {
  /** How much goes on at once, for one person and for all. */
  each?: number
  all?: number
  /** How much else of one person may wait. */
  waiting: number
}

export type From = Omit<Asking, 'person'>

interface Turn extends Asking {
  /** When it got its room. */
  since: number
  isOver: boolean
  /** What it holds until then. */
  atEnd: (() => void)[]
}

interface Waiting {
  turn: Turn
  begin(): void
}

/** What somebody has lately had of the room for all. */
interface HadOfRoom extends Had {
  halfForgotten: number
  /** The number of the last turn. */
  last: number
}

const present = new AsyncLocalStorage<Turn>()

/**
 * Between two pieces of long work: others who wait may come first. Never inside a transaction, which keeps all others
 * waiting.
 */
export async function othersFirst(): Promise<void> {
  const turn = present.getStore()
  // What a call has set off may go on after it.
  if (!turn || turn.isOver) return void (await nextRound())
  // It may begin with next to nothing.
  await roundOf({ ...turn, kind: turn.kind && `${turn.kind} goes on`, isRest: true })
}

/** What has passed of the present turn was for whoever comes later, too, and isn't its person's. */
export function countFromNow(): void {
  const turn = present.getStore()
  if (turn) turn.since = performance.now()
}

/** Once the answer of the present turn is written; at once where there is none. */
export function afterTurn(end: () => void): void {
  const turn = present.getStore()
  if (turn && !turn.isOver) turn.atEnd.push(end)
  else end()
}

async function roundOf(turn: Turn): Promise<void> {
  await new Promise<void>((goOn) => inRound({ ...turn, goOn }))
  turn.signal?.throwIfAborted()
}

/** ms: a round of many who want much takes minutes, and whoever has had some of it isn't new in the next one. */
const halfForgotten = 10 * 60_000
/** Thousands may share an address. */
const halfForgottenOfNetwork = 10_000
/** ms below which it doesn't matter who has had more. */
const unit = 10

/** People have only so much going on at once. Where there is room for few of all, whoever has had least of it comes next. */
export class Turns {
  private readonly going = new Map<Person, number>()
  private allGoing = 0
  private readonly waiting: Waiting[] = []
  private readonly had = new Latest<HadOfRoom>()
  private ended = 0

  constructor(private readonly limits: Limits) {}

  async take<Result>(person: Person, work: () => Promise<Result>, from: From = {}): Promise<Result> {
    // One customer may have thousands of networks beside each other.
    const network = from.network && withNeighbours(from.network)
    const turn: Turn = { ...from, network, person, since: 0, isOver: false, atEnd: [] }
    const own = this.waiting.filter(({ turn }) => turn.person === person)
    if (own.length >= this.limits.waiting) throw new Refusal('操作太频繁了，请稍后再试', 503)
    await new Promise<void>((begin) => {
      this.waiting.push({ turn, begin })
      this.next()
    })
    try {
      await roundOf(turn)
      return await present.run(turn, work)
    } finally {
      turn.isOver = true
      for (const end of turn.atEnd) end()
      this.count(person, -1)
      if (this.limits.all) this.charge(turn)
      this.next()
    }
  }

  private next(): void {
    const ready = this.waiting.filter(({ turn }) => this.hasRoom(turn))
    const [first] = this.limits.all ? ready.sort(({ turn }, other) => this.compare(turn, other.turn)) : ready
    if (!first) return
    this.waiting.splice(this.waiting.indexOf(first), 1)
    this.count(first.turn.person, 1)
    first.turn.since = performance.now()
    first.begin()
    this.next()
  }

  private hasRoom({ person }: Turn): boolean {
    const { each = 1, all = Number.POSITIVE_INFINITY } = this.limits
    return this.allGoing < all && (this.going.get(person) ?? 0) < each
  }

  private count(person: Person, more: number): void {
    const going = (this.going.get(person) ?? 0) + more
    if (going > 0) this.going.set(person, going)
    else this.going.delete(person)
    this.allGoing += more
  }

  /** Among equals the one comes first whose network's last turn was longest ago. */
  private compare(turn: Turn, other: Turn): number {
    const [mine, others] = [this.hadBy(turn), this.hadBy(other)]
    const place = mine.findIndex((value, index) => value !== others[index])
    return (mine[place] ?? 0) - (others[place] ?? 0)
  }

  private hadBy(turn: Turn): number[] {
    const [person, network] = namesOf(turn).map(([name]) => this.had.get(name))
    const time = [person, network].reduce((sum, had) => sum + timeOf(had), 0)
    return [Math.floor(time / unit), network?.last ?? 0, person?.last ?? 0]
  }

  private charge(turn: Turn): void {
    this.ended += 1
    const now = performance.now()
    for (const [name, halfForgotten] of namesOf(turn)) {
      const time = timeOf(this.had.get(name)) + now - turn.since
      this.had.set(name, { time, at: now, last: this.ended, halfForgotten })
    }
  }
}

const namesOf = ({ person, network }: Turn): [name: string, halfForgotten: number][] => [
  [`${person}`, halfForgotten],
  ...(network ? [[`at ${network}`, halfForgottenOfNetwork] as [string, number]] : []),
]

const timeOf = (had?: HadOfRoom) => (had ? stillHad(had, had.halfForgotten, performance.now()) : 0)
