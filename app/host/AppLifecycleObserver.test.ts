import { expect, test } from 'vitest'
import { AppLifecycleObserver } from './AppLifecycleObserver'
import { appLifecycleTracker } from './AppLifecycleTracker'
import { host } from './bridge'

test('a task waits for the return of the app, the newest of its name, unless it is cancelled', () => {
  host.provide('lifecycle', { watch() {}, current: () => 'resumed' })
  const { state, history, isForeground } = appLifecycleTracker()
  const observer = new AppLifecycleObserver()
  const done: string[] = []
  const schedule = (name: string, text: string) => observer.schedule(name, () => done.push(text))
  schedule('card', 'at once')
  state.value = 'paused'
  schedule('card', 'old')
  schedule('card', 'new')
  schedule('other', 'cancelled')
  observer.cancelSchedule('other')
  expect([done, isForeground.value]).toEqual([['at once'], false])
  state.value = 'resumed'
  state.value = 'paused'
  state.value = 'resumed'
  expect([done, isForeground.value]).toEqual([['at once', 'new'], true])
  expect(history).toEqual(['paused', 'resumed', 'paused', 'resumed'])
})
