import { expect, test } from 'vitest'
import { toWebRoute } from './webRoute'

test.each([
  ['http://help.test/index.html?a=1&b=2#/x', 'http://help.test/index.html?a=1&b=2#/x'],
  ['http://help.test/?a=1&isOpenRouter=true', 'http://help.test/?a=1&isOpenRouter=true'],
  ['https%3A%2F%2Fhelp.test%2F%3Fa%3D1%26b%3D2', 'https://help.test/?a=1&b=2'],
  ['http://help.test/?next=http%3A%2F%2Fa.test', 'http://help.test/?next=http%3A%2F%2Fa.test'],
  ['http%3A//help.test/100%', 'http%3A//help.test/100%'],
])('the address %s arrives whole', (given, arrived) => {
  const query = new URLSearchParams(toWebRoute(given).split('?')[1])
  expect(Object.fromEntries(query)).toEqual({ path: arrived, showBack: 'true', layoutStyle: '2' })
})
