import { checkInTable, makeUpVideosNeeded } from '../../../shared/checkInTable'
import { formatDate, parseLocalDateTime } from '../../../shared/dates'
import {
  type ChallengeTaskModel,
  type CheckInRecordModel,
  CheckInStatus,
  CheckInTaskStatus,
  CheckInTaskType,
  HabitChallengeModel,
} from '../../../shared/records/challenge'
import { appEventBus } from '../../core/AppEventBus'
import { formatAmountNumber } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { Observable } from '../../core/Observable'
import { getOnlineConfig } from '../../core/onlineConfig'
import { pause } from '../../core/pause'
import { appRouteObserver, appRouter, isPageRouteCurrent } from '../../core/router'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { apiGet, apiPost, apiPut } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { countVideo } from '../ad/countVideo'
import { watchRewardedAd } from '../ad/watchRewardedAd'
import { BookFollower } from '../book/BookFollower'
import { NotifySetVM } from '../notice/settings/NotifySetVM'
import { showExplanation } from '../welfare/showExplanation'
import { MakeUpVideoWatchedEvent, SwitchCheckInEvent } from './events'
import { showMakeUpDialog } from './showMakeUpDialog'

const log = getLogger('HabitChallengeViewModel')
const path = '/api/user/member/challenge'
const stillPlaying = '正在观看视频中，点击按钮无效'
/** ms: the page has settled, and the cells have turned */
const [settling, beforeTurn, turning] = [400, 320, 717]

/** A year of keeping the book every day. Today's tasks are done here; a day that is complete collects itself. */
export class HabitChallengeViewModel extends BaseViewModel {
  readonly challenge = new Observable(HabitChallengeModel.fromJson({ total_days: 365 }))
  /** Of the table; the first one is 1. */
  readonly currentCheckInPage = new Observable(1)
  /** The numbers of the days that turn into collected ones just now. */
  readonly collectedDays = new Observable<readonly number[]>([])
  readonly notifySettings = new NotifySetVM({ page: this })
  readonly follower = new BookFollower<HabitChallengeModel>({
    ask: async (options) => {
      const reply = await apiGet(`${path}/yearly`, HabitChallengeModel, undefined, options)
      if (!reply.dataOnSuccess) log.severe(reply.msg)
      return reply
    },
    show: (challenge) => this.showChallenge(challenge),
    // It belongs to the person.
    forget: null,
    concerns: () => false,
  })
  private isCollecting = false
  private isMakingUp = false

  override initViewModel(): void {
    this.watchObservables([
      this.challenge,
      this.currentCheckInPage,
      this.collectedDays,
      this.follower.loadState,
    ])
    trackEvent('dk_365_detail_show')
    const reload = () => void this.loadHabitChallenge()
    const { state } = appLifecycleTracker()
    this.notifySettings.initViewModel()
    this.keep(
      this.follower.follow(),
      appRouteObserver.subscribeRouteAware(this, { uncovered: reload }),
      // Another day may have begun.
      state.subscribe(() => state.value === 'resumed' && reload()),
      () => this.notifySettings.disposeViewModel(),
    )
  }

  getChallengeId(): number {
    return this.challenge.value.id
  }

  getCheckInRecords(): readonly CheckInRecordModel[] {
    return this.challenge.value.check_in_records
  }

  getTodayTasks(): readonly ChallengeTaskModel[] {
    return this.challenge.value.tasks
  }

  get challengeTotalDays(): number {
    return this.challenge.value.total_days
  }

  get challengeCurrentNumber(): number {
    return this.challenge.value.current_number
  }

  get challengeCheckInTimes(): number {
    return this.challenge.value.check_in_times
  }

  get challengeRemainDays(): number {
    return this.challenge.value.remain_days
  }

  get challengeRewardText(): string {
    return formatAmountNumber(this.challenge.value.reward / 100)
  }

  get challengeStartText(): string {
    return dayText(this.challenge.value.start_date)
  }

  get challengeEndText(): string {
    return dayText(this.challenge.value.end_date)
  }

