import { expect, test } from 'vitest'
import { type Asking, TurnOrder } from './TurnOrder'

interface Caller extends Asking {
  /** ms */
  takes: number
  /** ms from an answer to the next call */
  pause: number
}

const callers = (count: number, more: Partial<Caller>): Caller[] =>
  Array.from({ length: count }, (_, index) => ({
    person: `${more.kind} ${index}`,
    network: `${more.kind} at ${index}`,
    takes: 80,
    pause: 1,
    ...more,
  }))

/** Lets them call again and again for a minute; the longest time (ms) for which each has waited after its first call. */
function waitsOf(all: Caller[]): Map<Caller, number> {
  const order = new TurnOrder<Caller & { since: number }>()
  const waits = new Map<Caller, number>()
  const next = all.map((caller) => ({ caller, at: caller.pause }))
  for (let now = 0; now < 60_000; ) {
    for (const one of next) {
      if (one.at > now) continue
      order.add({ ...one.caller, since: one.at })
      one.at = Number.POSITIVE_INFINITY
    }
    const turn = order.take()
    if (!turn) {
      now = Math.min(...next.map(({ at }) => at))
      continue
    }
    const one = next.find(({ caller }) => caller.person === turn.one.person)
    if (!one) break
    now += turn.one.takes
    turn.charge(turn.one.takes * 1000)
    if (turn.one.since > 5000)
      waits.set(one.caller, Math.max(waits.get(one.caller) ?? 0, now - turn.one.since))
    one.at = now + one.caller.pause
  }
  return waits
}

const heavy = callers(12, { kind: 'search' })
test.each([
  ['long lists', heavy],
  ['long lists from everywhere', callers(60, { kind: 'search' })],
  ['long lists, and next to nothing in a loop', [...heavy, ...callers(12, { kind: 'look', takes: 0.5 })]],
  ['saves that take long', callers(12, { kind: 'save' })],
  [
    'long lists, and calls of strangers',
    [...heavy, ...callers(100, { kind: 'sign in', isStranger: true, takes: 2 })],
  ],
])('whoever saves a bill now and then waits for little while others ask for %s', (_, others) => {
  const [anna] = callers(1, { person: 'anna', network: 'home', kind: 'save', takes: 6, pause: 150 })
  const [ben] = callers(1, { person: 'ben', network: 'elsewhere', kind: 'search', takes: 8, pause: 900 })
  if (!anna || !ben) throw new Error('nobody is there')
  const waits = waitsOf([...others, anna, ben])
  expect(waits.get(anna)).toBeLessThan(250)
  expect(waits.get(ben)).toBeLessThan(250)
  // Nobody is forgotten.
  for (const other of others) expect(waits.get(other)).toBeGreaterThan(0)
})

test.each([
  ['many accounts behind one address', { network: 'a stranger' }],
  ['one account at many addresses', { person: 'a stranger' }],
])('a long list of somebody else waits for few of %s', (_, more) => {
  const order = new TurnOrder<Asking>()
  for (const one of callers(50, { kind: 'report', ...more })) order.add(one)
  order.take()
  order.add({ person: 'anna', network: 'home', kind: 'report' })
  const turns = Array.from({ length: 50 }, () => order.take()?.one.person)
  expect(turns.indexOf('anna')).toBeLessThan(3)
})
