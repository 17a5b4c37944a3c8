import { definePage, type FeaturePages } from '../../../core/router'
import { MonthOverviewPage } from './MonthOverviewPage'
import { MonthOverviewViewModel } from './MonthOverviewViewModel'
import { PlanningSettingsPage } from './PlanningSettingsPage'
import { PlanningSettingsViewModel } from './PlanningSettingsViewModel'

export const pages: FeaturePages = {
  '/bill/month_detail': definePage({
    viewModel: ({ extra }) => new MonthOverviewViewModel(extra),
    view: MonthOverviewPage,
  }),
  '/bill/target_setting': definePage({
    viewModel: ({ extra }) => new PlanningSettingsViewModel(extra),
    view: PlanningSettingsPage,
  }),
}
