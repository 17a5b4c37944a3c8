import { expect, test } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../core/router'
import { ImportFileEvent, openImportWithFile } from './importFile'

test('a second shared file comes to the import page that is open, which is shown again', async () => {
  const page = { viewModel: () => new (class extends BaseViewModel {})(), view: () => null }
  setAppRouter(new AppRouter({ loadPage: () => page, redirect: () => null, onLoadFailed() {} }))
  const files: string[] = []
  appEventBus().subscribeEvent(ImportFileEvent, ({ filePath }) => files.push(filePath), 'test')
  await appRouter().go('/home')
  void openImportWithFile('/tmp/1.csv')
  for (const path of ['/import/select', '/web']) void appRouter().push(path)
  const open = () =>
    appRouter()
      .getSnapshot()
      .map(({ state }) => state.path)
  await expect.poll(open).toEqual(['/home', '/import', '/import/select', '/web'])
  await openImportWithFile('/tmp/2.csv')
  expect([open(), files]).toEqual([['/home', '/import'], ['/tmp/2.csv']])

  // Bills that are being checked stay.
  void appRouter().push('/import/import_result')
  await expect.poll(open).toEqual(['/home', '/import', '/import/import_result'])
  await openImportWithFile('/tmp/3.csv')
  expect([open().length, files.at(-1)]).toEqual([3, '/tmp/3.csv'])
})
