import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { formatDate, monthLabelPattern } from '../../../shared/dates'
import { BelongType, type BillFlowModel } from '../../../shared/records/bill'
import type { AppTypesConfig } from '../../../shared/records/category'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus, type EventClass } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Debouncer } from '../../core/Debouncer'
import { Observable, ValueNotifier } from '../../core/Observable'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { updateAppWidgets } from '../../host/appWidgets'
import { mxPush } from '../../host/push'
import { runWithDelayedLoading, whileLoading } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { refreshBookSettings } from '../account/bookSettings'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { matchedWhenAppKilledSetting } from '../account/UserStore'
import { loadLatestAsset } from '../asset/latestAsset'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { BillChangeEvent, BillDetailRefreshEvent, UpdateNewCommentsStatusEvent } from '../bill/events'
import { BubbleFrom } from '../bill/talk/BubbleFrom'
import { openCommentInput, postFlowComment } from '../bill/talk/flowComments'
import { ChangeCurrencyEvent } from '../book/events'
import { startMultipleBillQueue } from '../capture/ocrJobs'
import { readAppTypesConfig, refreshHomeAppConfig } from '../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../category/events'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { RefreshJournalsEvent } from '../journal/events'
import { forgetNotices, loadNotificationSummary } from '../notice/notificationStore'
import { syncNotifyOnFirstLaunch, syncNotifySwitchOnHome } from '../notice/notifySwitch'
import { initUpgradeCheck } from '../upgrade/UpgradeService'
import { BottomNavigatorType } from './BottomNavigatorType'
import { HomeMatchScopeVM } from './bottomCards/HomeMatchScopeVM'
import { HomeCards } from './cards/HomeCards'
import { FeatureEntriesVM } from './entries/FeatureEntriesVM'
import { HomeCardSwitchEvent, HomeMonthBillRefreshEvent, HomeTabChangedEvent } from './events'
import { HomeMonth } from './HomeMonth'
import { checkMatchRestored, rememberMascotReturn } from './matchReturn'
import { openLatestBillForCommentTask } from './openFromHome'

const name = 'homeTab'
const loadingShownAfter = 1000
const pauseAfterBudget = 200

/** The home tab: what begins with it, and what changes it afterwards. `HomeMonthChoice` decides about its month. */
export class HomeMainVM extends BaseViewModel {
  readonly month = new HomeMonth()
  readonly monthSummary = this.month.monthSummary
  readonly savingsPlans = this.month.savingsPlans
  readonly monthLabel = this.month.monthLabel
  readonly loadState = this.month.loadState
  readonly dayStatus = this.month.dayStatus
  readonly config = new Observable<AppTypesConfig | null>(readAppTypesConfig())
  /** Whose bills are listed. */
  readonly overviewBelongType = new ValueNotifier<BelongType>(BelongType.all)
  readonly cards = new HomeCards()
  readonly matchScope = new HomeMatchScopeVM()
  readonly entries = new FeatureEntriesVM()
  /** Everything that the start begins has begun. */
  readonly isStarted = new Observable(false)
  /** Ends when the first month has come, or failed to. */
  firstLoad: Promise<boolean> | null = null
  private readonly news = new Debouncer()

  /** The month and what changes it. */
  override prepareViewModel(): void {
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
    this.keep(...this.month.follow(), this.cards.follow(), this.news.cancelDebounce)
    this.firstLoad = this.reloadHomeMonth()
    this.followEvents()
    this.keep(imService().addMessageHandler((message) => this.onHomeMessage(message), name))
    void refreshHomeAppConfig()
    this.catchUp()
  }

