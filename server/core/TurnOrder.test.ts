/*
 * Runs `TurnOrder` against a made-up clock and checks how long certain callers wait while others
 * ask for much. `waitsOf` plays the server: it adds the calls that are due, takes one turn, moves
 * `now` on by what that piece takes, charges it, and has the caller come again after the last
 * piece. A `Caller` only describes behaviour and may serve several tests, while a new `Call` in
 * each run holds what changes. The last test drives the order by hand.
 */
import { expect, test } from 'vitest'
import { type Asking, TurnOrder } from './TurnOrder'

interface Caller extends Asking {
  /** ms of each piece. The first finds out who calls. */
  takes: number[]
  /** ms for which each piece keeps others waiting beyond that, as while a file is written */
  more?: number
  /** ms from an answer to the next call */
  pause: number
  /** All call at such a moment (ms) again. */
  together?: number
  /** Only each so many-th call takes that long, the others next to nothing. */
  rarely?: number
}

/**
 * `more` is spread last and replaces any default. The names come from its `kind`, so two groups of
 * one kind share accounts unless `person` is given: 'look' makes 'look 0' at 'look at 0'.
 */
const callers = (count: number, more: Partial<Caller>): Caller[] =>
  Array.from({ length: count }, (_, index) => ({
    person: `${more.kind} ${index}`,
    network: `${more.kind} at ${index}`,
    takes: [0.5, 80],
    pause: 1,
    ...more,
  }))

const lasts = 60_000

/** Lets them call again and again; the longest time (ms) for which each has waited after its first calls. */
function waitsOf(all: Caller[]): Map<Caller, number> {
  let now = 0
  const order = new TurnOrder<Asking & { call: Call }>(() => now)
  const waits = new Map<Caller, number>()
  const calls = all.map((caller) => new Call(caller))
  while (now < lasts) {
    for (const call of calls) {
      if (call.at > now) continue
      call.begin()
      order.add(call.asking())
    }
    const turn = order.take()
    if (!turn) {
      // Nobody is waiting, so each call has a finite `at`. Without this jump the clock would stand
      // still and the loop never end.
      now = Math.min(...calls.map(({ at }) => at))
      continue
    }
    const { call } = turn.one
    const time = call.takes.shift() ?? 0
    const kept = time + (call.caller.more ?? 0)
    now += kept
    // The clock must have moved before this, as `charge` reads it to date what the payers have
    // had. With 5 ms and `more: 75` they are charged for 80, while the kind learns 5.
    turn.charge(time, kept)
    if (call.takes.length > 0) order.add(call.asking())
    else {
      const { caller, since } = call
      // `since` is when the call was due, not when it was noticed, so the wait includes a piece
      // then running and the call's own work.
      if (since > 5000) waits.set(caller, Math.max(waits.get(caller) ?? 0, now - since))
      call.end(now)
    }
  }
  return waits
}

class Call {
  at: number
  since = 0
  takes: number[] = []
  private count = 0

  constructor(readonly caller: Caller) {
    this.at = caller.together ?? caller.pause
  }

  begin() {
    const { takes, rarely = 1 } = this.caller
    this.count += 1
    // A copy, since `waitsOf` shifts pieces off it while the caller's list must stay whole for
    // later calls and other tests. The short form has two pieces, so `rarely` fits only callers
    // with two: `asking` compares the lengths.
    this.takes = this.count % rarely === 0 ? [...takes] : [0.5, 1]
    this.since = this.at
    // Keeps the call from beginning again while it is under way; `end` sets the next time.
    this.at = Number.POSITIVE_INFINITY
  }

  asking() {
    const { kind = '', ...caller } = this.caller
    // With [0.5, 80] nothing is done at first and no kind is sent, so nothing is learnt from that
    // piece. The second has the kind. A third would be rest, which counts as long however short it
    // is.
    const done = this.caller.takes.length - this.takes.length
    const isRest = done > 1
    return { ...caller, call: this, isRest, ...(done > 0 && { kind: isRest ? `${kind} goes on` : kind }) }
  }

  end(now: number) {
    const { together, rarely = 1, pause } = this.caller
    // With `together` 2000, a call that ends at 1990 comes again at 2000, and one that ends at
    // 2000 at 4000: adding 1 keeps the next moment ahead of the clock.
    const isOver = together && this.count % rarely === 0
    this.at = isOver ? Math.ceil((now + 1) / together) * together : now + pause
  }
}

const lists = callers(40, { kind: 'search' })
const short = callers(40, { kind: 'look', takes: [0.5, 9] })
/**
 * 800.5 ms in 21 pieces, of which all but the first two are rest.
 */
