import { jsonMapOf, readJsonString } from '../../../../shared/json'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { definePage, type FeaturePages, type RouteState } from '../../../core/router'
import { BillImportPage } from './BillImportPage'
import { FileImportPage } from './FileImportPage'
import { importScope } from './ImportResultHolder'
import { ImportResultPage } from './ImportResultPage'
import { ImportResultViewModel } from './ImportResultViewModel'
import { ImportSelectViewModel } from './ImportSelectViewModel'
import { ImportShareGuidePage } from './ImportShareGuidePage'

class HelpViewModel extends BaseViewModel {
  readonly holder = this.share(importScope)
}

/** A file may have come from another app. */
const selection = ({ extra }: RouteState) =>
  new ImportSelectViewModel(readJsonString(jsonMapOf(extra), 'filePath'))

export const pages: FeaturePages = {
  '/import': definePage({ viewModel: selection, view: BillImportPage }),
  '/import/select': definePage({ viewModel: selection, view: FileImportPage }),
  '/import/help': definePage({ viewModel: () => new HelpViewModel(), view: ImportShareGuidePage }),
  '/import/import_result': definePage({
    viewModel: () => new ImportResultViewModel(),
    view: ImportResultPage,
  }),
}
