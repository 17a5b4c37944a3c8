import { isJsonObject, readJsonString } from '../../../shared/json'
import { TMMessageBodyType } from '../../../shared/records/message'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { pause } from '../../core/pause'
import { appRouter } from '../../core/router'
import { copyText } from '../../host/device'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { imService } from '../chat/IMService'
import { openHomeTabFromRoute } from '../home/navigation'
import { lookUpPartner } from './lookUpPartner'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import { bindTumoQuiely } from './mascotPartner'
import { followMatchCode, ownMatchCode } from './ownMatchCode'
import { refreshMatchState } from './refreshMatchState'
import { type InviteChannel, shareMatchInvite } from './shareMatchInvite'

const longestCode = 8

/** What follows plays over the home tab, wherever the person came from. */
async function goHomeAfterMatch(): Promise<void> {
  await openHomeTabFromRoute('/home')
  await pause(300)
}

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
      followMatchCode(() => {
        this.matchCode.value = ownMatchCode()
      }),
    )
  }

  typePartnerCode(text: string): void {
    this.partnerCode.value = text.replaceAll(/\D/g, '').slice(0, longestCode)
  }

  async copyMatchCode(): Promise<void> {
    this.trackClick('复制匹配码')
    if (await copyText(this.knownCode)) showToast('复制成功')
  }

  async findPartner(): Promise<void> {
    this.trackClick('立即匹配')
    const code = this.partnerCode.value
    const partner = await lookUpPartner(code)
    if (!partner) return
    await goHomeAfterMatch()
    void showMatchConfirmDialog(partner, code)
  }

  async inviteBy(channel: InviteChannel): Promise<void> {
    this.trackClick(channel === 'tencent_chat' ? '分享qq' : '分享微信')
    await shareMatchInvite(channel, this.knownCode, '攒钱')
  }

  /** The mascot takes the partner's place. */
  async skipMatching(): Promise<void> {
    this.trackClick('跳过匹配单人使用')
    const isBound = await whileLoading(() => bindTumoQuiely(true))
    showToast(isBound ? '绑定小啾朵成功' : '绑定小啾朵失败')
    if (isBound) appRouter().popPageOf(this)
  }

  refreshMatchState(): Promise<void> {
    return refreshMatchState(goHomeAfterMatch)
  }

  /** Whoever is quicker than the server passes on what the phone knows. */
  private get knownCode(): string {
    return this.matchCode.value || ownMatchCode()
  }

  private async loadMatchCode(): Promise<void> {
    const reply = (await apiGet('/api/match/code')).dataOnSuccess
    if (isJsonObject(reply)) this.matchCode.value = readJsonString(reply, 'code')
  }

  trackClick(action: string): void {
    trackEvent('match_page_ck', { action, duration: Date.now() - this.openedAt })
  }
}
