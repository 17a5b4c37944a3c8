import { readJsonString } from '../../../shared/json'
import { formatPlaceholders } from '../../../shared/placeholders'
import { TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { copyText } from '../../host/device'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { imService } from '../chat/IMService'
import { MatchStateEvent, UserInfoChangedEvent } from './events'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import { refreshUserProfile } from './profileSync'
import { userService } from './UserService'

const longestCode = 8

/** One's own code to pass on, and the partner's to type. */
export class MatchWithFriendViewModel extends BaseViewModel {
  readonly matchCode = new Observable('')
  readonly partnerCode = new Observable('')
  private readonly openedAt = Date.now()

  /** `from` names the place that asked for a partner. */
  constructor(private readonly from: string) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.matchCode, this.partnerCode])
    trackEvent('match_page_show', this.from ? { from: this.from } : {})
    void this.loadMatchCode()
    this.keep(
      imService().addMessageHandler((message) => {
        if (message.type === TMMessageBodyType.match) appRouter().popPageOf(this)
      }, 'MatchWithFriendViewModel'),
    )
  }

  typePartnerCode(text: string): void {
    this.partnerCode.value = text.replaceAll(/\D/g, '').slice(0, longestCode)
  }

  async copyMatchCode(): Promise<void> {
    this.trackClick('复制匹配码')
    if (await copyText(this.matchCode.value)) showToast('复制成功')
  }

  async findPartner(): Promise<void> {
    this.trackClick('立即匹配')
    const code = this.partnerCode.value
    if (!code) {
      showToast('请输入匹配码')
      return
    }
    const path = formatPlaceholders('/api/user/profile/%1', [code])
    const reply = await whileLoading(() => apiGet(path))
    if (!reply.dataOnSuccess) {
      showToast(reply.msg, { replace: true })
      return
    }
    await appRouter().go('/home')
    void showMatchConfirmDialog(reply.dataOnSuccess, code)
  }

  /** Silent when there is still no partner. */
  async refreshMatchState(): Promise<void> {
    const isFresh = await whileLoading(refreshUserProfile)
    if (!isFresh || !userService().isMatched()) return
    await appRouter().go('/home')
    appEventBus().fireEvent(new UserInfoChangedEvent())
    appEventBus().fireEvent(new MatchStateEvent(true))
  }

  private async loadMatchCode(): Promise<void> {
    const reply = (await apiGet('/api/match/code')).dataOnSuccess
    if (reply) this.matchCode.value = readJsonString(reply, 'code')
  }

  trackClick(action: string): void {
    trackEvent('match_page_ck', { action, duration: Date.now() - this.openedAt })
  }
}
