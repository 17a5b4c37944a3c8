import { ValueNotifier } from '../../../core/Observable'
import { Permission } from '../../../host/permissions'
import { requestPermissionWithGuide } from '../../../ui/permissions/requestPermissionWithGuide'

export type InputMode = 'text' | 'voice'

/** How somebody writes to the butler. The page and its cards share it with the field. */
export class ChatInputController {
  readonly inputMode = new ValueNotifier<InputMode>('text')
  private field: HTMLTextAreaElement | null = null

  readonly takeField = (field: HTMLTextAreaElement | null): void => {
    this.field = field
  }

  showKeyboardForText(): void {
    this.inputMode.value = 'text'
    // The field may only just come back.
    queueMicrotask(() => this.field?.focus())
  }

  hideChatKeyboard(): void {
    this.field?.blur()
  }

  async toggleInputMode(): Promise<void> {
    if (this.inputMode.value === 'voice') {
      this.inputMode.value = 'text'
      return
    }
    const answer = await requestPermissionWithGuide(Permission.microphone, {
      title: '请前往打开麦克风权限',
      explanation: '麦克风权限将用于语音消息的录入。',
      nextText: '去打开',
    })
    if (answer === 'granted') this.inputMode.value = 'voice'
  }
}
