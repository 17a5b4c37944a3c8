import { afterEach, expect, test, vi } from 'vitest'
import { host } from '../bridge'
import { cosSdkChannel } from './objectStorage'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an upload ends when nothing has moved for half a minute', async () => {
  vi.useFakeTimers()
  const progress: { onprogress?(event: { loaded: number; total: number }): void } = {}
  const abort = vi.fn()
  class SilentRequest {
    upload = progress
    abort = abort
    open() {}
    setRequestHeader() {}
    send() {}
  }
  vi.stubGlobal('XMLHttpRequest', SilentRequest)
  host.handle('cos_sdk', () => ({}))
  host.provide('cos_sdk', cosSdkChannel)
  await host.invoke('cos_sdk', 'register', { region: 'here' })
  const file = { region: 'here', key: 'a/b.png', file: new File(['a'], 'b.png') }
  const upload = host.invoke('cos_sdk', 'upload', file)

  await vi.advanceTimersByTimeAsync(29_000)
  progress.onprogress?.({ loaded: 1, total: 9 })
  await vi.advanceTimersByTimeAsync(29_000)
  expect(abort).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(abort).toHaveBeenCalled()
  expect(await upload).toEqual({ clientError: { code: -1, message: '网络连接超时' } })
})
