import { appEventBus } from '../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { ValueNotifier } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { exitApp } from '../../host/exitApp'
import { storeRating } from '../../host/storeRating'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { MineViewModel } from '../mine/MineViewModel'
import { BottomNavigatorType } from './BottomNavigatorType'
import { HomeTabChangedEvent, SwitchHomeTabEvent } from './events'
import { HomeMainVM } from './HomeMainVM'

const exitWithin = 800
/** Of the whole run: leaving the home page doesn't forget it. */
let lastBack = Number.NEGATIVE_INFINITY

/** The bottom tabs and the add button. */
export class HomeScreenVM extends BaseViewModel {
  readonly home = new HomeMainVM()
  readonly mine = new MineViewModel()
  readonly tab: ValueNotifier<BottomNavigatorType>

  constructor(tabValue: number) {
    super()
    const asked = BottomNavigatorType.members[tabValue]
    const first = asked && userService().isMatched() ? asked : BottomNavigatorType.home
    this.tab = new ValueNotifier<BottomNavigatorType>(first)
  }

  override initViewModel(): void {
    this.home.initViewModel()
    this.mine.initViewModel()
    storeRating().prepare()
    this.keep(
      () => this.home.disposeViewModel(),
      () => this.mine.disposeViewModel(),
      appEventBus().subscribeEvent(
        SwitchHomeTabEvent,
        ({ tab }) => this.switchHomeTab(tab),
        'switch_home_tab',
      ),
    )
  }

  switchHomeTab(tab: BottomNavigatorType): void {
    const { home, wish, bill, mine } = BottomNavigatorType
    if (tab !== home && tab !== mine && !userService().isMatched()) {
      void openPartnerMatch()
      return
    }
    if (tab === bill) return
    if (tab === mine) trackEvent('mine_tab_show')
    if (tab === wish) trackEvent('wish_show')
    commonStore().currentHomeTab = tab.value
    this.tab.value = tab
    appEventBus().fireEvent(new HomeTabChangedEvent(tab))
  }

  tapTab(tab: BottomNavigatorType): void {
    if (tab === BottomNavigatorType.chart) trackCmgoEvent('Report.IM')
    if (tab === BottomNavigatorType.mine) trackCmgoEvent('Us.IM')
    this.switchHomeTab(tab)
  }

  async addBill(): Promise<void> {
    trackEvent('to_account_bottom_ck')
    trackEvent('manage_manual_show', { from: '底部记账按钮' })
    await appRouter().push('/bill')
  }

  /** The home page never closes by the back key; pressed twice it leaves the app. */
  override onSystemBack(): boolean {
    if (isOverlayShowing('WishStartDialog')) {
      dismissOverlay()
    } else if (Date.now() - lastBack <= exitWithin) {
      exitApp()
    } else {
      lastBack = Date.now()
      if (isOverlayShowing('matchDialog')) dismissOverlay('matchDialog')
      else showToast('再按一次退出应用')
    }
    return true
  }
}
