import { ValueNotifier } from '../../../core/Observable'
import { Permission } from '../../../host/permissions'
import { requestPermissionWithGuide } from '../../../ui/permissions/requestPermissionWithGuide'

export type InputMode = 'text' | 'voice'

/** How somebody writes to the butler. The page and its cards share it with the field. */
export class ChatInputController {
  readonly inputMode = new ValueNotifier<InputMode>('text')
  readonly isSending = new ValueNotifier(false)
  private field: HTMLTextAreaElement | null = null

  /** @param text what stands in the field */
  constructor(readonly text = new ValueNotifier('')) {}

  readonly takeField = (field: HTMLTextAreaElement | null): void => {
    this.field = field
  }

  type(text: string): void {
    this.text.value = text
  }

  /** @param send false when the text wasn't taken: it stays then */
  async submit(send: (text: string) => Promise<boolean>): Promise<void> {
    if (this.isSending.value) return
    const text = this.text.value
    this.isSending.value = true
    if (await send(text)) this.takeOut(text)
    this.isSending.value = false
  }

  /** Somebody may have typed on since it was sent: the rest is a text of its own. */
  takeOut(sent: string): void {
    const { value: typed } = this.text
    if (typed.startsWith(sent)) this.type(typed.slice(sent.length).replace(/^[，,、\s]+/, ''))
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
