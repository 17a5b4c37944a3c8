import { formatDate } from '../../../shared/dates'
import { type JsonObject, readJsonInt } from '../../../shared/json'
import { lastStartDay } from '../../../shared/months'
import { CouponModel } from '../../../shared/records/home'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { ObservableList } from '../../core/ObservableList'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { today } from '../../host/today'
import { apiGet, apiPut } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showDayPickerSheet } from '../../ui/pickers/DayPickerSheet'
import { showToast } from '../../ui/toast'
import { refreshBookSettings } from '../account/bookSettings'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { BillChangeEvent } from '../bill/events'
import { BookFollower } from '../book/BookFollower'
import { bookMonthLabel, thisBookMonth } from '../book/bookMonths'
import { takeStartDay } from '../book/events'
import { OcrEvent } from '../capture/events'
import { areReadBillsWaiting } from '../capture/openScreenshotEntry'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { matchDayNumber } from '../match/matchDayNumber'
import { HomeStartDayEvent } from './events'

const startDaySheetAfter = 500
const startDays = Array.from({ length: lastStartDay }, (_, index) => String(index + 1))
const { billState, saveChange, match } = TMMessageBodyType

/** Whatever belongs to the user, and a few figures about the book. */
export class MineViewModel extends BaseViewModel {
  readonly matchedDays = new Observable(0)
  readonly billCount = new Observable(0)
  readonly planCount = new Observable(0)
  /** Bills that were read from screenshots. */
  readonly areReadBillsWaiting = new Observable(false)
  readonly coupons = new ObservableList<CouponModel>()
  readonly text = new Observable('')
  private readonly bills = new BookFollower<JsonObject>({
    ask: () => apiGet('/api/flows/count'),
    ...showNumber(this.billCount, (reply) => readJsonInt(reply, 'count')),
  })
  private readonly plans = new BookFollower<JsonObject>({
    question: () => (userService().getFriendInfo()?.id ? 'plans' : null),
    ask: () => apiGet('/api/plans'),
    concerns: ({ type }) => type === saveChange,
    followsBills: false,
    ...showNumber(
      this.planCount,
      ({ finished, in_progress, in_confirm }) =>
        [finished, in_progress, in_confirm].flatMap((plans) => (Array.isArray(plans) ? plans : [])).length,
    ),
  })

  /** The tab and the page "/mine" follow what happens under names of their own. */
  constructor(private readonly name = 'mineTab') {
    super()
  }

  override initViewModel(): void {
    const { name } = this
    const reload = () => void this.reloadMineFigures()
    const showPeople = () => {
      this.computeMatchedDays()
      this.safeNotifyListeners()
    }
    let sheet: ReturnType<typeof setTimeout> | undefined
    const askForStartDay = () => {
      sheet = setTimeout(() => void this.editMonthStartDay(), startDaySheetAfter)
    }
    const bus = appEventBus()
    this.watchObservables([
      this.matchedDays,
      this.billCount,
      this.planCount,
      this.areReadBillsWaiting,
      this.coupons,
      this.text,
    ])
    this.keep(
      bus.subscribeEvent(MatchStateEvent, reload, `${name}Match`),
      // The profile is new by then: to ask for it once more would never end while the partner goes on changing it.
      bus.subscribeEvent(UserInfoChangedEvent, () => this.loadMineFigures(), `${name}UserState`),
      bus.subscribeEvent(OcrEvent, () => void this.loadOcrWaiting(), `${name}OCR`),
      bus.subscribeEvent(HomeStartDayEvent, askForStartDay, `${name}StartDay`),
      bus.subscribeEvent(UserProfileRefreshedEvent, showPeople, `${name}RefreshUserInfo`),
      bus.subscribeEvent(
        LiveStreamOpenedEvent,
        () => void this.loadActivityBanners(),
        `${name}LiveStreamOpenedEvent`,
      ),
      imService().addMessageHandler((message) => this.onMessage(message), name),
      today.subscribe(() => this.computeMatchedDays()),
      () => clearTimeout(sheet),
      this.bills.follow(),
      this.plans.follow(),
    )
    this.resetMineTabText()
    this.computeMatchedDays()
    void this.loadOcrWaiting()
    void this.loadActivityBanners()
  }

  /** Each time somebody comes to see it. */
  noteVisit(): void {
    trackCmgoEvent('Us.IM')
  }

  /** With the mascot as the partner. */
  async startAlone(): Promise<void> {
    trackEvent('trial_detail_mine_ck')
    const { bindVirtualPartner } = await import('../match/mascotPartner')
    await bindVirtualPartner(true)
  }

  async openMonthBudget(): Promise<void> {
    await appRouter().push('/bill/month_budget', { date: bookMonthLabel(thisBookMonth()) })
    appEventBus().fireEvent(new BillChangeEvent())
  }

  async openCoupons(): Promise<void> {
    await appRouter().push('/mine/more_coupon', { data_list: this.coupons.items })
  }

  async editMonthStartDay(): Promise<void> {
    trackEvent('startdate_set')
    const initial = commonStore().startDay - 1
    const position = await showDayPickerSheet({
      title: '设置每月起始日',
      description: 'App内各模块的数据统计都会以设置好的日期作为每个月数据计算的起始点。',
      items: startDays,
      initial,
      height: 341,
    })
    if (position !== undefined && position !== initial) await saveMonthStartDay(position + 1)
  }

  private onMessage({ type }: TMMessage): void {
    if (type === billState || type === saveChange) this.resetMineTabText()
    if (type === match) void this.reloadMineFigures()
  }

  private async reloadMineFigures(): Promise<void> {
    this.safeNotifyListeners()
    await refreshUserProfile()
    if (!this.disposed) this.loadMineFigures()
  }

  private loadMineFigures(): void {
    this.safeNotifyListeners()
    this.computeMatchedDays()
    void this.bills.load()
    void this.plans.load()
    void this.loadActivityBanners()
  }

  private computeMatchedDays(): void {
    this.matchedDays.value = matchDayNumber(formatDate(new Date()))
  }

  private async loadOcrWaiting(): Promise<void> {
    this.areReadBillsWaiting.value = await areReadBillsWaiting()
  }

  private async loadActivityBanners(): Promise<void> {
    const coupons = (await apiGet<JsonObject[]>('/api/coupon')).dataOnSuccess
    if (coupons) this.coupons.replaceObservableList(coupons.map(CouponModel.fromJson))
  }

  private resetMineTabText(): void {
    this.text.value = ''
  }
}

/** How a figure follows the book: 0 where nothing is known of it. */
function showNumber(figure: Observable<number>, read: (reply: JsonObject) => number) {
  const reset = () => {
    figure.value = 0
  }
  const show = (reply: JsonObject) => {
    figure.value = read(reply)
  }
  return { show, fail: reset, forget: reset, isDebounced: true }
}

/** The phone counts like the server, so it takes over only a day that the server has taken. */
async function saveMonthStartDay(day: number): Promise<void> {
  const reply = await whileLoading(() => apiPut('/api/settings/start-day', { start_day: day }))
  if (!reply.isSuccess) return
  showToast('修改成功', { replace: true })
  takeStartDay(day)
  // An answer that is still on its way may tell the former one.
  void refreshBookSettings()
}
