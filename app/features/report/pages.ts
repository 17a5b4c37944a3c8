import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { jsonMapOf, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { CategoryReportPage } from './category/CategoryReportPage'
import { CategoryReportViewModel } from './category/CategoryReportViewModel'
import { ReportFormHomeViewModel } from './period/ReportFormHomeViewModel'
import { ReportHomePage } from './period/ReportHomePage'

export const pages: FeaturePages = {
  '/report': definePage({
    viewModel() {
      void completeAssistantDailyTask(AssistantDailyTasks.lookForm)
      return new ReportFormHomeViewModel()
    },
    view: ReportHomePage,
  }),
  '/reportDetails': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      return new CategoryReportViewModel({
        typeName: readJsonString(given, 'typeName'),
        selectedTime: readJsonString(given, 'selectedTime'),
        calendarType: readJsonString(given, 'calendarType'),
        billType: readJsonString(given, 'billType'),
        flowType: readJsonString(given, 'flowType'),
        icon: 'icon' in given ? readJsonString(given, 'icon') : undefined,
      })
    },
    view: CategoryReportPage,
  }),
}
