import type { ImportSummaryModel } from '../../../../shared/records/billFile'
import { SharedScope } from '../../../core/SharedScope'

/** What was found in a file, on its way to the page that shows it. */
export interface ImportResultHolder {
  summary: ImportSummaryModel | null
  sourceName: string
  /** Another file has come meanwhile, and waits on the import page. */
  hasNextFile: boolean
}

export const importScope = new SharedScope<ImportResultHolder>('import', () => ({
  summary: null,
  sourceName: '',
  hasNextFile: false,
}))
