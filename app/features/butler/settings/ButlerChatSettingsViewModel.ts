import { characterCount, firstCharacters } from '../../../../shared/characters'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { getStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { apiPut } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { chooseAvatar } from '../../account/chooseAvatar'
import { clearAllChatHistory, currentGroupId } from '../../chat/conversations'
import { mxim } from '../../chat/MXIM'
import { butlerService } from '../ButlerService'
import { ImRefreshEvent } from '../conversation/events'

/** How the butler answers in the chat, and what becomes of the chat. */
export class ButlerChatSettingsViewModel extends BaseViewModel {
  /** The partner may change it too. */
  readonly butler = butlerService().butlerStateStream

  readonly blockImMessages = new Observable(getStoreValue(false, 'is_block_im_msg', commonStore()))

  override initViewModel(): void {
    trackEvent('AI_set_page_show')
    // A link may lead here before any page of the butler has asked for it.
    void butlerService().fetchButlerState()
  }

  async toggleButlerReply(): Promise<void> {
    const reply = !(this.butler.valueOrNull?.reply ?? true)
    if (await this.save({ reply }))
      trackCmgoEvent('AI.Message.Switch.CK', { 点击后状态: reply ? '开' : '关' })
  }

  async toggleButlerChatter(): Promise<void> {
    const chatter = !(this.butler.valueOrNull?.chatter ?? true)
    if (await this.save({ chatter }))
      trackEvent('AI_set_chatterbox_ck', { status: chatter ? '打开' : '关闭' })
  }

  async updateButlerAvatar(): Promise<void> {
    const avatar = await chooseAvatar()
    if (avatar) await this.save({ avatar })
  }

  async confirmClearChatHistory(): Promise<void> {
    const isConfirmed = await showCustomMessageDialog({
      title: '确定清空聊天记录吗？',
      content: '清空后聊天记录页的所有数据都无法恢复',
      buttons: 'both',
    })
    if (!isConfirmed) return
    const group = currentGroupId()
    const isCleared = await whileLoading(() => clearAllChatHistory(group))
    showToast(isCleared ? '清除成功' : '清除失败，请稍后再试')
    if (!isCleared) return
    await mxim().resetImConversation(group)
    appEventBus().fireEvent(new ImRefreshEvent())
  }

  /** True once the server has taken it and the app shows it. */
  private async save(changes: { reply?: boolean; chatter?: boolean; avatar?: string }): Promise<boolean> {
    const { isSuccess } = await whileLoading(() => apiPut('/api/keeper', changes))
    if (!isSuccess) return false
    const butler = this.butler.valueOrNull
    if (butler) this.butler.value = { ...butler, ...changes }
    void butlerService().fetchButlerState()
    return true
  }
}

const longestPersona = 55

export const truncatePersonaText = (text: string): string =>
  characterCount(text) > longestPersona ? `${firstCharacters(text, longestPersona)}...` : text
