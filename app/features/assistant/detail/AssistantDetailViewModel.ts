import { AssistantDailyTasks } from '../../../../shared/dailyTasks'
import type { JsonObject } from '../../../../shared/json'
import {
  AssistantGoalType,
  AssistantTaskCenter,
  type AssistantTaskModel,
  AssistantTaskType,
} from '../../../../shared/records/assistant'
import { generateCompactUuid } from '../../../../shared/records/message'
import { AnswerOrder } from '../../../core/AnswerOrder'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { Debouncer } from '../../../core/Debouncer'
import { getLogger } from '../../../core/log'
import { manifestValue } from '../../../core/manifest'
import { Observable } from '../../../core/Observable'
import { appRouteObserver, appRouter } from '../../../core/router'
import type { WebPageArgs } from '../../../core/webRoute'
import { today } from '../../../host/today'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet, apiPost } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { StagedViewModel } from '../../../ui/motion/StagedViewModel'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { trackManageManualShow } from '../../bill/entry/trackManageManualShow'
import { BillDetailRefreshEvent } from '../../bill/events'
import { thisBookMonth } from '../../book/bookMonths'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { pushRoute } from '../../home/navigation'
import { openPartnerMatch } from '../../match/openPartnerMatch'
import { claimWatchTaskReward, type RewardFlowOwner } from '../../welfare/taskReward'
import { StoreVaultEvent } from '../../wish/events'
import { abTests } from '../AbTests'
import { completeAssistantDailyTask, dailyTasksReported } from '../dailyTasks'
import { openTargetGuidance } from '../openTargetGuidance'
import { isTaskCompleted, isTaskReceived, isTaskUncompleted, orderReceivedFirst } from '../taskOrder'
import { TaskList } from './TaskList'

const log = getLogger('AssistantDetailViewModel')

/** The goal with its figures, and what can be done for it today. */
export class AssistantDetailViewModel extends StagedViewModel implements RewardFlowOwner {
  readonly taskCenter = new Observable<AssistantTaskCenter | null>(null)
  readonly loadState = new Observable<NetLoadState>('loading')
  readonly dailyTasks = new TaskList(
    ({ task_type }) => task_type,
    (duration) => this.wait(duration),
  )
  readonly specialTasks = new TaskList(
    ({ id }) => id,
    (duration) => this.wait(duration),
  )
  /** The experiment is called so, and draws the tasks as compact rows. */
  taskCardExperimentOn = false
  /** The tasks of the day are cards that turn over. */
  taskFlipExperimentOn = false
  rewardFlowBusy = false
  /** Types of the tasks that have turned over in this visit. */
  private readonly receivedTaskTypes = new Set<string>()
  /** Videos whose last one was paid in this visit and that still have to turn over. */
  readonly pendingRevealIds = new Set<number>()
  private readonly claims = new Debouncer()
  private readonly order = new AnswerOrder()

  override initViewModel(): void {
    trackEvent('assistant_detail_show')
    this.watchObservables([
      this.taskCenter,
      this.loadState,
      ...this.dailyTasks.observables,
      ...this.specialTasks.observables,
    ])
    const cover = (isCovered: boolean) => {
      this.dailyTasks.isCovered = isCovered
      this.specialTasks.isCovered = isCovered
    }
    const load = () => void this.loadAssistantDetail()
    const uncovered = () => {
      console.debug('assistant_detail_didPopNext')
      cover(false)
      load()
    }
    const key = `AssistantDetailViewModel${generateCompactUuid()}LiveStreamOpened`
    this.keep(
      this.claims.cancelDebounce,
      appEventBus().subscribeEvent(LiveStreamOpenedEvent, load, key),
      today.subscribe(load),
      appRouteObserver.subscribeRouteAware(this, { covered: () => cover(true), uncovered }),
    )
    load()
  }

  reload(): void {
    this.loadState.value = 'loading'
    void this.loadAssistantDetail()
  }

  /** `collected` was paid a moment ago: if it still isn't marked so, asking again is of no use. */
  async loadAssistantDetail(collected: readonly string[] = []): Promise<void> {
    const answer = this.order.ask()
    await dailyTasksReported()
    const asked = apiGet('/api/assistant', null, { ...thisBookMonth() })
    const looks = this.takeLooks()
    const center = taskCenterOf(await asked)
    // A failure is told at once: the server that doesn't answer this won't answer that either.
    if (center) await looks
    if (this.disposed || answer.isLate()) return
    if (!center) {
      if (this.loadState.value === 'loading') this.loadState.value = 'error'
      return
    }
    answer.take()
    if (center.goal.goal_type === AssistantGoalType.none) return void openTargetGuidance(this)
    this.show(center)
    void this.revealDailyTasks(collected)
    void this.specialTasks.reveal('pop', (task) => this.markSpecialRevealDone(task))
  }

  private async takeLooks(): Promise<void> {
    const looks = [abTests().isInTaskCardExperiment(), abTests().isInAssistantTaskExperiment()]
    const [isCompact = false, isTurning = false] = await Promise.all(looks)
    this.taskCardExperimentOn = isCompact
    this.taskFlipExperimentOn = isTurning
  }

