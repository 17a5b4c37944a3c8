import { formatDate, monthLabelPattern, parseDate } from '../../../shared/dates'
import { readJsonInt } from '../../../shared/json'
import { bookMonthOfDay } from '../../../shared/months'
import { formatPlaceholders } from '../../../shared/placeholders'
import { type BillFlowModel, MonthSummaryModel } from '../../../shared/records/bill'
import { PairDayStatusModel } from '../../../shared/records/journal'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { SavingsPlanListModel } from '../../../shared/records/plan'
import { amountText } from '../../core/amounts'
import { Observable } from '../../core/Observable'
import { commonStore } from '../../core/stores'
import { today } from '../../host/today'
import { ApiResponse } from '../../net/ApiResponse'
import { apiGet } from '../../net/apiRequest'
import { speak } from '../../ui/speak'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import type { BillChange } from '../bill/events'
import { BookFollower } from '../book/BookFollower'
import { bookMonthOfLabel, monthLabelOf } from '../book/bookMonths'
import { refreshHomeAppConfig } from '../category/categoryConfig'
import { storeTodayJournalStatus, todayPairDayStatus } from '../journal/journalStore'
import { HomeMonthChoice } from './HomeMonthChoice'
import { withBill, withoutBill } from './withBill'

const emptyMonth = () => MonthSummaryModel.fromJson({})
const noPlans = () => SavingsPlanListModel.fromJson({})

/** What the home page shows of the book: the bills and savings plans of the chosen month, and today's wallets. */
export class HomeMonth {
  readonly choice = new HomeMonthChoice(() => this.load())
  /** "2026年12月", the name of the figures; none before the first have come. */
  readonly monthLabel = new Observable<string | null>(null)
  readonly monthSummary = new Observable(emptyMonth())
  readonly savingsPlans = new Observable(noPlans())
  readonly dayStatus = new Observable(todayPairDayStatus())
  readonly bills = new BookFollower<MonthSummaryModel>({
    question: () => this.choice.month,
    ask: async (options) =>
      // Also with a mascot whose term is over. Without a partner there is no book yet.
      userService().getFriendInfo()
        ? apiGet('/api/flows', MonthSummaryModel, this.query, options)
        : new ApiResponse(200, emptyMonth(), ''),
    show: (month) => {
      this.monthLabel.value = this.choice.month
      this.monthSummary.value = month
    },
    forget: () => {
      this.monthSummary.value = emptyMonth()
      void this.choice.followNewestBill()
      void refreshHomeAppConfig()
    },
    // A message may lead to another month: see `isNews`.
    concerns: () => false,
    isDebounced: true,
  })
  readonly loadState = this.bills.loadState
  private readonly plans = new BookFollower<SavingsPlanListModel>({
    question: () => userService().getFriendInfo() && this.choice.month,
    ask: () => apiGet('/api/plan/profile', SavingsPlanListModel, this.query),
    show: (plans) => {
      this.savingsPlans.value = plans
    },
    forget: () => {
      this.savingsPlans.value = noPlans()
    },
    concerns: () => false,
    isDebounced: true,
  })
  readonly journal = new BookFollower<PairDayStatusModel>({
    // Along with the month. The live stream has mostly opened by then, and would have it loaded once more.
    question: () => userService().getFriendInfo() && this.choice.month && formatDate(new Date()),
    ask: () => apiGet(formatPlaceholders('/api/journal/%1', [formatDate(new Date())]), PairDayStatusModel),
    show: (status) => {
      this.dayStatus.value = status
      storeTodayJournalStatus(status)
    },
    forget: () => {
      this.dayStatus.value = todayPairDayStatus()
    },
    concerns: ({ type }) => type === TMMessageBodyType.journalChange,
    isDebounced: true,
  })

