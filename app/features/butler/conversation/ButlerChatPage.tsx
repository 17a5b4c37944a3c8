import { useEffect } from 'react'
import { appRouter } from '../../../core/router'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { RoundBackButton } from '../../../ui/buttons'
import settings from '../../../ui/icons/settings.svg'
import { pointsOf } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { ButlerSkeletonView } from '../figure/ButlerSkeletonView'
import styles from './ButlerChatPage.module.css'
import { ChatInput } from './ChatInput'
import { KeeperAnsweringIndicator } from './cards/KeeperAnsweringIndicator'
import { ImMessageListView } from './ImMessageListView'
import type { ImViewModel } from './ImViewModel'
import { KeeperChatInputBar } from './KeeperChatInputBar'
import { QuickQuestions } from './QuickQuestions'
import { ReceivingSign } from './ReceivingSign'
import { HoldToTalkButton } from './voice/HoldToTalkButton'

/** Two people and their butler write to each other. */
export function ButlerChatPage({ viewModel }: { viewModel: ImViewModel }) {
  const list = useObservable(viewModel.list)
  const isBusy = useObservable(viewModel.aiBusy)
  const bubbles = useObservable(viewModel.bubbles)
  const { covers } = useObservable(onScreenKeyboard())
  useEffect(() => viewModel.comeIntoView(), [viewModel])
  return (
    <ChatInput value={viewModel.input}>
      <main className={styles.page} style={{ paddingBottom: pointsOf(covers) }} aria-label="小管家聊天">
        <Header viewModel={viewModel} />
        <KeeperChatInputBar
          onSend={viewModel.typed.send}
          voice={<HoldToTalkButton voice={viewModel.voice} />}
        />
        <QuickQuestions bubbles={bubbles} onAsk={(bubble) => viewModel.askBubble(bubble)} />
        {list ? (
          <ImMessageListView key={list.conversationId} list={list}>
            {isBusy && <KeeperAnsweringIndicator />}
          </ImMessageListView>
        ) : (
          <div className={styles.empty} />
        )}
      </main>
    </ChatInput>
  )
}

function Header({ viewModel }: { viewModel: ImViewModel }) {
  const isReconnecting = useObservable(viewModel.reconnecting)
  return (
    <header className={styles.header} onPointerDown={() => viewModel.input.hideChatKeyboard()}>
      <RoundBackButton fill="none" shadow="none" />
      {isReconnecting ? (
        <ReceivingSign />
      ) : (
        <ButlerSkeletonView queue={viewModel.animations} width={52} height={52} />
      )}
      <TapGuard
        className={styles.settings}
        aria-label="聊天设置"
        onTap={() => appRouter().push('/butler/im_setting')}
      >
        <img src={settings} alt="" width={24} height={24} />
      </TapGuard>
    </header>
  )
}
