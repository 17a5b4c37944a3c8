import { getLogger } from './log'
import { clearStoreBox, getStoreValue, StoreBox, setStoreValue } from './StoreBox'
import { single } from './single'

interface AbTestGroup {
  label: string
  /** Percent. Groups without one share what the others leave. */
  weight?: number
}

/** An experiment that this phone draws by itself. */
interface AbTest<Group extends AbTestGroup> {
  name: string
  groups: readonly Group[]
}

export const abTestStore = new StoreBox('abtest.store')

/** Told of each new draw. */
export const abTestAssignment = {
  callback: (_experiment: string, _key: string, _group: AbTestGroup): void => {},
}

/** Where the phone has no room to keep them, the groups of this run hold all the same. */
const drawn = single(() => new Map<string, string>())

/** The group that this phone is in, drawn at the first question and kept. */
export function assignAbTestGroup<Group extends AbTestGroup>({ name, groups }: AbTest<Group>): Group {
  const key = `abtest_${name}`
  const stored = getStoreValue('', key, abTestStore) || drawn().get(key)
  const known = groups.find(({ label }) => label === stored)
  if (known) return known
  const group = draw(groups, Math.floor(Math.random() * 100))
  drawn().set(key, group.label)
  setStoreValue(group.label, key, abTestStore)
  getLogger('ABTestManager').info(`Testing ${key} evaluated ${group.label}`)
  abTestAssignment.callback(name, key, group)
  return group
}

/** Each group is drawn anew at its next question. */
export function forgetAbTestGroups(): void {
  clearStoreBox(abTestStore)
  drawn().clear()
}

function draw<Group extends AbTestGroup>(groups: readonly Group[], ticket: number): Group {
  let upTo = 0
  for (const [group, weight] of weighted(groups)) {
    upTo += weight
    if (ticket < upTo) return group
  }
  throw new Error('No group selected. This should not happen.')
}

function weighted<Group extends AbTestGroup>(groups: readonly Group[]): [Group, number][] {
  const explicit = groups.filter((group) => group.weight !== undefined)
  const others = groups.filter((group) => group.weight === undefined)
  const rest = 100 - explicit.reduce((sum, { weight = 0 }) => sum + weight, 0)
  if (rest < 0) throw new Error('Total explicit weight exceeds 100.')
  const share = Math.floor(rest / others.length)
  return [
    ...explicit.map((group): [Group, number] => [group, group.weight ?? 0]),
    ...others.map((group, index): [Group, number] => [group, share + (index < rest % others.length ? 1 : 0)]),
  ]
}
