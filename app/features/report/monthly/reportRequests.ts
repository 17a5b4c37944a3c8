import {
  type MonthlyReportModel,
  monthlyReportFor,
  type ReportActionModel,
} from '../../../../shared/records/monthlyReport'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import type { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter, topRoutePage } from '../../../core/router'
import { single } from '../../../core/single'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { RequestIds } from '../../../net/RequestIds'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BottomNavigatorType } from '../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../home/events'
import { pushRoute } from '../../home/navigation'
import { showFewBillsDialog } from './FewBillsDialog'
import { tooFewBills } from './reportAnalysis'

interface ReportMonth {
  year: number
  month: number
}

/** Reports that the server may be making: an answer was lost. Asked for again, they are the same. */
const requestIds = single(() => new RequestIds())

/** Has the report of a month made. `afterwards` runs before the loading view goes. */
export async function createMonthlyReport(
  { year, month }: ReportMonth,
  afterwards?: () => Promise<unknown>,
): Promise<void> {
  const name = `${year}-${month}`
  const requestId = requestIds().idFor(name)
  const { code } = await whileLoading(async () => {
    const reply = await apiPost('/api/report/month', { year, month }, null, { requestId })
    if (reply.isAnswered) requestIds().noteAnswer(name)
    if (reply.isSuccess) await afterwards?.()
    return reply
  })
  if (code === tooFewBills) await showFewBillsDialog()
}

const failedPageStays = 200

/** The report of a month for the page that shows it; that page closes when there is none. */
export async function fetchMonthlyReport(
  page: BaseViewModel,
  year: number,
  month: number,
): Promise<MonthlyReportModel | null> {
  const reader = monthlyReportFor(userService().currentUserId())
  const reply = await apiGet('/api/report/month', reader, { year, month }, { isAsked: true })
  if (!reply.dataOnSuccess) setTimeout(() => appRouter().popPageOf(page), failedPageStays)
  return reply.dataOnSuccess
}

/** Closes the page on top once the server makes the report anew. */
export async function confirmReportUpdate(report: MonthlyReportModel): Promise<void> {
  const page = topRoutePage()
  const isConfirmed = await showCustomMessageDialog({
    title: '确定更新报告？',
    content: '更新报告需要一定时间，并且这段时间内无法查看更新前的报告',
    confirmText: '确定',
    buttons: 'both',
  })
  if (isConfirmed && (await requestReportUpdate(report)) && page) appRouter().popPageOf(page)
}

async function requestReportUpdate({ id, year, month }: MonthlyReportModel): Promise<boolean> {
  const { isSuccess } = await apiPut(`/api/report/month/${id}`, { id, year, month })
  if (isSuccess) showToast('报告正在更新中，请稍后～')
  return isSuccess
}

/** Leads to where something can be done about what the report says. */
export async function openReportAction({ button, route }: ReportActionModel): Promise<void> {
  trackEvent('ai_report_ck', { button })
  if (route !== '/home' && !route.startsWith('/home?index')) return pushRoute(route)
  await appRouter().go('/home')
  const index = Number(new URLSearchParams(route.split('?')[1]).get('index'))
  const tab = BottomNavigatorType.members[index]
  if (tab && tab !== BottomNavigatorType.home) appEventBus().fireEvent(new SwitchHomeTabEvent(tab))
}
