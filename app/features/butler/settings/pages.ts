import { isJsonObject } from '../../../../shared/json'
import { lenient } from '../../../../shared/record'
import { definePage, type FeaturePages } from '../../../core/router'
import { ButlerChatSettingsPage } from './ButlerChatSettingsPage'
import { ButlerChatSettingsViewModel } from './ButlerChatSettingsViewModel'
import { ButlerSettingsPage } from './ButlerSettingsPage'
import { ButlerSettingsViewModel } from './ButlerSettingsViewModel'

export const pages: FeaturePages = {
  '/butler/butler_setting_page': definePage({
    viewModel: ({ extra }) =>
      new ButlerSettingsViewModel(
        isJsonObject(extra) ? lenient.optionalInt.read(extra, 'initialCharId') : null,
      ),
    view: ButlerSettingsPage,
  }),
  '/butler/im_setting': definePage({
    viewModel: () => new ButlerChatSettingsViewModel(),
    view: ButlerChatSettingsPage,
  }),
}
