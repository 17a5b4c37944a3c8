import { dismissOverlay } from '../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../ui/sheets/KeyboardInputSheet'

/** Nothing when the person puts the sheet away. */
export async function askForText(): Promise<string | undefined> {
  let sent: string | undefined
  await showKeyboardInputSheet({
    hintText: '说点什么吧',
    maxLength: 100,
    buttonText: '发送',
    onSubmit(text) {
      if (text.trim() === '') return
      sent = text
      dismissOverlay(keyboardInputTag)
    },
  })
  return sent
}
