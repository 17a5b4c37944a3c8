import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { formatDate, monthLabelPattern, parseDate } from '../../../shared/dates'
import { readJsonInt } from '../../../shared/json'
import { type BookMonth, bookMonthOfDay } from '../../../shared/months'
import { formatPlaceholders } from '../../../shared/placeholders'
import { BelongType, type BillFlowModel, FlowType, MonthSummaryModel } from '../../../shared/records/bill'
import { BudgetType } from '../../../shared/records/billChoices'
import type { AppTypesConfig } from '../../../shared/records/category'
import { PairDayStatusModel } from '../../../shared/records/journal'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { SavingsPlanListModel } from '../../../shared/records/plan'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Debouncer } from '../../core/Debouncer'
import { Observable, ValueNotifier } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { updateAppWidgets } from '../../host/appWidgets'
import { mxPush } from '../../host/push'
import { ApiResponse } from '../../net/ApiResponse'
import { apiGet } from '../../net/apiRequest'
import { replyOwner } from '../../net/NetHostAdapter'
import { Retry } from '../../net/Retry'
import { runWithDelayedLoading, whileLoading } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { refreshBookSettings, refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { matchedWhenAppKilledSetting } from '../account/UserStore'
import { loadLatestAsset } from '../asset/latestAsset'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { confirmDeleteBill } from '../bill/deleteBill'
import { openBillDetail } from '../bill/detail/billDetailArguments'
import {
  AddEmojiEvent,
  BillChangeEvent,
  BillDetailRefreshEvent,
  UpdateNewCommentsStatusEvent,
} from '../bill/events'
import { openDayTransactions } from '../bill/month/openDayTransactions'
import { billEmojiService } from '../bill/talk/BillEmojiService'
import { BubbleFrom } from '../bill/talk/BubbleFrom'
import { openCommentInput, postFlowComment } from '../bill/talk/flowComments'
import { BookFollower } from '../book/BookFollower'
import { thisBookMonth } from '../book/bookMonths'
import { ChangeCurrencyEvent } from '../book/events'
import { startMultipleBillQueue } from '../capture/ocrJobs'
import { readAppTypesConfig, refreshHomeAppConfig } from '../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../category/events'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { checkFeedbackReplyRemind } from '../feedback/replyRemind'
import { RefreshJournalsEvent } from '../journal/events'
import { clearJournalDraft, storeTodayJournalStatus, todayPairDayStatus } from '../journal/journalStore'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { forgetNotices, loadNotificationSummary } from '../notice/notificationStore'
import { syncNotifyOnFirstLaunch, syncNotifySwitchOnHome } from '../notice/notifySwitch'
import { initUpgradeCheck } from '../upgrade/UpgradeService'
import { BottomNavigatorType } from './BottomNavigatorType'
import { HomeMatchScopeVM } from './bottomCards/HomeMatchScopeVM'
import { HomeCards } from './cards/HomeCards'
import { FeatureEntriesVM } from './entries/FeatureEntriesVM'
import { HomeMonthBillRefreshEvent, HomeTabChangedEvent } from './events'
import { checkMatchRestored, rememberMascotReturn } from './matchReturn'
import { trackHomeClick } from './trackHomeClick'
import { withBill } from './withBill'

const name = 'homeTab'
const emptyMonth = () => MonthSummaryModel.fromJson({})
const noPlans = () => SavingsPlanListModel.fromJson({})
const loadingShownAfter = 1000
/** ms */
const pauseAfterBudget = 200

/** Who takes back an old one stays in its month. */
const isOwnDeposit = ({ type, raw }: TMMessage) =>
  type === TMMessageBodyType.saveChange && userService().isCurrentUserId(readJsonInt(raw, 'userId'))

/** The month that the home page shows. It follows what this phone, the partner's and the server change. */
export class HomeMainVM extends BaseViewModel {
  readonly monthSummary = new Observable(emptyMonth())
  /** What the savings plans ask of that month. */
  readonly savingsPlans = new Observable(noPlans())
  /** How both wallets are today. */
  readonly dayStatus = new Observable(todayPairDayStatus())
  /** "2026年12月"; none until it is known. */
  readonly monthLabel = new Observable<string | null>(null)
  readonly config = new Observable<AppTypesConfig | null>(readAppTypesConfig())
  /** Whose bills are listed. */
  readonly overviewBelongType = new ValueNotifier<BelongType>(BelongType.all)
  readonly cards = new HomeCards()
  readonly matchScope = new HomeMatchScopeVM()
  /** Everything that the start begins has begun. */
  readonly isStarted = new Observable(false)
  readonly entries = new FeatureEntriesVM()
  private readonly month = new BookFollower<MonthSummaryModel>({
    question: () => this.wantedMonth && formatDate(this.wantedMonth, monthLabelPattern),
    ask: (options) => this.askForMonth(options),
    show: (month) => this.showMonth(month),
    forget: () => {
      this.forgetMonth()
      void this.reloadHomeMonth({ force: true })
      void refreshHomeAppConfig()
    },
    // They may lead to another month.
    concerns: () => false,
    isDebounced: true,
  })
  readonly loadState = this.month.loadState
  private readonly journal = new BookFollower<PairDayStatusModel>({
    question: () => userService().getFriendInfo() && formatDate(new Date()),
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
  /** The month that is asked for. Its name stands above the figures once they are its own. */
  private wantedMonth: Date | null = null
  /** By hand. Until then the home shows the month of the newest bill, or the first one of a new month would hide. */
  private isMonthPicked = false
  private readonly plansRetry = new Retry(() => this.month.load())
  /** Without an answer the home shows the present month, which may not be that of the newest bill. */
  private readonly latestRetry = new Retry(() => this.isMonthPicked || this.reloadHomeMonth({ force: true }))
  /** Counts what chose a month, so that an older answer doesn't choose it again. */
  private monthChoices = 0
  /** Ends when the first month has come, or failed to. */
  firstLoad: Promise<boolean> | null = null
  private readonly news = new Debouncer()

  override initViewModel(): void {
    void syncNotifyOnFirstLaunch()
    this.followBook()
    this.entries.initViewModel()
    this.keep(() => this.entries.disposeViewModel())
    void runWithDelayedLoading(loadingShownAfter, () => this.firstLoad ?? Promise.resolve(false))
    this.keep(
      appLifecycleTracker().addLifecycleListener(checkMatchRestored),
      matchedWhenAppKilledSetting().notifier.subscribe(checkMatchRestored),
    )
    mxPush().clearAppBadge()
    void mxPush().checkOfflinePushJump()
    void initUpgradeCheck()
    void startMultipleBillQueue()
    this.isStarted.value = true
    void loadLatestAsset()
    this.matchScope.initViewModel()
    this.keep(() => this.matchScope.disposeViewModel())
  }

  /** What nobody waits for. */
  loadRest(): void {
    void checkFeedbackReplyRemind()
    void billEmojiService().fetchReactionEmojis()
  }

  /** Begins with the month and what changes it; the start does so before the page opens. */
  followBook(): void {
    if (this.firstLoad) return
    imService().resetChatCachesOnce()
    this.cards.updateCardScopeOptions()
    this.cards.applyGoalAnswerScope()
    this.watchObservables([
      this.monthSummary,
      this.savingsPlans,
      this.dayStatus,
      this.monthLabel,
      this.loadState,
      this.config,
      this.isStarted,
    ])
    this.keep(this.month.follow(), this.journal.follow())
    this.firstLoad = this.reloadHomeMonth()
    this.followEvents()
    this.keep(
      imService().addMessageHandler((message) => this.onHomeMessage(message), name),
      this.news.cancelDebounce,
      () => this.latestRetry.stop(),
      () => this.plansRetry.stop(),
    )
    void refreshHomeAppConfig()
    this.catchUp()
  }

  get isMonthEmpty(): boolean {
    return !this.monthSummary.value.list?.length
  }

  /** Loads the month again; with `force` that of the newest bill. True when it came. */
  async reloadHomeMonth({ force = false, isAsked = false } = {}): Promise<boolean> {
    // Another day may have begun.
    void this.journal.load()
    if (force || !this.wantedMonth) await this.chooseLatestMonth()
    return this.month.load({ isAsked })
  }

  /** The home screen of the phone shows the book too. */
  reloadHomeMonthAndWidgets(options = {}): Promise<boolean> {
    updateAppWidgets()
    return this.reloadHomeMonth(options)
  }

  /** At once: what changed is under the eyes. */
  reloadMonthSummaryOnly(): Promise<boolean> {
    this.matchScope.remindCard.reloadBill()
    return this.month.load({ now: true })
  }

  fetchDayJournal(): Promise<boolean> {
    return this.journal.load({ now: true })
  }

  async pickHomeMonth(): Promise<void> {
    const shown = this.monthLabel.valueOrNull
    if (shown === null) return
    const { showMonthPicker } = await import('../../ui/pickers/DateWheelPicker')
    await showMonthPicker({ initialText: shown, onPicked: (date) => void this.onMonthPicked(date) })
  }

  async onMonthPicked(date: Date): Promise<void> {
    const [shown, wasPicked] = [this.wantedMonth, this.isMonthPicked]
    this.wantMonth(date)
    this.isMonthPicked = true
    this.overviewBelongType.value = BelongType.all
    const isLoaded = await whileLoading(() => this.reloadHomeMonth({ isAsked: true }))
    // Without a server one that was kept may show.
    const isShown = this.monthLabel.valueOrNull === formatDate(date, monthLabelPattern)
    if (isLoaded || isShown || this.wantedMonth !== date) return
    this.wantMonth(shown)
    this.isMonthPicked = wasPicked
  }

  /** The month day by day. */
  openTransactions(type: FlowType): void {
    const given = this.loadState.value === 'done' ? { summary: this.monthSummary.value } : undefined
    void openDayTransactions(this.currentMonthDate, type, given)
  }

  /** From a figure or an icon. */
  openMonth(place: string): void {
    trackHomeClick(place)
    this.openTransactions(FlowType.expense)
  }

  openCalendar(): void {
    trackEvent('homepage_calendar_ck')
    this.openMonth('日历')
  }

  /** From a month card: that of its person. */
  openBudget(): Promise<void> {
    trackHomeClick('预算')
    const isPartners = this.cards.cardScope.value === BelongType.other
    return this.openMonthBudget({ initialBudgetType: isPartners ? BudgetType.other : BudgetType.me })
  }

  async openMonthBudget(more = {}): Promise<void> {
    trackEvent('homepage_budget_ck')
    const date = this.monthLabel.valueOrNull
    if (date === null) return
    await appRouter().push('/bill/month_budget', { date, ...more })
    setTimeout(() => void this.reloadHomeMonthAndWidgets(), pauseAfterBudget)
  }

  openSearch(): void {
    trackEvent('homepage_search_ck')
    trackHomeClick('搜索账单')
    if (!userService().isMatched()) void openPartnerMatch('首页顶部搜索按钮')
    else void appRouter().push('/bill/search', { date: this.currentMonthDate })
  }

  openBill(bill: BillFlowModel, date: string): void {
    trackHomeClick('账单')
    if (!userService().isMatched()) void openPartnerMatch('首页账单流水')
    else void openBillDetail({ date, item: bill, source: '首页流水' })
  }

  private openLatestBillForCommentTask(): void {
    const [day] = this.monthSummary.value.list ?? []
    const [bill] = day?.list ?? []
    if (day && bill) void openBillDetail({ date: day.date, item: bill, source: '小助手评论任务' })
    else showToast('这个月还没有账单，先记一笔吧~')
  }

  /** The row sends what is picked, and shows it. */
  pickEmojiFor({ id }: BillFlowModel, row: HTMLElement): void {
    void billEmojiService().showEmojiPopup({
      anchor: row,
      offset: -20,
      onPick: (emoji) => appEventBus().fireEvent(new AddEmojiEvent(emoji, id, BubbleFrom.home)),
    })
  }

  openFlowCommentInput(bill: BillFlowModel, row: HTMLElement, scroller: HTMLElement | null): void {
    const send = async (text: string) => {
      if (await postFlowComment(bill.id, text, BubbleFrom.home.value)) await this.reloadHomeMonthAndWidgets()
    }
    openCommentInput(bill, send, scroller ? { row, scroller } : undefined)
  }

  deleteBill(bill: BillFlowModel): Promise<void> {
    return confirmDeleteBill(bill)
  }

  /** The first day of the shown month. */
  private get currentMonthDate(): string {
    return formatDate(parseDate(this.monthLabel.valueOrNull ?? '', monthLabelPattern) ?? new Date())
  }

  private followEvents(): void {
    const redraw = () => this.safeNotifyListeners()
    const showPeople = () => {
      this.cards.updateCardScopeOptions()
      redraw()
    }
    const bus = appEventBus()
    this.keep(
      bus.subscribeEvent(
        MatchStateEvent,
        ({ matched }) => void this.applyMatchState(matched),
        `${name}Match`,
      ),
      bus.subscribeEvent(
        BillChangeEvent,
        ({ change }) => void this.followOwnChange(change.saved),
        `${name}BillChange`,
      ),
      bus.subscribeEvent(UserInfoChangedEvent, redraw, `${name}UserState`),
      bus.subscribeEvent(UserProfileRefreshedEvent, showPeople, `${name}RefreshUserInfo`),
      bus.subscribeEvent(ChangeCurrencyEvent, redraw, `${name}ChangeCurrencyEvent`),
      bus.subscribeEvent(
        HomeTabChangedEvent,
        ({ tab }) => {
          if (tab === BottomNavigatorType.chart) void completeAssistantDailyTask(AssistantDailyTasks.lookForm)
        },
        `${name}HomeTabChangedEvent`,
      ),
      bus.subscribeEvent(
        RefreshJournalsEvent,
        () => void this.fetchDayJournal(),
        `${name}RefreshJournalsEvent`,
      ),
      bus.subscribeEvent(
        HomeMonthBillRefreshEvent,
        () => void this.reloadMonthSummaryOnly(),
        `${name}HomeMonthBillRefreshEvent`,
      ),
      bus.subscribeEvent(
        BillDetailRefreshEvent,
        () => this.openLatestBillForCommentTask(),
        `${name}BillDetail`,
      ),
      bus.subscribeEvent(
        UpdateNewCommentsStatusEvent,
        () => void loadNotificationSummary(),
        `${name}UpdateNewCommentsStatusEvent`,
      ),
      bus.subscribeEvent(LiveStreamOpenedEvent, () => this.catchUp(), `${name}LiveStreamOpenedEvent`),
      bus.subscribeEvent(
        HomeAppConfigDidChangedEvent,
        () => {
          this.config.value = readAppTypesConfig()
        },
        `${name}HomeAppConfigDidChangedEvent`,
      ),
    )
  }

  /** The shown month loads by itself; asked for once more, it would only come later. */
  private async followOwnChange(saved: BillFlowModel | null = null): Promise<void> {
    if (saved) this.showSaved(saved)
    updateAppWidgets()
    if (this.isMonthPicked) return
    const shown = this.wantedMonth?.getTime()
    await this.chooseLatestMonth()
    if (this.wantedMonth?.getTime() !== shown) void this.month.load()
  }

  /** At once, whatever the connection. The first bill of a new month brings that month, as the next start will. */
  private showSaved(bill: BillFlowModel): void {
    if (this.loadState.value !== 'done' || !userService().getFriendInfo()) return
    const { year, month } = bookMonthOfDay(bill.datetime, commonStore().startDay)
    const monthOfBill = new Date(year, month - 1)
    const shown = parseDate(this.monthLabel.valueOrNull ?? '', monthLabelPattern) ?? monthOfBill
    const isNewMonth = !this.isMonthPicked && monthOfBill > shown && bill.datetime <= formatDate(new Date())
    if (isNewMonth) this.wantMonth(monthOfBill)
    else if (monthOfBill.getTime() !== shown.getTime()) return
    const others = isNewMonth ? emptyMonth() : this.monthSummary.value
    this.month.showSaved(withBill(others, bill, userService().currentUserId()))
  }

  private async onHomeMessage(message: TMMessage): Promise<void> {
    const { type } = message
    const { saveChange, billState, journalChange, match, autoMatch, appConfigChange, notification } =
      TMMessageBodyType
    if (type === saveChange || type === billState || type === journalChange)
      void this.reloadHomeMonthAndWidgets({
        force: !isOwnDeposit(message) && !this.isShown(message.bodyOf('billState')?.flow_id),
      })
    if (type === match || type === autoMatch) await this.applyMatchState(true)
    if (type === autoMatch) rememberMascotReturn()
    if (type === notification) await Promise.all([refreshBookSettings(), loadNotificationSummary()])
    if (type === appConfigChange) await refreshHomeAppConfig()
  }

  /** A partner who comments on a bill mustn't take the other one's eyes off it; 0 stands for several old ones. */
  private isShown(billId: number | undefined): boolean {
    const days = this.monthSummary.value.list ?? []
    return billId === 0 || days.some(({ list }) => list?.some(({ id }) => id === billId))
  }

  private async applyMatchState(matched: boolean): Promise<void> {
    if (matched) {
      void syncNotifySwitchOnHome()
      dismissOverlay('matchDialog')
      // An empty month is that of nobody; one with bills has come already and stays.
      if (this.isMonthEmpty) this.loadState.value = 'loading'
      await refreshUserProfile()
      void this.reloadHomeMonthAndWidgets({ force: true })
    } else {
      this.forgetMonth()
      forgetNotices()
      clearJournalDraft()
    }
    void loadNotificationSummary()
    this.cards.updateCardScopeOptions()
  }

  private wantMonth(month: Date | null): void {
    this.monthChoices += 1
    this.wantedMonth = month
  }

  private async chooseLatestMonth(): Promise<void> {
    this.isMonthPicked = false
    this.monthChoices += 1
    const asked = this.monthChoices
    const reply = await apiGet('/api/flows/latest')
    if (!this.disposed) this.latestRetry.heed(reply)
    const latest = reply.dataOnSuccess
    const { year, month } = latest
      ? { year: readJsonInt(latest, 'year'), month: readJsonInt(latest, 'month') }
      : thisBookMonth()
    if (asked === this.monthChoices) this.wantedMonth = new Date(year, month - 1)
  }

  private async askForMonth(options: { isAsked: boolean }): Promise<ApiResponse<MonthSummaryModel>> {
    // Also with a mascot whose term is over.
    if (userService().getFriendInfo()) {
      const month = this.wantedMonth ?? new Date()
      const query = { year: month.getFullYear(), month: month.getMonth() + 1 }
      void this.loadSavingsPlans(query)
      return apiGet('/api/flows', MonthSummaryModel, query, options)
    }
    // Without a partner there is no book yet.
    clearJournalDraft()
    return new ApiResponse(200, emptyMonth(), '')
  }

  private async loadSavingsPlans(month: BookMonth): Promise<void> {
    const wanted = () => `${replyOwner()} ${this.wantedMonth?.getTime()}`
    const asked = wanted()
    const reply = await apiGet('/api/plan/profile', SavingsPlanListModel, { ...month })
    if (this.disposed || asked !== wanted()) return
    this.plansRetry.heed(reply)
    if (reply.dataOnSuccess) this.savingsPlans.value = reply.dataOnSuccess
  }

  /** Name and figures change together. */
  private showMonth(month: MonthSummaryModel): void {
    this.monthLabel.value = formatDate(this.wantedMonth ?? new Date(), monthLabelPattern)
    this.monthSummary.value = month
  }

  private forgetMonth(): void {
    this.monthSummary.value = emptyMonth()
    this.savingsPlans.value = noPlans()
    this.loadState.value = 'loading'
  }

  /** Once for the start and the live stream, which opens along with it. */
  private catchUp(): void {
    this.news.debounce(() => {
      void refreshBookSettings()
      void loadNotificationSummary()
    })
  }
}
