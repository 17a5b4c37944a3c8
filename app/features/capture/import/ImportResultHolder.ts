import type { ImportSummaryModel } from '../../../../shared/records/billFile'
import { SharedScope } from '../../../core/SharedScope'

/** A bill file, and what was found in it, on the way to the page that shows it. */
export interface ImportResultHolder {
  /** Picked on any of its pages; empty before there is one. */
  filePath: string
  summary: ImportSummaryModel | null
  sourceName: string
  /** Another file has come meanwhile, and waits on the import page. */
  hasNextFile: boolean
}

export const importScope = new SharedScope<ImportResultHolder>('import', () => ({
  filePath: '',
  summary: null,
  sourceName: '',
  hasNextFile: false,
}))
