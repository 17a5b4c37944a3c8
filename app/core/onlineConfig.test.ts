import { expect, test } from 'vitest'
import { assignAbTestGroup } from './abTests'
import { getOnlineConfig, onlineConfigBox } from './onlineConfig'
import { setStoreValue } from './StoreBox'

test.each<[sent: unknown, defaultValue: unknown, read: unknown]>([
  [undefined, 209, 209],
  [7.9, 0, 7],
  [7.9, 0.5, 7.9],
  [undefined, 0.5, 0.5],
  [0.5, true, false],
  [1, false, true],
  [true, false, true],
  [false, true, false],
  ['', 'here', ''],
  ['2026-12-30 08:00:00', new Date(0), new Date(2026, 11, 30, 8)],
  [{ a: 1 }, {}, { a: 1 }],
  [[1, 2], [], [1, 2]],
  // What can't be read as the caller wants it is the caller's default.
  [[1, 2], { b: 2 }, { b: 2 }],
  ['no JSON', { b: 2 }, { b: 2 }],
  ['soon', new Date(0), new Date(0)],
  ['text', 5, 5],
])('the parameter %j with the default %j reads as %j', (sent, defaultValue, read) => {
  if (sent !== undefined) setStoreValue(sent, 'key', onlineConfigBox)
  expect(getOnlineConfig('key', defaultValue)).toEqual(read)
})

test('a phone stays in the group that it has drawn, as long as there is one', () => {
  const [none, all] = [{ label: 'A', weight: 0 }, { label: 'B' }]
  expect(assignAbTestGroup({ name: 'prompt', groups: [none, all] })).toBe(all)
  expect(
    assignAbTestGroup({ name: 'prompt', groups: [{ label: 'A' }, { label: 'B', weight: 0 }] }).label,
  ).toBe('B')
  expect(assignAbTestGroup({ name: 'prompt', groups: [{ label: 'C' }] }).label).toBe('C')
  const tooMuch = {
    name: 'other',
    groups: [
      { label: 'A', weight: 70 },
      { label: 'B', weight: 40 },
    ],
  }
  expect(() => assignAbTestGroup(tooMuch)).toThrow('Total explicit weight exceeds 100.')
})
