import { jsonMapOf } from '../../../../shared/json'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType } from '../../../../shared/records/billChoices'
import { definePage, type FeaturePages } from '../../../core/router'
import { CalendarReportPage } from './CalendarReportPage'
import { CalendarReportTabs } from './CalendarReportTabs'

export const pages: FeaturePages = {
  '/report/calendar': definePage({
    viewModel({ extra }) {
      const { tab, flowType } = jsonMapOf(extra)
      return new CalendarReportTabs(
        CalenderType.members.find(({ position }) => position === tab) ?? CalenderType.month,
        FlowType.members.find((member) => member === flowType) ?? FlowType.expense,
      )
    },
    view: CalendarReportPage,
  }),
}
