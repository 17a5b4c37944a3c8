import { expect, test, vi } from 'vitest'
import { LogLevel } from '../core/log'
import { setBuildSettings } from '../core/manifest'
import { registerService } from '../core/serviceRegistry'
import { AppIdentity } from './AppIdentity'
import { host } from './bridge'
import { logService } from './LogService'

const call = (method: string, argument: object) => host.call('mx_base_log', method, argument)

test('the phone tells the app what it writes itself, and how an upload ended', async () => {
  vi.useFakeTimers()
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  host.provide('mx_base_log', { setup_mxlog() {}, mxlogWithLevel() {} })
  const identity = new AppIdentity()
  const heard = vi.spyOn(identity, 'nativeLogListener')
  registerService(AppIdentity, () => identity)
  const log = logService()
  await log.writeNativeLog(LogLevel.info, 'the set-up comes first')

  await call('logLevel', { msg: 'full', level: 1000, tag: 'Disk' })
  await call('logLevel', { msg: 'odd', level: 850, tag: null })
  expect(heard.mock.calls).toEqual([
    ['Disk', LogLevel.severe, 'full'],
    ['unknownTag', LogLevel.info, 'odd'],
  ])

  const results = Promise.all(['sent', 'refused', 'lost'].map((id) => log.resultOfUpload(id, 1000)))
  await call('uploadLogResult', { uploadId: 'sent', success: true })
  await call('uploadLogResult', { uploadId: 'refused', success: false })
  await call('uploadLogResult', { uploadId: 'unheard of', success: true })
  await vi.advanceTimersByTimeAsync(1000)
  expect(await results).toEqual([true, false, false])
  vi.useRealTimers()
})
