import { expect, test, vi } from 'vitest'
import { setBuildSettings } from '../../core/manifest'
import { host } from '../../host/bridge'
import { openUrl, urlLauncherChannelName } from '../../host/urlLauncher'
import { JsBridge } from './JsBridge'
import { refererFor } from './WebContainer'

const bridge = new JsBridge({
  echo: (params) => ({ data: params }),
  quiet: () => undefined,
  broken: () => Promise.reject(new Error('a parameter is missing')),
})

test.each([
  ['{"type":"echo","params":{"a":1},"callback":"page.onEcho"}', ['page.onEcho', { data: { a: 1 } }]],
  ['{"type":"echo","params":null,"callback":"$cb_1"}', ['$cb_1', { data: {} }]],
  ['{"type":"echo"}', undefined],
  ['{"type":"quiet","callback":"cb"}', undefined],
  ['{"type":"broken","callback":"cb"}', undefined],
  ['{"type":"ECHO","callback":"cb"}', undefined],
  ['{"type":"toString","callback":"cb"}', undefined],
  ['{"type":"echo","params":[1],"callback":"cb"}', undefined],
  ['{"type":"echo","callback":"alert(1)//"}', undefined],
  ['{"type":"echo","callback":"a..b"}', undefined],
  ['{"type":7,"callback":"cb"}', undefined],
  ['no JSON', undefined],
])('the message %s is answered with %j', async (text, call) => {
  const reply = vi.fn()
  await bridge.take(text, reply)
  expect(reply.mock.calls[0]).toEqual(call)
})

test('only what another app can take leaves the app', async () => {
  const launch = vi.fn(() => true)
  host.provide(urlLauncherChannelName, { canLaunch: () => true, launch })
  for (const address of [
    'java\nscript:alert(1)',
    'data:text/html,x',
    'blob:http://a.test/1',
    'file:///a',
    '',
  ]) {
    expect(await openUrl(address)).toBe(false)
  }
  expect(launch).not.toHaveBeenCalled()
  expect(await openUrl('weixin://dl/chat')).toBe(true)
})

test('the payment page alone is told where the buyer comes from', () => {
  setBuildSettings({ origin: 'http://anna.localhost:5180', debug: true, siteUrl: 'http://localhost:5181' })
  expect(refererFor('http://pay.localhost:5181/pay.html?order=1')).toBe('anna.localhost')
  expect(refererFor('http://localhost:5181/tumo_app/')).toBeUndefined()
  expect(refererFor('weixin://pay.localhost:5181')).toBeUndefined()
})