  private show(center: AssistantTaskCenter): void {
    const { daily_tasks, special_tasks } = center
    const daily = orderReceivedFirst(daily_tasks.list.map((task) => this.markDaily(task)))
    const special = orderReceivedFirst(special_tasks.list.map((task) => this.markSpecial(task)))
    this.dailyTasks.tasks.value = daily
    this.specialTasks.tasks.value = special
    this.taskCenter.value = {
      ...center,
      daily_tasks: { ...daily_tasks, list: daily },
      special_tasks: { ...special_tasks, list: special },
    }
    this.loadState.value = 'done'
  }

  private markSpecialRevealDone({ id, task_type }: AssistantTaskModel): void {
    this.receivedTaskTypes.add(task_type)
    this.pendingRevealIds.delete(id)
  }

  /** What was announced but couldn't be collected stays done, unless a new day has begun. */
  private markDaily(task: AssistantTaskModel): AssistantTaskModel {
    if (isTaskUncompleted(task)) this.receivedTaskTypes.delete(task.task_type)
    const isAnnounced = this.receivedTaskTypes.has(task.task_type)
    return {
      ...task,
      shownAsReceived: task.shownAsReceived || isAnnounced,
      revealPending: isTaskCompleted(task) && !isAnnounced,
    }
  }

  private markSpecial(task: AssistantTaskModel): AssistantTaskModel {
    const revealPending = isTaskReceived(task) && this.pendingRevealIds.has(task.id)
    return { ...task, revealPending, shownAsReceived: task.shownAsReceived && !revealPending }
  }

  private async revealDailyTasks(collected: readonly string[]): Promise<void> {
    const way = this.taskFlipExperimentOn ? 'flip' : 'pop'
    const isOver = await this.dailyTasks.reveal(way, ({ task_type, points }) => {
      this.receivedTaskTypes.add(task_type)
      showToast(`任务已完成，+${points}积分`)
    })
    if (isOver) await this.receiveAssistantTaskRewards(collected)
  }

  /** A failure stays quiet: the next visit asks again. */
  private async receiveAssistantTaskRewards(collected: readonly string[]): Promise<void> {
    const tasks = this.dailyTasks.tasks.value
      .filter((task) => isTaskCompleted(task) && task.shownAsReceived && !collected.includes(task.task_type))
      .map(({ task_type }) => task_type)
    if (tasks.length === 0) return
    const reply = await apiPost('/api/assistant/daily_task/receive', { tasks }, null, { isAsked: false })
    if (reply.isSuccess) await this.loadAssistantDetail(tasks)
  }

  async onAssistantTaskTap(task: AssistantTaskModel, isWithoutExpenses = false): Promise<void> {
    const { kind, task_type, title, id } = task
    const isDaily = kind === AssistantTaskType.daily
    if (isDaily ? !isTaskUncompleted(task) : isTaskReceived(task)) return
    trackEvent('assistant_detail_task_ck', {
      task_text: title,
      ck_function_name: isDaily ? '今日任务' : '特殊任务',
    })
    if (task_type === 'account' && isWithoutExpenses) {
      await runWithDelayedLoading(briefWait, async () => {
        await completeAssistantDailyTask(AssistantDailyTasks.account, { isAsked: true })
        await this.loadAssistantDetail()
      })
    } else if (task_type === 'watch') {
      this.claims.debounce(() => void this.claimVideo(id))
    } else if (userService().isMatched()) {
      openTaskPage(task)
    } else {
      void openPartnerMatch(`小助手任务-${title}`)
    }
  }

  private async claimVideo(id: number): Promise<void> {
    if (await claimWatchTaskReward(this, id)) await this.loadAssistantDetail()
  }

  exchangePoints(): void {
    trackEvent('assistant_detail_task_ck', { ck_function_name: '兑换' })
    const url = `${manifestValue('web/url')}/index.html?mxredirect=/#/task_points`
    void appRouter().push('/web', { url, needPopControl: true } satisfies WebPageArgs)
  }

  withdrawCoins(): void {
    trackEvent('assistant_detail_task_ck', { ck_function_name: '提现' })
    void appRouter().push('/welfare_center')
  }
}

function taskCenterOf({ dataOnSuccess, msg }: ApiResponse<JsonObject>): AssistantTaskCenter | null {
  if (!dataOnSuccess) {
    log.severe(`load assistant detail network error: ${msg}`)
    return null
  }
  try {
    return AssistantTaskCenter.fromJson(dataOnSuccess)
  } catch (error) {
    log.severe(`load assistant detail error: ${error}`)
    return null
  }
}

function openTaskPage({ task_type, route }: AssistantTaskModel): void {
  if (task_type === 'comment') {
    appEventBus().fireEvent(new BillDetailRefreshEvent())
  } else if (task_type === 'store' || task_type === 'create_vault_plan') {
    appEventBus().fireEvent(new StoreVaultEvent(task_type))
  } else if (route) {
    if (route === '/bill') trackManageManualShow('小助手任务')
    void pushRoute(route)
  } else {
    showToast('无效路由')
  }
}