const exports = callers(40, { kind: 'export', takes: [0.5, ...Array(20).fill(40)] })
const strangers = callers(40, { kind: 'sign in', isStranger: true, takes: [0.5, 2] })
test.each([
  ['long lists', lists],
  ['short ones in a loop', short],
  ['next to nothing in a loop', callers(40, { kind: 'look', takes: [0.5, 0.5] })],
  ['all that there is', [...short.slice(26), ...lists.slice(27), ...exports.slice(27), ...strangers]],
  ['the same, from 40 accounts behind the same address', callers(40, { kind: 'look', network: 'home' })],
  ['short ones, all at the same moment', callers(40, { kind: 'look', takes: [0.5, 9], together: 2000 })],
  [
    'what has been short until then, at the same moment',
    callers(40, { kind: 'search', together: 3000, rarely: 7 }),
  ],
  ['to have long files written', callers(40, { kind: 'file', takes: Array(200).fill(0.3), more: 6 })],
  ['saves that take long', callers(40, { kind: 'save', takes: [0.5, 18] })],
  ['news in thousands of windows', callers(200, { kind: 'news', isNews: true, takes: [2], pause: 30 })],
])('whoever saves a bill or opens a page waits for little while others ask for %s', (_, others) => {
  const people = [
    ...callers(1, { person: 'anna', network: 'home', kind: 'save', takes: [0.5, 5], pause: 3000 }),
    ...callers(1, { person: 'ben', network: 'elsewhere', kind: 'search', takes: [0.5, 8], pause: 5000 }),
    ...callers(1, { kind: 'sign in', isStranger: true, network: 'new', takes: [0.5, 2], pause: 5000 }),
    ...callers(1, { person: 'news for anna', kind: 'news', isNews: true, takes: [0.5], pause: 2000 }),
  ]
  const waits = waitsOf([...others, ...people])
  // Whoever has finished no call that was due after 5000 has no entry, and `undefined` fails here
  // too.
  for (const person of people) expect(waits.get(person)).toBeLessThan(500)
})

test.each([
  ['have asked for next to nothing for a while', { takes: [0.5, 0.5] }],
  ['rest for some seconds, and come again', { together: 20_000, rarely: 120 }],
])('an app starts at once beside a hundred accounts that %s', (_, more) => {
  const others = callers(100, { kind: 'look', ...more })
  // One person, but 18 callers, so each page has its own wait. All are due at 45,000 and stand in
  // one line; the limit holds for the last of them as well.
  const pages = Array.from({ length: 18 }, (_, page) =>
    callers(1, { person: 'anna', network: 'home', kind: `page ${page}`, takes: [0.5, 1.5], pause: 45_000 }),
  ).flat()
  const waits = waitsOf([...others, ...pages])
  for (const page of pages) expect(waits.get(page)).toBeLessThan(500)
})

test('dozens who share a mobile network open pages at once beside a hundred accounts at a dozen addresses that never stop', () => {
  // The number is in the kind as well, or the groups would get the same names and 96 accounts
  // would shrink to 8.
  const others = Array.from({ length: 12 }, (_, network) =>
    callers(8, { kind: `look ${network}`, network: `at ${network}`, takes: [0.5, 0.5] }),
  ).flat()
  const people = callers(80, { kind: 'page', network: 'mobile', takes: [0.5, 9] }).map((one, index) => {
    return { ...one, pause: 7000 + 50 * index }
  })
  const waits = waitsOf([...others, ...people])
  for (const person of people) expect(waits.get(person)).toBeLessThan(500)
})

test('whoever has been busy saves a bill at once while a hundred accounts that have rested begin to ask for next to nothing', () => {
  // No count is a multiple of infinity, so each call stays short and `together` sets only the
  // first start. By then the busy one has had over 100 ms and is in another lane than these.
  const others = callers(100, { kind: 'look', together: 50_000, rarely: Number.POSITIVE_INFINITY })
  const [busy] = callers(1, { kind: 'save', takes: [0.5, 9], pause: 1000 }) as [Caller]
  expect(waitsOf([...others, busy]).get(busy)).toBeLessThan(500)
})

test('whoever saves bill after bill waits for little while a slow disk writes a new name into thousands of others', () => {
  // Each piece is charged as 80 ms but teaches its kind only 5, below what counts as long. From
  // the third on, `isRest` is what puts it in the lane for long work.
  const others = callers(8, { kind: 'rename', takes: Array(300).fill(5), more: 75 })
  const [busy] = callers(1, { kind: 'save', takes: [0.5, 3], more: 10, pause: 200 }) as [Caller]
  expect(waitsOf([...others, busy]).get(busy)).toBeLessThan(500)
})

test('whoever saves bill after bill waits for little while others save in books where that takes long, beside long lists', () => {
  // The same kind as anna's, so what it takes all may rise to 25. Hers may begin there, but her
  // first save counts fully and brings her own figure to 3, which is short.
  const others = [...callers(2, { kind: 'save', takes: [0.5, 25] }), ...exports.slice(22)]
  const [busy] = callers(1, { person: 'anna', kind: 'save', takes: [0.5, 3], pause: 200 }) as [Caller]
  expect(waitsOf([...others, busy]).get(busy)).toBeLessThan(300)
})

test('a long export comes to its end while many others want something short', () => {
  const [one] = exports as [Caller]
  expect(waitsOf([...short, one]).get(one)).toBeLessThan(15_000)
})

test('whoever has a thousand calls waiting comes no earlier for that', () => {
  let now = 0
  const order = new TurnOrder<Asking>(() => now)
  // Two lines of 1000 calls each; only the first call in a line is compared, so the length of a
  // line gains nothing.
  for (let call = 0; call < 1000; call += 1) for (const person of [1, 2]) order.add({ person })
  const work = (time: number) => {
    const turn = order.take()
    now += time
    turn?.charge(time)
    return turn?.one.person
  }
  for (let done = 0; done < 1000; done += 1) work(20)
  // The two have had 10 s each and are in the last lanes. Hers is raised only to the clock, which
  // is 20 ms behind theirs after the last charge, so she is next.
  order.add({ person: 'anna' })
  expect(work(20)).toBe('anna')
})
