import { jsonMapOf, readJsonString } from '../../../../shared/json'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType } from '../../../../shared/records/billChoices'
import { definePage, type FeaturePages } from '../../../core/router'
import { CalendarReportPage } from './CalendarReportPage'
import { CalendarReportTabs } from './CalendarReportTabs'

export const pages: FeaturePages = {
  '/report/calendar': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      const { tab, flowType } = given
      return new CalendarReportTabs(
        CalenderType.members.find(({ position }) => position === tab) ?? CalenderType.month,
        FlowType.members.find((member) => member === flowType) ?? FlowType.expense,
        readJsonString(given, 'start') || undefined,
      )
    },
    view: CalendarReportPage,
  }),
}
