import { expect, test } from 'vitest'
import { setBuildSettings } from '../core/manifest'
import { appRouteRedirect } from './redirect'

test.each([
  [true, null],
  [false, '/home'],
])('the sample page is there only while developing (%s)', (debug, elsewhere) => {
  setBuildSettings({ origin: 'http://pocket.test', debug })
  const query = new URLSearchParams()
  expect(appRouteRedirect({ location: '/debug/ui', path: '/debug/ui', query, extra: undefined })).toBe(
    elsewhere,
  )
})
