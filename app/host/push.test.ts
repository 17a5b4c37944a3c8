import { beforeEach, expect, test, vi } from 'vitest'
import { setStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'
import { host } from './bridge'
import { mxPush, pushBrand } from './push'

test.each([
  ['Honor', 'huawei'],
  ['NOVA', 'huawei'],
  ['Redmi', 'xiaomi'],
  ['OPPO', 'oppo'],
])('a phone by %s has the push service of %s', (brand, family) => {
  setStoreValue(brand, 'brand', deviceInfoBox())
  expect(pushBrand()).toBe(family)
})

const told = vi.fn()
beforeEach(() => {
  host.provide('push/channel', { 'push:config': () => {}, 'push:async_info': told })
})

test('the phone learns who chats once both ids are known, and not before the consent', async () => {
  await mxPush().syncPushInfo('1', 'im')
  await mxPush().start({ biz: 'fenmo', url: '' }, () => {})
  await mxPush().syncPushInfo('', 'im')
  await mxPush().syncPushInfo('1', '')
  await mxPush().syncPushInfo('1', 'im')
  expect(told.mock.calls).toEqual([[{ userID: '1', imId: 'im' }]])
})
