import { appEventBus } from '../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { launchSourceService } from '../../core/launchSource'
import { getLogger } from '../../core/log'
import { ValueNotifier } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { StoreBox } from '../../core/StoreBox'
import { StoredSetting } from '../../core/StoredSetting'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import { installApp, keepPictures } from '../../host/installed/installApp'
import { storeRating } from '../../host/storeRating'
import { exitOnSecondBack } from '../../ui/exitOnSecondBack'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { checkAssistantGoal } from '../assistant/checkAssistantGoal'
import { trackManageManualShow } from '../bill/entry/trackManageManualShow'
import { billEmojiService } from '../bill/talk/BillEmojiService'
import { butlerService } from '../butler/ButlerService'
import { ButlerRedDotEvent } from '../butler/events'
import { categoryPictures } from '../category/categoryConfig'
import { imService } from '../chat/IMService'
import { onHomeMainMessage } from '../chat/keeperSchedule'
import { keepReportingOnline } from '../chat/keepReportingOnline'
import { askFrequentVisitor } from '../feedback/ratingPrompt'
import { checkFeedbackReplyRemind } from '../feedback/replyRemind'
import { preloadMatchBanner } from '../match/matchBanner'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { HomeStartDayEvent } from '../mine/events'
import { syncNotifySwitchOnHome } from '../notice/notifySwitch'
import { handleHomeNotifyGuide } from '../notice/prompts/notifyPrompts'
import { StoreVaultEvent, WishRedDotEvent } from '../wish/events'
import { BottomNavigatorType } from './BottomNavigatorType'
import { HomeTabChangedEvent, RefreshChartDataEvent, SwitchHomeTabEvent } from './events'
import { assistantEntranceGuide, homeCardGuide } from './guides/homeGuides'
import { HomeMainVM } from './HomeMainVM'
import { type LaterTab, mineTab, reportTab, savingsTab } from './LaterTab'
import { playTabIconAnimation } from './tabIcons'

/** Whether the home page has been seen for a moment. */
const homeSeenSetting = single(() => new StoredSetting<boolean>(new StoreBox('tab.rete'), 'rete_vapp', false))
const seenAfter = 1000
const iconPlaysAfter = 2000

/** Says that the page is drawn anew: for another tab, or a guide that comes or goes. */
const rebuildHomeScreen = () => getLogger('HomeScreen').fine('🏁 HomeScreen setState called')

/** The bottom tabs and the add button. */
export class HomeScreenVM extends BaseViewModel {
  readonly home = new HomeMainVM()
  readonly laterTabs = new Map<BottomNavigatorType, LaterTab>([
    [BottomNavigatorType.wish, savingsTab()],
    [BottomNavigatorType.chart, reportTab()],
    [BottomNavigatorType.mine, mineTab()],
  ])
  /** On the savings tab: the partner's plan waits for an answer. */
  readonly showWishRedDot = new ValueNotifier(false)
  /** The butler is sad, or hungry. No tab draws it. */
  butlerDots = { mood: false, satiety: false }
  readonly tab: ValueNotifier<BottomNavigatorType>

  constructor(tabValue: number) {
    super()
    const asked = BottomNavigatorType.members[tabValue]
    const hasPage = asked && asked !== BottomNavigatorType.bill
    const first = hasPage && userService().isMatched() ? asked : BottomNavigatorType.home
    this.tab = new ValueNotifier<BottomNavigatorType>(first)
    commonStore().currentHomeTab = first.value
    this.keep(() => this.home.disposeViewModel())
  }

  override prepareViewModel(): void {
    this.home.prepareViewModel()
  }