  override initViewModel(): void {
    void syncNotifyOnFirstLaunch()
    if (!this.firstLoad) this.prepareViewModel()
    this.entries.initViewModel()
    void runWithDelayedLoading(loadingShownAfter, () => this.firstLoad ?? Promise.resolve(false))
    this.keep(
      () => this.entries.disposeViewModel(),
      () => this.matchScope.disposeViewModel(),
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
  }

  private followEvents(): void {
    const on = <Event extends object>(
      type: EventClass<Event>,
      key: string,
      handler: (event: Event) => void,
    ) => this.keep(appEventBus().subscribeEvent(type, handler, `${name}${key}`))
    const redraw = () => this.safeNotifyListeners()
    on(MatchStateEvent, 'Match', ({ matched }) => void this.applyMatchState(matched))
    on(BillChangeEvent, 'BillChange', ({ change }) => {
      this.month.followOwnChange(change)
      updateAppWidgets()
    })
    on(UserInfoChangedEvent, 'UserState', redraw)
    on(UserProfileRefreshedEvent, 'RefreshUserInfo', () => {
      this.cards.updateCardScopeOptions()
      redraw()
    })
    on(ChangeCurrencyEvent, 'ChangeCurrencyEvent', redraw)
    on(HomeTabChangedEvent, 'HomeTabChangedEvent', ({ tab }) => {
      if (tab === BottomNavigatorType.chart) void completeAssistantDailyTask(AssistantDailyTasks.lookForm)
    })
    on(RefreshJournalsEvent, 'RefreshJournalsEvent', () => void this.fetchDayJournal())
    on(HomeCardSwitchEvent, 'HomeCardSwitchEvent', ({ target }) => this.cards.setCardScope(target))
    on(HomeMonthBillRefreshEvent, 'HomeMonthBillRefreshEvent', () => void this.reloadMonthSummaryOnly())
    on(BillDetailRefreshEvent, 'BillDetail', () => openLatestBillForCommentTask(this))
    on(UpdateNewCommentsStatusEvent, 'UpdateNewCommentsStatusEvent', () => void loadNotificationSummary())
    on(LiveStreamOpenedEvent, 'LiveStreamOpenedEvent', () => this.catchUp())
    on(HomeAppConfigDidChangedEvent, 'HomeAppConfigDidChangedEvent', () => {
      this.config.value = readAppTypesConfig()
    })
  }

  private async onHomeMessage(message: TMMessage): Promise<void> {
    const { type } = message
    const { saveChange, billState, journalChange, match, autoMatch, appConfigChange, notification } =
      TMMessageBodyType
    if (type === saveChange || type === billState || type === journalChange)
      void this.reloadHomeMonthAndWidgets({ force: this.month.isNews(message) }).then(() =>
        this.month.tellNewBill(message),
      )
    if (type === match || type === autoMatch) await this.applyMatchState(true)
    if (type === autoMatch) rememberMascotReturn()
    if (type === notification) await Promise.all([refreshBookSettings(), loadNotificationSummary()])
    if (type === appConfigChange) await refreshHomeAppConfig()
  }

  private async applyMatchState(matched: boolean): Promise<void> {
    if (matched) {
      void syncNotifySwitchOnHome()
      dismissOverlay('matchDialog')
      // An empty month is that of nobody; one with bills has come already and stays.
      if (this.isMonthEmpty) this.loadState.value = 'loading'
      await refreshUserProfile()
      void this.reloadHomeMonthAndWidgets({ force: true })
    } else forgetNotices()
    void loadNotificationSummary()
    this.cards.updateCardScopeOptions()
  }

  /** Once for the start and the live stream, which opens along with it. */
  private catchUp(): void {
    this.news.debounce(() => {
      void refreshBookSettings()
      void loadNotificationSummary()
    })
  }

  get isMonthEmpty(): boolean {
    return !this.monthSummary.value.list?.length
  }

  /** With `force` that of the newest bill. True when it has come. */
  reloadHomeMonth(options = {}): Promise<boolean> {
    return this.month.load(options)
  }

  /** The home screen of the phone shows the book too. */
  reloadHomeMonthAndWidgets(options = {}): Promise<boolean> {
    updateAppWidgets()
    void this.entries.reload()
    return this.reloadHomeMonth(options)
  }

  /** Its page has closed, maybe because this one goes too. */
  reloadAfterBudget(): void {
    setTimeout(() => {
      if (!this.disposed) void this.reloadHomeMonthAndWidgets()
    }, pauseAfterBudget)
  }

  /** At once: what changed is under the eyes. */
  reloadMonthSummaryOnly(): Promise<boolean> {
    this.matchScope.remindCard.reloadBill()
    return this.month.bills.load({ now: true })
  }

  fetchDayJournal(): Promise<boolean> {
    return this.month.journal.load({ now: true })
  }

  async pickHomeMonth(): Promise<void> {
    const shown = this.monthLabel.valueOrNull
    if (shown === null) return
    const { showMonthPicker } = await import('../../ui/pickers/DateWheelPicker')
    await showMonthPicker({ initialText: shown, onPicked: (date) => void this.onMonthPicked(date) })
  }

  async onMonthPicked(date: Date): Promise<void> {
    const month = formatDate(date, monthLabelPattern)
    const takeBack = this.month.choice.pick(month)
    this.overviewBelongType.value = BelongType.all
    const isLoaded = await whileLoading(() => this.reloadHomeMonth({ isAsked: true }))
    // Without a server one that was kept may show.
    if (!isLoaded && this.monthLabel.valueOrNull !== month) takeBack()
  }

  /** `gap`: what stays free between the row and the field. */
  openFlowCommentInput(bill: BillFlowModel, row: HTMLElement, scroller: HTMLElement | null, gap = 0): void {
    if (bill.id === 0) return
    const send = async (text: string) => {
      if (await postFlowComment(bill.id, text, BubbleFrom.home.value)) await this.reloadHomeMonthAndWidgets()
    }
    openCommentInput(bill, send, scroller ? { row, scroller, gap } : undefined)
  }
}
