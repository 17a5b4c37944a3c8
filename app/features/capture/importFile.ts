import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'

/** Another app has handed over a file while the import page was open. */
export class ImportFileEvent {
  constructor(readonly filePath: string) {}
}

/** Shows the file on the import page: on the one that is open, else on a new one. */
export async function openImportWithFile(filePath: string): Promise<void> {
  const router = appRouter()
  if (!router.getSnapshot().some(({ state }) => state.path === '/import')) {
    await router.push('/import', { filePath })
    return
  }
  appEventBus().fireEvent(new ImportFileEvent(filePath))
  while (router.top?.state.path !== '/import') router.pop()
}
