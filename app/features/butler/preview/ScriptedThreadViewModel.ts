import { FlowChatThreadModel, type ThreadMessageItem } from '../../../../shared/records/promotion'
import { BaseViewModel } from '../../../core/BaseViewModel'
import type { Logger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { pause } from '../../../core/pause'
import type { ImMessage } from '../../chat/imTypes'
import { buildKeeperChatMessage } from './previewMessages'

/** Plays the script of a chat or of comments. Nothing of it leaves the phone. */
export abstract class ScriptedThreadViewModel extends BaseViewModel {
  /** The oldest first. */
  readonly messages = new Observable<readonly ImMessage[]>([])

  protected abstract readonly log: Logger
  /** Whether the butler says the lines of the script. */
  protected abstract readonly isKeeper: boolean

  constructor(readonly thread: FlowChatThreadModel = FlowChatThreadModel.fromJson({})) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.messages])
    if (this.thread.pre_msg.length === 0) this.log.info('没有配置优先消息')
    void this.play(this.thread.pre_msg)
  }

  protected add(message: ImMessage): void {
    this.messages.value = [...this.messages.value, message]
  }

  protected playScriptedReplies(text: string): void {
    const { msg } = this.thread
    const exchange = msg?.find(({ input }) => input.content === text)
    if (exchange) void this.play(exchange.reply)
    else this.log.info(msg?.length ? `没有找到对应的发送消息，输入字符为${text}` : '没有配置发送消息')
  }

  /** One line after the other, each after its own pause. */
  private async play(lines: readonly ThreadMessageItem[]): Promise<void> {
    const { isKeeper } = this
    for (const line of lines) {
      const message = buildKeeperChatMessage(line, this.thread.type, { isKeeper })
      await pause(line.duration * 1000)
      if (this.disposed) return
      this.add(message)
    }
  }
}
