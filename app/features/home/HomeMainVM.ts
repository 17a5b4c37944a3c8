import { formatDate, monthLabelPattern, parseDate } from '../../../shared/dates'
import { readJsonInt } from '../../../shared/json'
import { BelongType, type BillFlowModel, FlowType, MonthSummaryModel } from '../../../shared/records/bill'
import type { AppTypesConfig } from '../../../shared/records/category'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Debouncer } from '../../core/Debouncer'
import { Observable, ValueNotifier } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { apiGet } from '../../net/apiRequest'
import { dismissLoadingDialog, showLoadingDialog, whileLoading } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { showMonthPicker } from '../../ui/pickers/DateWheelPicker'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { fetchCurrency, fetchStartDay, refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { loadLatestAsset } from '../asset/latestAsset'
import { confirmDeleteBill } from '../bill/deleteBill'
import { openBillDetail } from '../bill/detail/billDetailArguments'
import { AddEmojiEvent, BillChangeEvent, UpdateNewCommentsStatusEvent } from '../bill/events'
import { openDayTransactions } from '../bill/month/openDayTransactions'
import { billEmojiService } from '../bill/talk/BillEmojiService'
import { BubbleFrom } from '../bill/talk/BubbleFrom'
import { openCommentInput, postFlowComment } from '../bill/talk/flowComments'
import { readAppTypesConfig, refreshHomeAppConfig } from '../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../category/events'
import { clearAllChatHistory } from '../chat/chatHistory'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { clearJournalDraft } from '../journal/journalDraft'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { ChangeCurrencyEvent, fireDataRefreshEvents } from '../mine/events'
import { loadNotificationSummary } from '../notice/notificationStore'
import { syncNotifySwitchOnHome } from '../notice/notifySwitch'
import { HomeMonthBillRefreshEvent } from './events'
import { rememberMascotReturn, tellMascotReturn } from './mascotReturn'
import { trackHomeClick } from './trackHomeClick'

const name = 'homeTab'
const emptyMonth = () => MonthSummaryModel.fromJson({})
const loadingShownAfter = 1000

/** The month that the home page shows. It follows what this phone, the partner's and the server change. */
export class HomeMainVM extends BaseViewModel {
  readonly monthSummary = new Observable(emptyMonth())
  /** "2026年12月"; none until it is known. */
  readonly monthLabel = new Observable<string | null>(null)
  /** An empty month is only called empty once it has been loaded. */
  readonly loadState = new Observable<'loading' | 'done' | 'error'>('loading')
  readonly config = new Observable<AppTypesConfig | null>(readAppTypesConfig())
  /** Whose bills are listed. */
  readonly overviewBelongType = new ValueNotifier<BelongType>(BelongType.all)
  /** Whose figures the card shows, and whose there are. */
  readonly cardScope = new ValueNotifier<BelongType>(BelongType.all)
  readonly cardScopeOptions = new ValueNotifier<BelongType[]>([])
  private readonly monthDebouncer = new Debouncer()
  private waiting: ((isLoaded: boolean) => void)[] = []
  /** The month that is asked for. Its name stands above the figures once they are its own. */
  private wantedMonth: Date | null = null
  /** Counts what chose a month, so that an older answer doesn't choose it again. */
  private monthChoices = 0
  private hasFreshConfig = false

  override initViewModel(): void {
    this.watchObservables([this.monthSummary, this.monthLabel, this.loadState, this.config])
    this.keep(this.monthDebouncer.cancelDebounce)
    void this.reloadHomeMonth()
    this.followEvents()
    this.keep(imService().addMessageHandler((message) => this.onHomeMessage(message), name))
    this.keep(appLifecycleTracker().state.subscribe(tellMascotReturn))
    tellMascotReturn()
    void fetchCurrency().then(this.safeNotifyListeners)
    void fetchStartDay()
    void loadLatestAsset()
    void loadNotificationSummary()
    this.updateCardScopeOptions()
  }

  get isMonthEmpty(): boolean {
    return !this.monthSummary.value.list?.length
  }

  /** Loads the month again; with `force` that of the newest bill. True when it came. */
  async reloadHomeMonth({ force = false } = {}): Promise<boolean> {
    if (force || !this.wantedMonth) await this.chooseLatestMonth()
    return new Promise((done) => {
      this.waiting.push(done)
      this.monthDebouncer.debounce(async () => {
        const waiting = this.waiting.splice(0)
        const load = () => this.loadHomeData()
        const isFirst = this.loadState.value === 'loading'
        const isLoaded = await (isFirst ? runWithDelayedLoading(loadingShownAfter, load) : load())
        for (const end of waiting) end(isLoaded)
      })
    })
  }

  async pickHomeMonth(): Promise<void> {
    const shown = this.monthLabel.valueOrNull
    if (shown === null) return
    await showMonthPicker({ initialText: shown, onPicked: (date) => void this.onMonthPicked(date) })
  }

  async onMonthPicked(date: Date): Promise<void> {
    const shown = this.wantedMonth
    this.wantMonth(date)
    this.overviewBelongType.value = BelongType.all
    const isLoaded = await whileLoading(() => this.reloadHomeMonth())
    if (!isLoaded && this.wantedMonth === date) this.wantMonth(shown)
  }

  /** From a figure or an icon: the expenses of the month day by day. */
  openMonth(place: string): void {
    trackHomeClick(place)
    void openDayTransactions(this.currentMonthDate, FlowType.expense)
  }

  openCalendar(): void {
    trackEvent('homepage_calendar_ck')
    this.openMonth('日历')
  }

  openSearch(): void {
    trackEvent('homepage_search_ck')
    trackHomeClick('搜索账单')
    if (!userService().isMatched()) void openPartnerMatch('首页顶部搜索按钮')
    else void appRouter().push('/bill/search', { date: this.currentMonthDate })
  }

  /** The left arrow goes to the previous card, the right one to the next. */
  stepCardScope(previous: boolean): void {
    const options = this.cardScopeOptions.value
    const index = options.indexOf(this.cardScope.value) + (previous ? -1 : 1)
    const next = options.at(index % options.length)
    if (next) this.cardScope.value = next
  }

  openBill(bill: BillFlowModel, date: string): void {
    trackHomeClick('账单')
    if (!userService().isMatched()) void openPartnerMatch('首页账单流水')
    else void openBillDetail({ date, item: bill, source: '首页流水' })
  }

  /** The row sends what is picked, and shows it. */
  pickEmojiFor({ id }: BillFlowModel, row: HTMLElement): void {
    void billEmojiService().showEmojiPopup({
      anchor: row,
      offset: -20,
      onPick: (emoji) => appEventBus().fireEvent(new AddEmojiEvent(emoji, id, BubbleFrom.home)),
    })
  }

  openFlowCommentInput({ id }: BillFlowModel, row: HTMLElement, scroller: HTMLElement | null): void {
    const send = async (text: string) => {
      if (await postFlowComment(id, text, BubbleFrom.home.value)) await this.reloadHomeMonth()
    }
    openCommentInput(send, scroller ? { row, scroller } : undefined)
  }

  deleteBill(bill: BillFlowModel): Promise<void> {
    return confirmDeleteBill(bill, () => void this.reloadHomeMonth())
  }

  /** The first day of the shown month. */
  private get currentMonthDate(): string {
    return formatDate(parseDate(this.monthLabel.valueOrNull ?? '', monthLabelPattern) ?? new Date())
  }

  private followEvents(): void {
    const reload = () => void this.reloadHomeMonth()
    const catchUp = () => {
      reload()
      void loadNotificationSummary()
    }
    const redraw = () => this.safeNotifyListeners()
    const showPeople = () => {
      this.updateCardScopeOptions()
      redraw()
    }
    const bus = appEventBus()
    this.keep(
      bus.subscribeEvent(
        MatchStateEvent,
        ({ matched }) => void this.applyMatchState(matched),
        `${name}Match`,
      ),
      bus.subscribeEvent(BillChangeEvent, reload, `${name}BillChange`),
      bus.subscribeEvent(UserInfoChangedEvent, redraw, `${name}UserState`),
      bus.subscribeEvent(UserProfileRefreshedEvent, showPeople, `${name}RefreshUserInfo`),
      bus.subscribeEvent(ChangeCurrencyEvent, redraw, `${name}ChangeCurrencyEvent`),
      bus.subscribeEvent(HomeMonthBillRefreshEvent, reload, `${name}HomeMonthBillRefreshEvent`),
      bus.subscribeEvent(
        UpdateNewCommentsStatusEvent,
        () => void loadNotificationSummary(),
        `${name}UpdateNewCommentsStatusEvent`,
      ),
      bus.subscribeEvent(LiveStreamOpenedEvent, catchUp, `${name}LiveStreamOpenedEvent`),
      bus.subscribeEvent(
        HomeAppConfigDidChangedEvent,
        () => {
          this.config.value = readAppTypesConfig()
        },
        `${name}HomeAppConfigDidChangedEvent`,
      ),
    )
  }

  private async onHomeMessage(message: TMMessage): Promise<void> {
    const { type } = message
    const { saveChange, billState, journalChange, match, autoMatch, appConfigChange, notification } =
      TMMessageBodyType
    if (type === saveChange || type === billState || type === journalChange)
      void this.reloadHomeMonth({ force: !this.isShown(message.bodyOf('billState')?.flow_id) })
    if (type === match || type === autoMatch) await this.applyMatchState(true)
    if (type === autoMatch) rememberMascotReturn()
    if (type === notification) await Promise.all([refreshStartDay(), loadNotificationSummary()])
    if (type === appConfigChange) await refreshHomeAppConfig()
  }

  /** A partner who comments on a bill mustn't take the other one's eyes off it. */
  private isShown(billId: number | undefined): boolean {
    const days = this.monthSummary.value.list ?? []
    return days.some(({ list }) => list?.some(({ id }) => id === billId))
  }

  private async applyMatchState(matched: boolean): Promise<void> {
    if (matched) {
      void syncNotifySwitchOnHome()
      dismissOverlay('matchDialog')
      this.loadState.value = 'loading'
      await refreshUserProfile()
      void this.reloadHomeMonth({ force: true })
      void refreshHomeAppConfig()
    } else {
      this.monthSummary.value = emptyMonth()
      clearJournalDraft()
      void clearAllChatHistory()
    }
    this.updateCardScopeOptions()
  }

  private updateCardScopeOptions(): void {
    const { me, all, other } = BelongType
    const hasPartner = userService().hasRealPartner()
    this.cardScopeOptions.value = hasPartner ? [me, all, other] : [me, all]
    if (!hasPartner && this.cardScope.value === other) this.cardScope.value = me
  }

  private wantMonth(month: Date | null): void {
    this.monthChoices += 1
    this.wantedMonth = month
  }

  private async chooseLatestMonth(): Promise<void> {
    this.monthChoices += 1
    const asked = this.monthChoices
    const latest = (await apiGet('/api/flows/latest')).dataOnSuccess
    const month = latest
      ? new Date(readJsonInt(latest, 'year'), readJsonInt(latest, 'month') - 1)
      : new Date()
    if (asked === this.monthChoices) this.wantedMonth = month
  }

  private async loadHomeData(): Promise<boolean> {
    this.hasFreshConfig ||= await refreshHomeAppConfig()
    const wanted = this.wantedMonth ?? new Date()
    const month = await this.loadHomeMonthSummary(wanted)
    if (month && wanted === this.wantedMonth) {
      this.monthLabel.value = formatDate(wanted, monthLabelPattern)
      this.monthSummary.value = month
      this.loadState.value = 'done'
    } else if (!month && this.loadState.value === 'loading') {
      this.loadState.value = 'error'
    }
    return month !== null
  }

  private async loadHomeMonthSummary(month: Date): Promise<MonthSummaryModel | null> {
    // Also with a mascot whose term is over.
    if (userService().getFriendInfo()) {
      const query = { year: month.getFullYear(), month: month.getMonth() + 1 }
      return (await apiGet('/api/flows', MonthSummaryModel, query)).dataOnSuccess
    }
    // Without a partner there is no book yet.
    clearJournalDraft()
    return emptyMonth()
  }
}

/** The partner may have set another day. */
async function refreshStartDay(): Promise<void> {
  const before = commonStore().startDay
  await fetchStartDay()
  if (commonStore().startDay !== before) fireDataRefreshEvents()
}

/** Covers the screen only when the work takes longer than that. */
async function runWithDelayedLoading<Result>(delay: number, work: () => Promise<Result>): Promise<Result> {
  let isShown = false
  const timer = setTimeout(() => {
    isShown = true
    showLoadingDialog()
  }, delay)
  try {
    return await work()
  } finally {
    clearTimeout(timer)
    if (isShown) dismissLoadingDialog()
  }
}
