import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'

/** Another app has handed over a file while the import page was open. */
export class ImportFileEvent {
  constructor(readonly filePath: string) {}
}

/** Shows the file on the import page: on the one that is open, else on a new one. */
export async function openImportWithFile(filePath: string): Promise<void> {
  const router = appRouter()
  const isOpen = (path: string) => router.getSnapshot().some(({ state }) => state.path === path)
  const areBillsOpen = isOpen('/import/import_result')
  if (!areBillsOpen && !isOpen('/import')) return router.push('/import', { filePath })
  appEventBus().fireEvent(new ImportFileEvent(filePath))
  // Bills that somebody is still checking aren't thrown away: the page below their list takes the file.
  if (areBillsOpen) showToast('新文件已选好，处理完当前账单后即可导入')
  else router.returnTo('/import')
}