  /** The first day shows, and only the last one makes it whole. */
  get challengeProgressText(): string {
    const [times, total] = [this.challengeCheckInTimes, this.challengeTotalDays]
    const percent = total > 0 ? (times / total) * 100 : 0
    const round = times === 1 ? Math.ceil : total === times + 1 ? Math.floor : Math.round
    return `${round(percent)}%`
  }

  get completedTaskCount(): number {
    return this.getTodayTasks().filter(({ status }) => status === CheckInTaskStatus.completed).length
  }

  /** Through its whole last day, which begins and ends with the server's. */
  get isChallengeRunning(): boolean {
    return this.challengeCurrentNumber <= this.challengeTotalDays
  }

  /** For good: the reward can be claimed on any later day. */
  get isChallengeSucceeded(): boolean {
    return this.countDays(CheckInStatus.received) === this.challengeTotalDays
  }

  /** What was done in time is collected when the person looks, also after the end. */
  get isChallengeFailed(): boolean {
    return !this.isChallengeRunning && this.countDays(CheckInStatus.uncompleted) > 0
  }

  get makeUpVideosNeeded(): number {
    return makeUpVideosNeeded(this.challenge.value.make_up_times)
  }

  async loadHabitChallenge({ isAsked = false } = {}): Promise<void> {
    await this.follower.load({ isAsked })
  }

  jumpToCurrentCheckInPage(): void {
    const { daysPerPage, checkInPageCount } = checkInTable
    const page = Math.ceil(this.challengeCurrentNumber / daysPerPage)
    this.currentCheckInPage.value = Math.max(1, Math.min(checkInPageCount, page))
    appEventBus().fireEvent(new SwitchCheckInEvent(this.currentCheckInPage.value))
  }

  showChallengeRules(): void {
    this.trackChallengeDetailClick('规则')
    showExplanation('习惯养成挑战规则', getOnlineConfig('habit_challenge_rule', ''))
  }

  async onChallengeTaskTap(task: ChallengeTaskModel): Promise<void> {
    const { status, task_type } = task
    if (status === CheckInTaskStatus.completed) return
    // Whoever comes back from there finds it done.
    if (task_type === CheckInTaskType.account) return appRouter().push('/bill')
    if (task_type === CheckInTaskType.checkIn) {
      this.trackChallengeDetailClick('打卡')
      await completeCheckInTask(task, this.getChallengeId())
    }
    await this.loadHabitChallenge()
  }

  /** A tap on a day that has passed without being collected. */
  async openMissedDay(number: number): Promise<void> {
    if (this.recordOf(number)?.status === CheckInStatus.completed) return this.loadHabitChallenge()
    this.trackChallengeDetailClick('补签')
    if (this.isChallengeFailed) return showToast('挑战已结束')
    const before = this.viewedCount(number)
    const result = await showMakeUpDialog(this, number)
    const hasWatchAd = this.viewedCount(number) > before
    log.info(`🏁 show() 返回: ${result}, hasWatchAd: ${hasWatchAd}`)
    if (hasWatchAd && !result) await this.loadHabitChallenge()
  }

  /** What the buttons of the dialog for a missed day do. True keeps it open. */
  async confirmMakeUpCheckIn(number: number, isConfirmed: boolean): Promise<boolean> {
    if (this.isMakingUp) {
      log.info(stillPlaying)
      showToast(stillPlaying)
      return true
    }
    if (!isConfirmed) return false
    this.isMakingUp = true
    const isMadeUp = await this.makeUp(number)
    this.isMakingUp = false
    return !isMadeUp
  }

  viewedCount(number: number): number {
    return this.recordOf(number)?.viewed_count ?? 0
  }

