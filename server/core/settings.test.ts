import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

test.each([
  ['', true],
  ['1', true],
  ['0', false],
  ['0 ', false],
  ['false', 'refused'],
  ['off', 'refused'],
])('with POCKET_DEBUG=%j sign-in codes show: %s', async (value, expected) => {
  vi.stubEnv('POCKET_DEBUG', value)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(process, 'exit').mockImplementation(() => {
    throw new Error('ended')
  })
  vi.resetModules()
  const shown = import('./settings').then(
    ({ settings }) => settings.hasStandIns,
    () => 'refused',
  )
  expect(await shown).toBe(expected)
})
