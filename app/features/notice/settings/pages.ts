import { jsonMapOf, readJsonBool } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { BookkeepingNotifyPage } from './BookkeepingNotifyPage'
import { DailyReminderVM } from './DailyReminderVM'
import { ActivityNotifyPage, VaultNotifyPage } from './NotifyKindPages'
import { NotifyPermissionGuidePage } from './NotifyPermissionGuidePage'
import { NotifyPermissionGuideVM } from './NotifyPermissionGuideVM'
import { NotifySettingsPage } from './NotifySettingsPage'
import { NotifySetVM } from './NotifySetVM'

export const pages: FeaturePages = {
  '/mine/notify_set/notifySet': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      return new NotifySetVM({
        autoEnablePush: readJsonBool(given, 'autoEnablePush'),
        autoEnableKeeping: readJsonBool(given, 'autoEnableKeeping'),
      })
    },
    view: NotifySettingsPage,
  }),
  '/mine/notify_set/vault': definePage({ viewModel: () => new NotifySetVM(), view: VaultNotifyPage }),
  '/mine/notify_set/act': definePage({ viewModel: () => new NotifySetVM(), view: ActivityNotifyPage }),
  '/mine/notify_set/keep': definePage({
    viewModel: () => new DailyReminderVM(),
    view: BookkeepingNotifyPage,
  }),
  '/mine/notify_set/notifySetIosGuide': definePage({
    viewModel: () => new NotifyPermissionGuideVM(),
    view: NotifyPermissionGuidePage,
  }),
}
