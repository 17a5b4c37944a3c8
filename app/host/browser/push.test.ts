import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type SentPush, signedOutCode } from '../../../shared/records/push'
import { host } from '../bridge'
import { hasExited } from '../exitApp'
import { background } from './lifecycle'
import { badgeNumber, pushBanners, pushChannel, readPushes, received, tapPush } from './push'

/** Sockets that were opened, the newest last. */
let sockets: FakeSocket[]
class FakeSocket {
  readonly sent: string[] = []
  onopen = () => {}
  onmessage = (_message: { data: string }) => {}
  onclose = (_end: { code: number }) => {}

  constructor(readonly address: string) {
    sockets.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  close(code = 1000) {
    this.onclose({ code })
  }
}

const page = new EventTarget()
beforeEach(() => {
  vi.useFakeTimers()
  sockets = []
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('window', Object.assign(new EventTarget(), { focus: () => {} }))
  vi.stubGlobal('document', Object.assign(page, { visibilityState: 'visible' }))
  background.value = true
  hasExited.value = false
  call('push:config', { biz: 'fenmo', url: 'http://pocket.test' })
  call('push:bind', 'token')
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const call = (method: string, argument?: unknown) => pushChannel[method]?.(argument as never)
const line = () => sockets.at(-1) as FakeSocket
const aPush = (id: number): SentPush => ({ id, at: 5, title: '账单', text: `${id}`, route: '/home' })
const come = (id: number, socket = line()) => socket.onmessage({ data: JSON.stringify(aPush(id)) })
const shown = () => pushBanners().value.map(({ text }) => text)

test('what comes while the app is away shows once, counts at its icon, and a lost connection comes back', () => {
  line().onopen()
  come(1)
  line().close(1006)
  vi.advanceTimersByTime(2000)
  expect(line().address).toBe('ws://pocket.test/push')
  come(1)
  come(2)
  expect([sockets.length, shown(), badgeNumber.value]).toEqual([2, ['2', '1'], 2])
  expect(sockets.map(({ sent }) => sent)).toEqual([
    ['token', '1'],
    ['1', '2'],
  ])

  background.value = false
  come(3)
  expect([shown(), readPushes(received.value).length]).toEqual([['2', '1'], 3])
  vi.advanceTimersByTime(5000)
  expect(shown()).toEqual([])
})

test('nothing shows any more of somebody who has signed out, and an ended sign-in is not tried again', () => {
  const former = line()
  come(1)
  call('push:unbind')
  come(2, former)
  expect([shown(), readPushes(received.value), badgeNumber.value]).toEqual([[], [], 0])
  call('push:bind', 'other')
  come(3, former)
  expect(shown()).toEqual([])
  line().close(signedOutCode)
  vi.advanceTimersByTime(60_000)
  expect(sockets.length).toBe(2)
})

test('a tap brings the app to the front; a closed one starts, and asks once what was tapped', async () => {
  const taken = vi.fn()
  host.handle('push/channel', taken)
  await tapPush('not JSON')
  expect([background.value, taken.mock.calls]).toEqual([false, [['push:clickMessage', 'not JSON']]])

  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  hasExited.value = true
  await tapPush('{"route":"/home"}')
  expect(reload).toHaveBeenCalledOnce()
  call('push:bind', 'token')
  expect([call('offlinePush:checkJump'), call('offlinePush:checkJump')]).toEqual(['{"route":"/home"}', null])
})
