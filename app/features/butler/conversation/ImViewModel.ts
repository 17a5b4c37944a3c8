import { ButlerTaskList } from '../../../../shared/records/butler'
import { ChatTextListModel, type ChatTextModel } from '../../../../shared/records/chat'
import { generateCompactUuid, type TMMessage } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { connectivityService } from '../../../host/ConnectivityService'
import { initWithLocation } from '../../../host/lastLocation'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { apiGet } from '../../../net/apiRequest'
import { Retry } from '../../../net/Retry'
import { showToast } from '../../../ui/toast'
import { UserInfoChangedEvent, UserProfileRefreshedEvent } from '../../account/events'
import { userService } from '../../account/UserService'
import { ChangeCurrencyEvent } from '../../book/events'
import { currentGroupId } from '../../chat/conversations'
import { imService } from '../../chat/IMService'
import { loginImAccount } from '../../chat/imSignIn'
import { mxim } from '../../chat/MXIM'
import { promptAiChatNotification } from '../../notice/prompts/notifyPrompts'
import { butlerService } from '../ButlerService'
import { ButlerAnimationQueue } from '../figure/ButlerAnimationQueue'
import { ChatInputController } from './ChatInputController'
import { ImRefreshEvent } from './events'
import { ImMessageList } from './ImMessageList'
import { sendKeeperChatMessage, typedToKeeper } from './KeeperChat'
import { uploadVoiceMessage } from './voice/uploadVoiceMessage'
import { VoiceInput } from './voice/VoiceInput'
import { voicePlayer } from './voice/VoicePlayer'

/** Two people and their butler write to each other. */
export class ImViewModel extends BaseViewModel {
  /** None until it is known which group is theirs. */
  readonly list = new Observable<ImMessageList | null>(null)
  readonly typed = this.share(typedToKeeper)
  readonly input = new ChatInputController(this.typed.text)
  readonly voice = new VoiceInput(uploadVoiceMessage)
  readonly animations = new ButlerAnimationQueue('聊天页')
  /** The butler is answering. */
  readonly aiBusy = new Observable(false)
  /** The network is back, and the chat not yet. */
  readonly reconnecting = new Observable(false)
  readonly keyboardShown = new Observable(false)
  /** The input area's lengths. */
  readonly inputExtentLarge = new Observable(70)
  readonly inputExtentSmall = new Observable(52)
  readonly bubbles = new Observable<readonly ChatTextModel[]>([])
  private readonly retry = new Retry(() => this.loadKeeperBubbles())
  /** The questions are fewer for a butler that was told not to answer. */
  private isAnswering = butlerService().currentButlerInfo?.reply

  override initViewModel(): void {
    // The page may lie in the stack twice.
    const key = generateCompactUuid()
    const { isOnline } = connectivityService()
    const showAnew = () => this.list.valueOrNull?.loadNewest()
    this.keep(
      imService().addMessageHandler((message) => this.onMessage(message), `ImViewModel${key}`),
      appEventBus().subscribeEvent(ImRefreshEvent, showAnew, `ImRefreshEvent${key}`),
      // Both stand on the cards of bills.
      appEventBus().subscribeEvent(ChangeCurrencyEvent, showAnew, `ImRefreshCurrency${key}`),
      appEventBus().subscribeEvent(UserInfoChangedEvent, showAnew, `ImRefreshNames${key}`),
      appEventBus().subscribeEvent(
        UserProfileRefreshedEvent,
        () => this.openGroup(),
        `ImRefreshUserInfo${key}`,
      ),
      butlerService().butlerStateStream.subscribe(() => this.followButler()),
      onScreenKeyboard().subscribe(() => this.followKeyboard()),
      this.input.isSending.subscribe(() => this.takeOutArrived()),
      isOnline.subscribe(() => void this.reconnect()),
      () => this.retry.stop(),
      initWithLocation(),
      () => this.list.valueOrNull?.disposeViewModel(),
      () => voicePlayer().stop(),
    )
    void this.typed.ready.then(() => this.takeOutArrived())
    this.openGroup()
    void this.loadKeeperBubbles()
    trackEvent('AI_chat_page_show')
  }

  /** Until the returned function is called, messages count as seen. */
  readonly comeIntoView = (): (() => void) => {
    mxim().pagesInView.add(this)
    return () => mxim().pagesInView.delete(this)
  }

  async askBubble({ content, chat_text }: ChatTextModel): Promise<void> {
    trackEvent('ai_bubble_bottom_ck', { bottom_text: content })
    if (this.aiBusy.value) return
    if (!(await sendKeeperChatMessage(chat_text))) showToast('发送失败')
  }

  private openGroup(): void {
    const groupId = currentGroupId()
    if (!groupId || this.list.valueOrNull?.conversationId === groupId) return
    this.list.valueOrNull?.disposeViewModel()
    const list = new ImMessageList(groupId)
    list.messages.subscribe(() => this.takeOutArrived())
    list.initViewModel()
    this.list.value = list
  }

  /** What stands in the chat doesn't wait in the field, though its answer got lost. */
  private takeOutArrived(): void {
    if (this.input.isSending.value) return
    const text = this.typed.arrivedIn(this.list.valueOrNull?.messages.value ?? [])
    // It may wait in the field of another window.
    if (!text || !this.input.text.value.startsWith(text)) return
    this.typed.forgetUnanswered()
    this.input.takeOut(text)
  }

  private followKeyboard(): void {
    const isShown = onScreenKeyboard().value.height > 0
    this.keyboardShown.value = isShown
    this.inputExtentLarge.value = isShown ? 116 : 70
    this.inputExtentSmall.value = isShown ? 76 : 52
  }

  private followButler(): void {
    this.openGroup()
    this.animations.followMood()
    const { isAnswering } = this
    this.isAnswering = butlerService().currentButlerInfo?.reply
    if (this.isAnswering !== isAnswering) void this.loadKeeperBubbles()
  }

  private onMessage(message: TMMessage): void {
    const state = message.bodyOf('aiState')
    if (state) {
      this.aiBusy.value = state.status === 0
      if (state.status === 1) void promptAiChatNotification()
    }
    if (message.type.name === 'butlerBubble')
      this.animations.enqueueButlerAnimations(ButlerTaskList.fromJson(message.raw).list, '聊天页')
  }

  private async loadKeeperBubbles(): Promise<void> {
    const reply = await apiGet('/api/keeper/bubbles', ChatTextListModel)
    if (this.disposed) return
    this.retry.heed(reply)
    this.bubbles.value = reply.dataOnSuccess?.list ?? this.bubbles.value
  }

  /** What came while the network was away comes now; whoever reads further up stays there. */
  private async reconnect(): Promise<void> {
    const { im_name: name, im_token: token } = userService().getUserInfo() ?? {}
    if (!connectivityService().isOnline.value || !name || !token) return
    this.reconnecting.value = true
    await loginImAccount(name, token, (isLoggedIn) => {
      if (this.disposed) return
      this.reconnecting.value = false
      if (isLoggedIn) void this.list.valueOrNull?.loadNewest()
      else getLogger('ImViewModel').info('聊天重连登录失败~~~')
    })
  }
}
