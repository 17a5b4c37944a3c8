import { definePage, type FeaturePages } from '../../../core/router'
import { AutoRecordGuideViewModel } from './AutoRecordGuideViewModel'
import { AutoRecordSettingsPage } from './AutoRecordSettingsPage'
import { AutoSaveViewModel } from './AutoSaveViewModel'
import { IosShortcutGuidePage } from './IosShortcutGuidePage'

export const pages: FeaturePages = {
  '/bill/auto_record_setting': definePage({
    viewModel: () => new AutoSaveViewModel(),
    view: AutoRecordSettingsPage,
  }),
  '/bill/auto_record_setting/ios': definePage({
    viewModel: () => new AutoRecordGuideViewModel(),
    view: IosShortcutGuidePage,
  }),
}
