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
  const open = router.getSnapshot().map(({ state }) => state.path)
  if (!open.includes('/import')) {
    await router.push('/import', { filePath })
    return
  }
  appEventBus().fireEvent(new ImportFileEvent(filePath))
  // Bills that somebody is still checking aren't thrown away.
  if (open.includes('/import/import_result')) showToast('新文件已选好，处理完当前账单后即可导入')
  else while (router.top?.state.path !== '/import') router.pop()
}