  /** The returned functions end it. */
  readonly follow = () => [
    this.bills.follow(),
    this.plans.follow(),
    this.journal.follow(),
    // A bill that was entered ahead may be the newest now.
    today.subscribe(() => this.choice.isPicked || void this.choice.followNewestBill()),
    this.choice.end,
  ]

  /** Loads all of it again; with `force` that of the newest bill. True when the bills have come. */
  async load({ force = false, isAsked = false } = {}): Promise<boolean> {
    // Another day may have begun.
    void this.journal.load()
    const hasCome = force || !this.choice.month ? await this.choice.followNewestBill() : null
    if (hasCome !== null) return hasCome
    void this.loadSavingsPlans()
    return this.bills.load({ isAsked })
  }

  loadSavingsPlans(): Promise<boolean> {
    return this.plans.load()
  }

  /** A bill was saved, changed or deleted here. Its month loads by itself; asked for once more, it would only come later. */
  followOwnChange({ saved, deletedId, isNew }: BillChange): void {
    const id = saved?.id ?? deletedId
    const wasExpected = isNew || this.isShown(id)
    if (id) this.showChanged(id, saved)
    if (saved && wasExpected) this.tellOtherMonth(saved)
    if (!this.choice.isPicked) void this.choice.followNewestBill()
  }

  /**
   * Whether a message is more than a word about a bill that shows, or an own deposit taken back. A month that was picked
   * makes room only for a new bill.
   */
  isNews(message: TMMessage): boolean {
    const { type, raw } = message
    if (this.choice.isPicked) return raw.isNew === true
    if (type === TMMessageBodyType.saveChange)
      return !userService().isCurrentUserId(readJsonInt(raw, 'userId'))
    const billId = message.bodyOf('billState')?.flow_id
    // 0 stands for several old ones.
    return billId !== 0 && !this.isShown(billId)
  }

  /** The partner has entered it, and others see it come into the list. */
  tellNewBill(message: TMMessage): void {
    const billId = message.raw.isNew === true && message.bodyOf('billState')?.flow_id
    const bills = this.monthSummary.value.list?.flatMap(({ list }) => list ?? [])
    const bill = bills?.find(({ id }) => id === billId)
    // What somebody tells the butler comes as a message too.
    if (bill && !userService().isCurrentUserId(bill.action_uid))
      speak(`Ta记了一笔新账单 ${bill.amount_type} ${amountText(bill.amount)}`)
  }

  /** The first day of the shown month. */
  get currentMonthDate(): string {
    return formatDate(parseDate(this.monthLabel.valueOrNull ?? '', monthLabelPattern) ?? new Date())
  }

  private isShown(billId: number | undefined): boolean {
    const days = this.monthSummary.value.list ?? []
    return days.some(({ list }) => list?.some(({ id }) => id === billId))
  }

  /** Whoever looks for a bill that was just saved would take it for lost. */
  private tellOtherMonth({ datetime }: BillFlowModel): void {
    const { year, month } = bookMonthOfDay(datetime, commonStore().startDay)
    if (monthLabelOf({ year, month }) === this.choice.month || !userService().getFriendInfo()) return
    showToast(`已记到${year === new Date().getFullYear() ? '' : `${year}年`}${month}月`)
  }

  /** At once, whatever the connection. */
  private showChanged(id: number, saved: BillFlowModel | null | undefined): void {
    const shown = this.monthLabel.valueOrNull
    // Another month that is on its way brings the bill along.
    if (this.loadState.value !== 'done' || shown !== this.choice.month || !userService().getFriendInfo())
      return
    const userId = userService().currentUserId()
    const isOfMonth = saved && this.choice.followSaved(saved)
    const before = shown === this.choice.month ? this.monthSummary.value : emptyMonth()
    const month = isOfMonth ? withBill(before, saved, userId) : withoutBill(before, id, userId)
    if (month !== before) this.bills.showSaved(month)
  }

  private get query() {
    return { ...bookMonthOfLabel(this.choice.month ?? '') }
  }
}
