import { afterEach, expect, test, vi } from 'vitest'
import { offline } from '../network'
import { connectivityChannel } from './connectivity'

afterEach(() => {
  vi.unstubAllGlobals()
})

test.each([
  ['anna.localhost', false, false, 'wifi'],
  ['anna.localhost', false, true, 'none'],
  ['pocket.example', true, false, 'wifi'],
  ['pocket.example', false, false, 'none'],
])(
  'with the app from %s, a network: %s, and cut by the panel: %s, the phone has %s',
  (hostname, onLine, isCut, kind) => {
    vi.stubGlobal('location', { hostname })
    vi.stubGlobal('navigator', { onLine })
    offline.value = isCut
    expect(connectivityChannel.current?.(undefined as never)).toBe(kind)
  },
)
