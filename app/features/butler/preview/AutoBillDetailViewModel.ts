import { getLogger } from '../../../core/log'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { ownTextMessage } from './previewMessages'
import { ScriptedThreadViewModel } from './ScriptedThreadViewModel'

const longestComment = 30

/** Plays comments under the bills of a day. */
export class AutoBillDetailViewModel extends ScriptedThreadViewModel {
  protected readonly log = getLogger('AutoBillDetailViewModel')
  protected readonly isKeeper = false

  async comment(): Promise<void> {
    await showKeyboardInputSheet({
      hintText: '说点什么吧',
      maxLength: longestComment,
      buttonText: '评论',
      onSubmit: (text) => this.send(text),
    })
  }

  private send(text: string): void {
    if (text.trim() === '') return
    dismissOverlay(keyboardInputTag)
    this.add(ownTextMessage(text, ''))
    this.playScriptedReplies(text)
  }
}
