import { beforeEach, expect, test, vi } from 'vitest'
import { LinkType } from '../../shared/records/upgrade'
import { host } from './bridge'
import { openXiaomiAutoStart } from './makerPages'
import { permissionsChannelName } from './permissions'
import { runUpgradeAction } from './runUpgradeAction'
import { upgradeManager } from './UpgradeManager'
import { urlLauncherChannelName } from './urlLauncher'

let done: unknown[][]
beforeEach(() => {
  done = []
})
const note =
  (name: string, answer?: unknown) =>
  (...argument: unknown[]) => {
    done.push([name, ...argument.filter((one) => one !== undefined)])
    return answer
  }

test.each([
  [undefined, [['close'], ['launch', 'https://pocket.test/app']]],
  [LinkType.appStore, [['launchApp', 'market://details?id=app.fenmo']]],
  [
    LinkType.download,
    [['download', expect.objectContaining({ url: 'https://pocket.test/app', version: '2.0.0' })]],
  ],
])('an upgrade of the kind %o does %j', async (type, steps) => {
  host.provide('package_info', { get: () => ({ packageName: 'app.fenmo' }) })
  host.provide('mx_upgrade/channel', { 'upgrade:download': note('download') })
  const launched = { launch: note('launch', true), launchApp: note('launchApp', true) }
  host.provide(urlLauncherChannelName, { canLaunch: () => true, ...launched })
  const close = note('close') as () => void
  await runUpgradeAction({ downloadUrl: 'https://pocket.test/app', version: '2.0.0', close }, type)
  expect(done).toEqual(steps)
})

test.each([
  [{ s: 1, c: 50, t: 200 }, 0.25, ''],
  [{ s: 1, c: 10, t: 0 }, 1, ''],
  [{ s: 2 }, 1, ''],
  [{ s: -1 }, null, '用户取消下载'],
  [{ s: -2 }, null, '下载错误'],
  [{ s: -2, m: '空间不足' }, null, '空间不足'],
  [{ s: -3 }, 0.1, ''],
  [{ c: 50 }, 0.1, ''],
  ['done', 0.1, ''],
])('after the event %j a download shows %s %s', async (event, progress, problem) => {
  const { download } = upgradeManager()
  const tell = (event: unknown) => host.call('mx_upgrade/events', 'event', event)
  await tell({ s: 1, c: 1, t: 10 })
  await tell(event)
  expect(download.value).toEqual({ progress, problem })
})

test.each([
  [true, 0],
  [false, 1],
  [null, 1],
])('a page of the maker that answers %s opens the settings %i times', async (answer, times) => {
  const openSettings = vi.fn()
  host.provide(permissionsChannelName, { openSettings })
  host.provide('app.fenmo/commonChannel', { miAutoStartManager: () => answer })
  expect(await openXiaomiAutoStart()).toBe(false)
  expect(openSettings).toHaveBeenCalledTimes(times)
})
