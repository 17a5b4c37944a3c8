import { BelongType, type BillFlowModel, FlowType } from '../../../shared/records/bill'
import { BudgetType } from '../../../shared/records/billChoices'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import { userService } from '../account/UserService'
import { openBillDetail } from '../bill/detail/openBillDetail'
import { AddEmojiEvent } from '../bill/events'
import { openDayTransactions } from '../bill/month/openDayTransactions'
import { billEmojiService } from '../bill/talk/BillEmojiService'
import { BubbleFrom } from '../bill/talk/BubbleFrom'
import { openPartnerMatch } from '../match/openPartnerMatch'
import type { HomeMainVM } from './HomeMainVM'
import { trackHomeClick } from './trackHomeClick'

/** The shown month day by day. */
export function openTransactions({ month }: HomeMainVM, type: FlowType): void {
  const given = month.loadState.value === 'done' ? { summary: month.monthSummary.value } : undefined
  void openDayTransactions(month.currentMonthDate, type, given)
}

/** From a figure or an icon. */
export function openMonth(home: HomeMainVM, place: string): void {
  trackHomeClick(place)
  openTransactions(home, FlowType.expense)
}

export function openCalendar(home: HomeMainVM): void {
  trackEvent('homepage_calendar_ck')
  openMonth(home, '日历')
}

/** From a month card that of its person, else one's own. */
export async function openBudget(home: HomeMainVM, card?: BelongType): Promise<void> {
  trackEvent('homepage_budget_ck')
  if (card) trackHomeClick('预算')
  const date = home.monthLabel.valueOrNull
  if (date === null) return
  const initialBudgetType = card === BelongType.other ? BudgetType.other : BudgetType.me
  await appRouter().push('/bill/month_budget', { date, initialBudgetType })
  home.reloadAfterBudget()
}

export function openSearch({ month }: HomeMainVM): void {
  trackEvent('homepage_search_ck')
  trackHomeClick('搜索账单')
  if (!userService().isMatched()) void openPartnerMatch('首页顶部搜索按钮')
  else void appRouter().push('/bill/search', { date: month.currentMonthDate })
}

export function openBill(item: BillFlowModel, date: string): void {
  trackHomeClick('账单')
  if (!userService().isMatched()) void openPartnerMatch('首页账单流水')
  else void openBillDetail({ date, item, source: '首页流水' })
}

/** The row sends what is picked, and shows it. */
export function pickEmojiFor({ id }: BillFlowModel, row: HTMLElement): void {
  if (id === 0) return
  void billEmojiService().showEmojiPopup({
    anchor: row,
    offset: -20,
    onPick: (emoji) => appEventBus().fireEvent(new AddEmojiEvent(false, emoji, id, BubbleFrom.home)),
  })
}

export function openLatestBillForCommentTask({ monthSummary }: HomeMainVM): void {
  const [day] = monthSummary.value.list ?? []
  const [item] = day?.list ?? []
  if (day && item) void openBillDetail({ date: day.date, item, source: '小助手评论任务' })
}
