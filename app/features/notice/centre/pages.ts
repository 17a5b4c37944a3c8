import { definePage, type FeaturePages } from '../../../core/router'
import { HomeNotificationPage } from './HomeNotificationPage'
import { HomeNotificationVM } from './HomeNotificationVM'

export const pages: FeaturePages = {
  '/home/notification': definePage({ viewModel: () => new HomeNotificationVM(), view: HomeNotificationPage }),
}
