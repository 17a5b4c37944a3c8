import { Observable } from '../../../core/Observable'
import { SharedScope } from '../../../core/SharedScope'
import type { FoundBills } from './unsavedImport'

/** A bill file, and what was found in it, on the way to the page that shows it. */
export interface ImportResultHolder {
  /** Picked on any of its pages; empty before there is one. */
  readonly filePath: Observable<string>
  found: FoundBills | null
  /** Another file has come meanwhile, and waits on the import page. */
  hasNextFile: boolean
}

export const importScope = new SharedScope<ImportResultHolder>('import', () => ({
  filePath: new Observable(''),
  found: null,
  hasNextFile: false,
}))
