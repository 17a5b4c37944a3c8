import { jsonMapOf, readJsonString } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { MultipleBillViewModel } from './MultipleBillViewModel'
import { OcrResultPage } from './OcrResultPage'
import { OcrResultViewModel } from './OcrResultViewModel'
import { ScreenshotUploadPage } from './ScreenshotUploadPage'

export const pages: FeaturePages = {
  '/home/multiple': definePage({
    viewModel: ({ extra }) => new MultipleBillViewModel(readJsonString(jsonMapOf(extra), 'from')),
    view: ScreenshotUploadPage,
  }),
  '/home/multiple/multiple_result': definePage({
    viewModel: () => new OcrResultViewModel(),
    view: OcrResultPage,
  }),
}