  /** True once the server has made the day up. Whatever has failed is done again by the next tap, and nothing twice. */
  private async makeUp(number: number): Promise<boolean> {
    if (this.viewedCount(number) < this.makeUpVideosNeeded) {
      if (!(await this.watchMakeUpVideo(number))) return false
      this.changeRecords([number], { viewed_count: this.viewedCount(number) + 1 })
      const count = this.viewedCount(number)
      if (count < this.makeUpVideosNeeded) {
        appEventBus().fireEvent(new MakeUpVideoWatchedEvent(count))
        return false
      }
    }
    const { isSuccess } = await this.report('number', number)
    if (!isSuccess) return false
    showToast('补签成功')
    void this.loadHabitChallenge()
    return true
  }

  /** True when the server has counted it. */
  private async watchMakeUpVideo(number: number): Promise<boolean> {
    const reply = await countVideo(
      `uncounted_video_${this.getChallengeId()}_${number}`,
      () => watchRewardedAd(adHelper().rewardedHabitScene, ADScenarioEnum.habitChanllege),
      (requestId) => this.report('video', number, requestId),
    )
    return reply?.isSuccess ?? false
  }

  private report(what: 'video' | 'number', number: number, requestId?: string) {
    const address = `${path}/${this.getChallengeId()}/${what}/${number}`
    return runWithDelayedLoading(briefWait, () => apiPut(address, undefined, null, { requestId }))
  }

  private showChallenge(challenge: HabitChallengeModel): void {
    const isFirst = this.challenge.value.id === 0
    this.challenge.value = challenge
    // The answer may be older than what was collected meanwhile.
    this.showReceived(this.collectedDays.value)
    if (isFirst) this.jumpToCurrentCheckInPage()
    void this.collectCheckInDays(isFirst)
  }

  /** What is done is collected as soon as the person can see it. After a failure the next load tries again. */
  private async collectCheckInDays(isFirst: boolean): Promise<void> {
    const today = this.challengeCurrentNumber
    const isDone = (number: number) => this.recordOf(number)?.status === CheckInStatus.completed
    const numbers = this.getCheckInRecords()
      .map((_, index) => index + 1)
      .filter(isDone)
    if (this.isCollecting || numbers.length === 0 || !isPageRouteCurrent(this)) return
    this.isCollecting = true
    const { isSuccess } = await apiPost(`${path}/receive`, { numbers, challenge_id: this.getChallengeId() })
    if (isSuccess) {
      // Who opens the page finds earlier days collected, and sees today's turn.
      const turned = numbers.filter((number) => !isFirst || number >= today)
      this.showReceived(numbers.filter((number) => !turned.includes(number)))
      if (turned.length > 0) await this.turnDays(turned, isFirst)
    }
    this.isCollecting = false
    if (isSuccess) await this.loadHabitChallenge()
  }

  private async turnDays(numbers: readonly number[], isFirst: boolean): Promise<void> {
    if (isFirst) await pause(settling)
    if (numbers.includes(this.challengeCurrentNumber)) showToast('签到成功')
    await pause(beforeTurn)
    this.showReceived(numbers)
    this.collectedDays.value = numbers
    await pause(turning)
    this.collectedDays.value = []
  }

  private countDays(wanted: CheckInStatus): number {
    return this.getCheckInRecords().filter(({ status }) => status === wanted).length
  }

  private readonly recordOf = (number: number) => this.getCheckInRecords()[number - 1]

  private showReceived(numbers: readonly number[]): void {
    if (numbers.length > 0) this.changeRecords(numbers, { status: CheckInStatus.received })
  }

  private changeRecords(numbers: readonly number[], changes: Partial<CheckInRecordModel>): void {
    const check_in_records = this.getCheckInRecords().map((record, index) =>
      numbers.includes(index + 1) ? { ...record, ...changes } : record,
    )
    this.challenge.value = { ...this.challenge.value, check_in_records }
  }

  private trackChallengeDetailClick(ck_function_name: string): void {
    trackEvent('dk_365_detail_ck', { ck_function_name })
  }
}

const dayText = (date: string) => formatDate(parseLocalDateTime(date) ?? new Date(), 'yyyy.M.dd')

const completeCheckInTask = ({ task_type }: ChallengeTaskModel, challengeId: number) =>
  apiPut(`${path}/${challengeId}/task/${task_type.value}`)
