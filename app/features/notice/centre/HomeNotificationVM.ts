import type { BillFlowModel } from '../../../../shared/records/bill'
import {
  type NoticeItemModel,
  NotificationSummary,
  NotificationType,
} from '../../../../shared/records/notice'
import { textForm } from '../../../../shared/textForm'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable, ValueNotifier } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { isWebAddress, type WebPageArgs } from '../../../core/webRoute'
import { apiPut } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { showToast } from '../../../ui/toast'
import { RegisterSuccessEvent } from '../../account/events'
import { userService } from '../../account/UserService'
import { askForBill, openBillDetail } from '../../bill/detail/openBillDetail'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { BottomNavigatorType } from '../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../home/events'
import { pushRoute } from '../../home/navigation'
import { HomeStartDayEvent } from '../../mine/events'
import { loadNotificationSummary, newestNotices } from '../notificationStore'
import { NotifySetVM } from '../settings/NotifySetVM'

const name = 'HomeNotificationPage'
const billRoute = '/bill/select_transaction_details'
const read = 1

/**
 * The message centre. What is under the finger changes only by its own loads, not whenever the partner does something.
 */
export class HomeNotificationVM extends BaseViewModel {
  /** What the bell has counted shows at once. */
  readonly summary = new Observable(newestNotices().value ?? NotificationSummary.fromJson({}))
  readonly loadState = new Observable<NetLoadState>(newestNotices().value ? 'done' : 'loading')
  readonly tab = new ValueNotifier<NotificationType>(NotificationType.message)
  /** For the invitation to hear of comments. */
  readonly notifySettings = new NotifySetVM({ page: this })

  override initViewModel(): void {
    trackEvent('notice_show')
    this.watchObservables([this.summary, this.loadState])
    this.notifySettings.initViewModel()
    void this.fetchNotificationSummary()
    const reload = () => void this.fetchNotificationSummary()
    const bus = appEventBus()
    this.keep(
      bus.subscribeEvent(RegisterSuccessEvent, reload, `${name}RegisterSuccessEvent`),
      // What showed without the server may be old.
      bus.subscribeEvent(LiveStreamOpenedEvent, reload, `${name}LiveStreamOpenedEvent`),
      newestNotices().subscribe(() => this.loadState.value !== 'done' && this.showNewest()),
      () => this.notifySettings.disposeViewModel(),
    )
  }

  /** What has come once stays when a later load fails. */
  async fetchNotificationSummary(): Promise<void> {
    if (await loadNotificationSummary()) this.showNewest()
    else if (this.loadState.value === 'loading') this.loadState.value = 'error'
  }

  private showNewest(): void {
    const { value } = newestNotices()
    if (!value) return
    this.summary.value = value
    this.loadState.value = 'done'
  }

  retry(): Promise<void> {
    this.loadState.value = 'loading'
    return this.fetchNotificationSummary()
  }

  async openNotice(notice: NoticeItemModel, type: NotificationType): Promise<void> {
    const isMessage = type === NotificationType.message
    trackEvent('notice_content_ck', { notice_name: isMessage ? notice.content : notice.title })
    const isAboutBillOnly = isMessage && !notice.route && !notice.link
    if (!isAboutBillOnly) await this.openNoticeTarget(notice, type)
    else if (notice.flow_id !== 0) await this.openNoticeFlow(notice)
  }

  /** Whatever it leads to, and nothing: a tap takes its dot away. */
  private async openNoticeTarget(notice: NoticeItemModel, type: NotificationType): Promise<void> {
    // Its words may be the partner's.
    const { title: _title, content: _content, image: _image, ...plain } = notice
    const log = (text: string) =>
      getLogger('AppLog').info(`${type.label}${text}${textForm('NoticeItemModel', plain)}`)
    try {
      const isOpened = await this.openNoticeLinkOrRoute(notice)
      if (!isOpened) log(`消息：${notice.id}无链接，点击后直接消失小红点: `)
    } catch {
      return log('链接跳转失败: ')
    }
    await this.markNoticeRead(notice, type)
  }

  private async openNoticeLinkOrRoute({ link, route, ...notice }: NoticeItemModel): Promise<boolean> {
    if (isWebAddress(link)) {
      await appRouter().push('/web', { url: link, needPopControl: true } satisfies WebPageArgs)
      return true
    }
    if (route === billRoute) void this.openNoticeBill(notice)
    else if (route) this.openNoticeRoute(route)
    return route !== ''
  }

  private openNoticeRoute(route: string): void {
    const [path, query] = route.split('?')
    if (path === '/home') this.openHomeTabFromNotice(new URLSearchParams(query).get('tab') ?? '')
    else void pushRoute(route, path === '/welfare_center' ? { from: '通知-活动' } : {})
  }

  /** The tab stands below this page already. */
  private openHomeTabFromNotice(value: string): void {
    const tab = BottomNavigatorType.members.find((tab) => tab.value === Number(value))
    if (!tab) return
    if (tab === BottomNavigatorType.mine) appEventBus().fireEvent(new HomeStartDayEvent())
    appRouter().popPageOf(this)
    appEventBus().fireEvent(new SwitchHomeTabEvent(tab))
  }

  private async markNoticeRead({ id, status }: NoticeItemModel, type: NotificationType): Promise<void> {
    if (status === read) return
    const path = type === NotificationType.campaign ? 'campaign/' : ''
    await apiPut(`/api/notification/${path}${id}`, {}, null, { isAsked: false })
    await this.fetchNotificationSummary()
  }

  private async openNoticeFlow(notice: NoticeItemModel): Promise<void> {
    void apiPut(`/api/notification/${notice.id}`, {}, null, { isAsked: false })
    await this.openNoticeBill(notice)
  }

  /** Whoever has seen the bill has read everything about it, and one that is gone takes its notices along. */
  private async openNoticeBill(notice: Pick<NoticeItemModel, 'flow_id' | 'reaction_id'>): Promise<void> {
    const bill = await askForBill(notice.flow_id)
    if (bill) {
      if (notice.reaction_id && !isChosenByPartner(bill, notice.reaction_id)) showToast('已撤回表情')
      await openBillDetail({ date: bill.datetime, item: bill, source: '评论消息通知' })
    }
    await this.fetchNotificationSummary()
  }
}

function isChosenByPartner({ reactions }: BillFlowModel, reactionId: string): boolean {
  const partner = userService().getFriendInfo()?.id
  const reaction = reactions?.find(({ id }) => id === reactionId)
  return reaction !== undefined && partner != null && reaction.user_ids.includes(partner)
}
