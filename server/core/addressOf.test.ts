import { Hono } from 'hono'
import { expect, test } from 'vitest'
import { addressOf } from './addressOf'

test.each([
  ['1.2.3.4', '1.2.3.4'],
  ['6.6.6.6, 1.2.3.4:5678', '1.2.3.4'],
  ['::ffff:1.2.3.4', '1.2.3.4'],
  ['2001:db8:0:7:1:2:3:4', '2001:db8:0:7::/64'],
  ['[2001:DB8::7:9:8:7:6]:443', '2001:db8:0:7::/64'],
  ['2001:db8::1', '2001:db8:0:0::/64'],
  ['::1', '0:0:0:0::/64'],
  ['x'.repeat(9000), 'x'.repeat(50)],
])('behind a proxy, who calls from %s is one with %s', async (forwarded, address) => {
  const app = new Hono()
  app.get('/', (context) => context.json(addressOf(context, { names: [], isBehindProxy: true })))
  const answer = await app.request('/', { headers: { 'X-Forwarded-For': forwarded } })
  expect(await answer.json()).toBe(address)
})
