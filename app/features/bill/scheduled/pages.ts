import { definePage, type FeaturePages } from '../../../core/router'
import { ScheduledBillEditPage } from './ScheduledBillEditPage'
import { ScheduledBillEditViewModel } from './ScheduledBillEditViewModel'
import { ScheduledBillListPage } from './ScheduledBillListPage'
import { ScheduledBillListViewModel } from './ScheduledBillListViewModel'

export const pages: FeaturePages = {
  '/timer_bill': definePage({
    viewModel: () => new ScheduledBillListViewModel(),
    view: ScheduledBillListPage,
  }),
  '/timer_bill/edit': definePage({
    viewModel: ({ extra }) => new ScheduledBillEditViewModel(typeof extra === 'number' ? extra : null),
    view: ScheduledBillEditPage,
  }),
}
