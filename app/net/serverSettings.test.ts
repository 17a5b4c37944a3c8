import { expect, test, vi } from 'vitest'
import { manifestValue, setBuildSettings } from '../core/manifest'
import { followServerSettings, loadServerSettings } from './serverSettings'

test('a start goes on with the settings of the last one, and follows what the server tells', async () => {
  const answer = (siteUrl: string) => async () =>
    Response.json({ rsaPublicKey: 'r', aesBodyKey: 'a', siteUrl })
  vi.stubGlobal('fetch', answer('http://old.test'))
  await loadServerSettings()
  vi.stubGlobal('fetch', answer('http://new.test'))
  await followServerSettings((settings) => setBuildSettings({ origin: 'http://pocket.test', ...settings }))
  expect(manifestValue('web/url')).toBe('http://old.test/tumo_app')
  await vi.waitFor(() => expect(manifestValue('web/url')).toBe('http://new.test/tumo_app'))
  vi.unstubAllGlobals()
})