  override initViewModel(): void {
    this.home.initViewModel()
    void this.beginTab(this.tab.value, new RefreshChartDataEvent())
    storeRating().prepare()
    const seen = setTimeout(() => {
      if (!homeSeenSetting().value) homeSeenSetting().writeStoredSetting(true)
      askFrequentVisitor()
      void this.home.firstLoad?.then(() => this.rest())
    }, seenAfter)
    const iconPlay = setTimeout(() => playTabIconAnimation(this.tab.value), iconPlaysAfter)
    // It hears of the dots.
    butlerService()
    void preloadMatchBanner()
    void checkAssistantGoal(this)
    // Before somebody writes a comment, or they are asked for what the phone allows already.
    void syncNotifySwitchOnHome()
    const bus = appEventBus()
    const { wish, mine } = BottomNavigatorType
    this.keep(
      () => clearTimeout(seen),
      () => clearTimeout(iconPlay),
      keepReportingOnline(),
      imService().addMessageHandler(onHomeMainMessage, 'homeMain'),
      assistantEntranceGuide().subscribe(rebuildHomeScreen),
      homeCardGuide().subscribe(rebuildHomeScreen),
      ...[...this.laterTabs.values()].map((tab) => tab.dispose),
      bus.subscribeEvent(SwitchHomeTabEvent, (event) => this.switchHomeTab(event), 'switch_home_tab'),
      bus.subscribeEvent(StoreVaultEvent, (event) => void this.bringTab(wish, event), 'home_store_vault'),
      bus.subscribeEvent(HomeStartDayEvent, (event) => void this.bringTab(mine, event), 'home_start_day'),
      bus.subscribeEvent(
        WishRedDotEvent,
        ({ isShown }) => {
          this.showWishRedDot.value = isShown
        },
        'show_wish_red',
      ),
      bus.subscribeEvent(
        ButlerRedDotEvent,
        ({ moodDot, satietyDot }) => {
          this.butlerDots = { mood: moodDot, satiety: satietyDot }
        },
        'show_butler_red_point',
      ),
    )
  }

  switchHomeTab({ tab, flowType, calenderType, dateText }: SwitchHomeTabEvent): void {
    const { home, wish, bill, mine } = BottomNavigatorType
    if (tab !== home && tab !== mine && !userService().isMatched()) {
      void openPartnerMatch()
      return
    }
    playTabIconAnimation(tab)
    if (tab === bill) return
    if (tab === mine) trackEvent('mine_tab_show')
    if (tab === wish) trackEvent('wish_show')
    commonStore().currentHomeTab = tab.value
    rebuildHomeScreen()
    this.tab.value = tab
    void this.beginTab(tab, new RefreshChartDataEvent(flowType, calenderType, dateText))
    appEventBus().fireEvent(new HomeTabChangedEvent(tab))
  }

  /** The first page is there. The tabs beside it come when the line is free, or when they are tapped before. */
  private async rest(): Promise<void> {
    launchSourceService().homeHasRested()
    await installApp()
    if (this.disposed) return
    void checkFeedbackReplyRemind()
    void billEmojiService().fetchReactionEmojis()
    void this.laterTabs.get(BottomNavigatorType.wish)?.begin()
    void this.laterTabs.get(BottomNavigatorType.mine)?.begin()
    const shortcuts = this.home.entries.features.value.map(({ icon }) => icon)
    void keepPictures([...shortcuts, ...categoryPictures()])
  }

  /** `wanted` reaches the report also when that has to come first. */
  private async beginTab(tab: BottomNavigatorType, wanted: RefreshChartDataEvent): Promise<void> {
    const later = this.laterTabs.get(tab)
    // What is there hears at once, before the tab has changed.
    const hasCome = !later || later.page.hasValue || (await later.begin())
    if (!hasCome) showToast('页面加载失败，请检查网络后重试~', { replace: true })
    else if (tab === BottomNavigatorType.chart && !this.disposed) appEventBus().fireEvent(wanted)
  }

  /** The tab answers the event, and may still have to come for it. */
  private async bringTab(tab: BottomNavigatorType, event: object): Promise<void> {
    const later = this.laterTabs.get(tab)
    if (later?.page.hasValue) return
    if (await later?.begin()) appEventBus().fireEvent(event)
    else showToast('页面加载失败，请检查网络后重试~', { replace: true })
  }

  tapTab(tab: BottomNavigatorType): void {
    if (tab === BottomNavigatorType.chart) {
      trackCmgoEvent('Report.IM')
      trackEvent('report_show')
    }
    if (tab === BottomNavigatorType.mine) trackCmgoEvent('Us.IM')
    this.switchHomeTab(new SwitchHomeTabEvent(tab))
  }

  async addBill(): Promise<void> {
    trackEvent('to_account_bottom_ck')
    trackManageManualShow('底部记账按钮')
    await appRouter().push('/bill')
    await handleHomeNotifyGuide()
  }

  /** The home page never closes by the back key; pressed twice it leaves the app. */
  override onSystemBack(): boolean {
    if (isOverlayShowing('WishStartDialog')) dismissOverlay()
    else exitOnSecondBack(isOverlayShowing('matchDialog') ? () => dismissOverlay('matchDialog') : undefined)
    return true
  }
}
