import { type ClipboardEvent, type KeyboardEvent, type ReactNode, useEffect } from 'react'
import type { ButlerInfo } from '../../../../shared/records/butler'
import { appRouter } from '../../../core/router'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { GrowingField } from '../../../ui/GrowingField'
import keyboardIcon from '../../../ui/icons/keyboard.svg'
import voiceIcon from '../../../ui/icons/voice.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { butlerService } from '../ButlerService'
import { useChatInput } from './ChatInput'
import { cleanUnsupportedChars } from './cleanUnsupportedChars'
import { joinLines } from './joinLines'
import styles from './KeeperChatInputBar.module.css'

const longestText = 1000

interface Props {
  /** False when it wasn't taken: the text stays then. */
  onSend(text: string): Promise<boolean>
  /** In place of the field while somebody speaks. */
  voice?: ReactNode
}

export function KeeperChatInputBar(props: Props) {
  const butler = useObservable(butlerService().butlerStateStream)
  return butler && isKeeperSetupComplete(butler) ? <InputRow {...props} /> : <KeeperSetupPrompt />
}

/** It knows how to speak to the two. */
export const isKeeperSetupComplete = (butler: ButlerInfo): boolean =>
  Boolean(butler.self_nickname && butler.ta_nickname && butler.character_desc && butler.character_list.length)

function KeeperSetupPrompt() {
  return (
    <section className={styles.setup}>
      <div>
        <h2>完成小管家设置</h2>
        <p>开启聊天AI记账～</p>
      </div>
      <TapGuard onTap={() => appRouter().push('/butler/butler_setting_page')}>去设置</TapGuard>
    </section>
  )
}

function InputRow({ onSend, voice }: Props) {
  const input = useChatInput()
  const mode = useObservable(input.inputMode)
  const keyboard = useObservable(onScreenKeyboard())
  const text = useObservable(input.text)
  const isSending = useObservable(input.isSending)
  const isTyping = keyboard.height > 0
  useEffect(() => {
    if (!isTyping) input.hideChatKeyboard()
  }, [input, isTyping])

  const submitChatInput = () => void input.submit(onSend)
  const submitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
    event.preventDefault()
    submitChatInput()
  }
  const pasteAsOneLine = (event: ClipboardEvent) => {
    const pasted = event.clipboardData.getData('text')
    const line = joinLines(pasted)
    if (line === pasted) return
    event.preventDefault()
    // As if it was typed: it stands where the cursor is, and can be undone.
    document.execCommand('insertText', false, line)
  }
  return (
    <section className={styles.panel}>
      <div className={styles.row}>
        {voice && (
          <TapGuard
            className={styles.mode}
            aria-label={mode === 'text' ? '语音输入' : '键盘输入'}
            onTap={() => input.toggleInputMode()}
          >
            <img src={mode === 'text' ? voiceIcon : keyboardIcon} alt="" width={28} height={28} />
          </TapGuard>
        )}
        {voice && mode === 'voice' ? (
          voice
        ) : (
          <GrowingField
            ref={input.takeField}
            className={styles.field}
            aria-label="消息"
            placeholder="请输入"
            rows={1}
            maxLength={longestText}
            enterKeyHint="send"
            value={text}
            onChange={({ target, nativeEvent }) => {
              // An input method's letters are left alone until it has made its characters of them.
              const isComposing = 'isComposing' in nativeEvent && nativeEvent.isComposing === true
              input.type(isComposing ? target.value : cleanUnsupportedChars(target.value))
            }}
            onCompositionEnd={({ currentTarget }) => input.type(cleanUnsupportedChars(currentTarget.value))}
            onPaste={pasteAsOneLine}
            onKeyDown={submitOnEnter}
          />
        )}
        <button
          type="button"
          className={styles.send}
          aria-busy={isSending}
          // The keyboard stays for the next message.
          onMouseDown={(event) => event.preventDefault()}
          onClick={submitChatInput}
        >
          发送
        </button>
      </div>
      {!isTyping && <p className={styles.notice}>内容由AI生成，仅供参考</p>}
    </section>
  )
}
