import { useEffect, useRef } from 'react'
import { appRouter } from '../../../core/router'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { pointsOf } from '../../../ui/screen'
import { useObservable } from '../../../ui/useObservable'
import { ChatInput } from '../conversation/ChatInput'
import { KeeperChatInputBar } from '../conversation/KeeperChatInputBar'
import { QuickQuestions } from '../conversation/QuickQuestions'
import { HoldToTalkButton } from '../conversation/voice/HoldToTalkButton'
import styles from './AutoChatPage.module.css'
import type { AutoImViewModel } from './AutoImViewModel'
import { PreviewMessageCard } from './PreviewMessageCard'
import { PreviewTopBar } from './PreviewTopBar'

/** A chat with the butler that follows a script. */
export function AutoChatPage({ viewModel }: { viewModel: AutoImViewModel }) {
  const messages = useObservable(viewModel.messages)
  const bubbles = useObservable(viewModel.bubbles)
  const isReceiving = useObservable(viewModel.receiving)
  const groupId = useObservable(viewModel.groupId)
  const { covers } = useObservable(onScreenKeyboard())
  const chat = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new message brings its reader back to the end
  useEffect(() => void chat.current?.scrollTo({ top: 0 }), [messages])
  return (
    <ChatInput value={viewModel.input}>
      <main className={styles.page} style={{ paddingBottom: pointsOf(covers) }} aria-label="AI聊天">
        <PreviewTopBar isReceiving={isReceiving} onSettings={() => appRouter().push('/butler/im_setting')} />
        <div
          ref={chat}
          className={styles.chat}
          role="log"
          aria-label="聊天记录"
          onPointerUp={() => viewModel.input.hideChatKeyboard()}
        >
          <div>
            {groupId !== '' &&
              messages.map((message, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: messages only join at the end
                <PreviewMessageCard key={index} message={message} />
              ))}
          </div>
        </div>
        <KeeperChatInputBar onSend={viewModel.send} voice={<HoldToTalkButton voice={viewModel.voice} />} />
        <QuickQuestions bubbles={bubbles} onAsk={(bubble) => viewModel.askBubble(bubble)} />
      </main>
    </ChatInput>
  )
}
