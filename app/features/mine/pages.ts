import { definePage, type FeaturePages } from '../../core/router'
import { CurrencySettingsPage } from './CurrencySettingsPage'
import { CurrencySettingViewModel } from './CurrencySettingViewModel'

export const pages: FeaturePages = {
  '/mine/currency': definePage({
    viewModel: () => new CurrencySettingViewModel(),
    view: CurrencySettingsPage,
  }),
}
