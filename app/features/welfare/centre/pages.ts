import { jsonMapOf, readJsonString } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { CashPoolHistoryPage } from './CashPoolHistoryPage'
import { CashPoolHistoryViewModel } from './CashPoolHistoryViewModel'
import { NewWelfareCenterVM } from './NewWelfareCenterVM'
import { WelfareCenterPage } from './WelfareCenterPage'

export const pages: FeaturePages = {
  /** Takes {from}, where it was opened. */
  '/welfare_center': definePage({
    viewModel: ({ extra }) => new NewWelfareCenterVM(readJsonString(jsonMapOf(extra), 'from')),
    view: WelfareCenterPage,
  }),
  '/welfare_center/divided_bonus_history': definePage({
    viewModel: () => new CashPoolHistoryViewModel(),
    view: CashPoolHistoryPage,
  }),
}
