import { parseTMMessage, type TMMessage } from '../../../shared/records/message'
import { getLogger } from '../../core/log'
import { NewestByKey } from '../../core/NewestByKey'
import { single } from '../../core/single'
import type { ImClientListener, ImMessageBody } from './imTypes'
import { mxim } from './MXIM'

type MessageHandler = (message: TMMessage, sender: string) => unknown

/** The hub of command messages: each goes to every handler, one after another. */
export class IMService implements ImClientListener {
  private readonly log = getLogger('IMService')
  private readonly handlers = new NewestByKey<MessageHandler>()
  private isFirstReset = true

  /** Of several handlers with one name the newest hears. The returned function removes this one only. */
  addMessageHandler(handler: MessageHandler, name: string): () => void {
    return this.handlers.add(name, handler)
  }

  onCommand({ text, sender }: ImMessageBody): Promise<void> {
    return this.onCmdMessage(text, sender)
  }

  /** Each run of the app begins with a chat that was loaded anew. */
  resetChatCachesOnce(): void {
    if (this.isFirstReset) mxim().forgetLoaded()
    this.isFirstReset = false
  }

  async onCmdMessage(text: string | null, sender = ''): Promise<void> {
    this.log.info(`onCmdMessage: ${text}`)
    if (text === null) return
    let message: TMMessage
    try {
      message = parseTMMessage(text)
    } catch (error) {
      this.log.severe(`TM消息解析异常 ${error}`, error)
      return
    }
    // Handlers may come and go meanwhile without changing who hears this message.
    for (const [name, handler] of this.handlers.entries()) {
      try {
        await handler(message, sender)
      } catch (error) {
        this.log.severe(`消息转发异常${name} ${error}`, error)
      }
    }
  }
}

export const imService = single(() => new IMService())
