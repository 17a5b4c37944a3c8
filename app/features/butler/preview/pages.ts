import { isJsonObject } from '../../../../shared/json'
import { type FlowChatThreadModel, PromotionType } from '../../../../shared/records/promotion'
import { definePage, type FeaturePages, type RouteState } from '../../../core/router'
import { AutoBillDetailPage } from './AutoBillDetailPage'
import { AutoBillDetailViewModel } from './AutoBillDetailViewModel'
import { AutoBillInputViewModel } from './AutoBillInputViewModel'
import { AutoChatPage } from './AutoChatPage'
import { AutoHomeScreenPage } from './AutoHomeScreenPage'
import { AutoImViewModel } from './AutoImViewModel'

/** Without a script the pages are empty. */
function threadOf({ extra }: RouteState): FlowChatThreadModel | undefined {
  const { config } = isJsonObject(extra) ? (extra as { config?: FlowChatThreadModel }) : {}
  return config && PromotionType.members.includes(config.type) ? config : undefined
}

export const pages: FeaturePages = {
  '/auto_home_screen': definePage({
    viewModel: () => new AutoBillInputViewModel(),
    view: AutoHomeScreenPage,
  }),
  '/auto_home_screen/im': definePage({
    viewModel: (state) => new AutoImViewModel(threadOf(state)),
    view: AutoChatPage,
  }),
  '/auto_home_screen/bill_detail': definePage({
    viewModel: (state) => new AutoBillDetailViewModel(threadOf(state)),
    view: AutoBillDetailPage,
  }),
}
