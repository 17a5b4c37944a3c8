import { expect, test, vi } from 'vitest'
import { appRouter } from '../../core/router'
import { LayoutStyle } from '../../ui/LayoutStyle'
import { userStore } from '../account/UserStore'
import { isLowerVersion } from './isLowerVersion'
import { startPointTask } from './pointTasks'
import { stampedAddress, webPageArguments } from './webPageArguments'

const plain = {
  path: '',
  showBack: false,
  title: '',
  needPopControl: true,
  layoutStyle: LayoutStyle.fromTop,
  isOpenRouter: false,
}

test.each([
  ['', undefined, {}],
  [
    'path=http://a.test&showBack=true&layoutStyle=2',
    undefined,
    {
      path: 'http://a.test',
      showBack: true,
      layoutStyle: LayoutStyle.fromAppBarBottom,
    },
  ],
  ['showBack=1&layoutStyle=9&needPopControll=0&isOpenRouter=1', undefined, {}],
  [
    'needPopControll=false&layoutStyle=x&isOpenRouter=true',
    undefined,
    { needPopControl: false, isOpenRouter: true },
  ],
  [
    'path=http://a.test&isOpenRouter=true',
    { url: 'http://b.test', needPopControl: false },
    {
      path: 'http://b.test',
      needPopControl: false,
    },
  ],
])('"/web?%s" with %j opens as told', (query, extra, page) => {
  expect(webPageArguments({ query: new URLSearchParams(query), extra })).toEqual({ ...plain, ...page })
})

test.each([
  ['http://a.test/index.html?a=1&b=2#/x', 'http://a.test/index.html?mxtimestamp=1700000000&a=1&b=2#/x'],
  [
    'http://a.test/?mxredirect=/share?code=1',
    'http://a.test/?mxtimestamp=1700000000&mxredirect=/share?code=1',
  ],
  ['http://a.test/#', 'http://a.test/?mxtimestamp=1700000000'],
  ['http://a.test/?mxtimestamp=5', 'http://a.test/?mxtimestamp=5'],
  ['', ''],
])('the address %s is loaded as %s', (address, loaded) => {
  expect(stampedAddress(address, 1_700_000_000_999)).toBe(loaded)
})

test.each([
  ['1.5.0', '1.12.3', true],
  ['1.9.9', '2', false],
  ['2.1.5', '2.1.5.9', false],
  ['1.0.0', 'new', false],
  ['', '1.0.0', true],
])('version %s below %s: %s', (version, than, isLower) => {
  expect(isLowerVersion(version, than)).toBe(isLower)
})

test.each([
  [{ redirect: 1 }, ['push', '/bill']],
  [{ redirect: 2 }, ['go', '/home']],
  [{ redirect: 4 }, ['push', '/vault', { from: '任务积分页' }]],
])('with a partner the point task %j starts at once', async (params, [move, ...place]) => {
  userStore().saveFriendInfoJson({ id: 2 })
  const moved = vi.spyOn(appRouter(), move as 'push' | 'go').mockResolvedValue(undefined as never)
  expect(await startPointTask(params)).toEqual({})
  expect(moved).toHaveBeenCalledWith(...place)
})
