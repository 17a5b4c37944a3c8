import { ChatTextListModel, type ChatTextModel } from '../../../../shared/records/chat'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { initWithLocation } from '../../../host/lastLocation'
import { apiGet } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { currentGroupId } from '../../chat/conversations'
import { butlerService } from '../ButlerService'
import { ChatInputController } from '../conversation/ChatInputController'
import { VoiceInput } from '../conversation/voice/VoiceInput'
import { voicePlayer } from '../conversation/voice/VoicePlayer'
import { ownTextMessage, ownVoiceMessage } from './previewMessages'
import { ScriptedThreadViewModel } from './ScriptedThreadViewModel'

/** Plays a chat with the butler. */
export class AutoImViewModel extends ScriptedThreadViewModel {
  readonly input = new ChatInputController()
  readonly bubbles = new Observable<readonly ChatTextModel[]>([])
  /** A tap on a question does nothing meanwhile. */
  readonly busy = new Observable(false)
  /** The top bar says so. */
  readonly receiving = new Observable(false)
  /** The input area's lengths. */
  readonly inputExtentLarge = new Observable(70)
  readonly inputExtentSmall = new Observable(52)
  /** Who has no chat sees none. */
  readonly groupId = new Observable('')
  protected readonly log = getLogger('AutoImViewModel')
  protected readonly isKeeper = true

  readonly voice = new VoiceInput(async (recording) => {
    const url = URL.createObjectURL(recording.sound)
    this.keep(() => URL.revokeObjectURL(url))
    this.add(ownVoiceMessage(url, recording))
    return true
  })

  override initViewModel(): void {
    this.groupId.value = currentGroupId()
    void this.loadPreviewKeeperBubbles()
    super.initViewModel()
    this.keep(initWithLocation(), () => voicePlayer().stop())
    // Nobody may have opened the butler yet, and without it there is no field.
    void butlerService().fetchButlerState()
  }

  readonly send = async (text: string): Promise<boolean> => {
    if (!text) {
      showToast('请输入有效内容~')
      return false
    }
    this.add(ownTextMessage(text))
    this.playScriptedReplies(text)
    return true
  }

  /** The script has no answer to these. */
  askBubble({ chat_text }: ChatTextModel): void {
    if (!this.busy.value) this.add(ownTextMessage(chat_text))
  }

  private async loadPreviewKeeperBubbles(): Promise<void> {
    const { dataOnSuccess } = await apiGet('/api/keeper/bubbles', ChatTextListModel)
    if (dataOnSuccess?.list) this.bubbles.value = dataOnSuccess.list
  }
}
