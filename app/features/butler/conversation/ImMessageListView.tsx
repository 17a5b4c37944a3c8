import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { CustomMessageType } from '../../../../shared/records/chat'
import { useLoadMore } from '../../../ui/useLoadMore'
import { useLongPress } from '../../../ui/useLongPress'
import { useObservable } from '../../../ui/useObservable'
import type { ImMessageBody } from '../../chat/imTypes'
import { ChatMessageCard } from './cards/ChatMessageCard'
import { type HistoryState, type ImMessageList, messageTimeLabel } from './ImMessageList'
import styles from './ImMessageListView.module.css'
import { kindOfMessage } from './keeperMessages'
import { showMessageMenu } from './showMessageMenu'

interface Props {
  list: ImMessageList
  /** Below the newest message. */
  children: ReactNode
}

/** A conversation. It rests on its newest message, and whoever reads further up stays there. */
export function ImMessageListView({ list, children }: Props) {
  const messages = useObservable(list.messages)
  const history = useObservable(list.history)
  const scroller = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const oldest = useRef<HTMLDivElement>(null)
  const canLoad = messages.length > 0 && history !== 'complete'
  useLoadMore(scroller, content, oldest, canLoad ? () => list.loadOlder() : undefined)
  useStayWhileReading(scroller, messages[0]?.id)
  return (
    <div ref={scroller} className={styles.scroller} role="log" aria-label="聊天记录">
      <div ref={content}>
        <div ref={oldest} />
        <ChatHistoryLoadFooter state={history} />
        {messages
          .map((message, index) => (
            <Row key={message.id} list={list} message={message} older={messages[index + 1]} />
          ))
          .reverse()}
        {children}
      </div>
    </div>
  )
}

/** The distance to the end stays by itself; a message that comes in there must not push away what is read. */
function useStayWhileReading(scroller: { current: HTMLElement | null }, newest: string | undefined): void {
  const height = useRef(0)
  const shown = useRef(newest)
  useLayoutEffect(() => {
    const list = scroller.current
    if (!list) return
    const { scrollHeight, scrollTop } = list
    if (shown.current !== newest && scrollTop < -1) list.scrollTop -= scrollHeight - height.current
    shown.current = newest
    height.current = scrollHeight
  })
}

function ChatHistoryLoadFooter({ state }: { state: HistoryState }) {
  if (state !== 'loading' && state !== 'failed') return null
  return (
    <p className={styles.history} role="status">
      {state === 'loading' && <i />}
      {state === 'loading' ? '加载中' : '加载失败'}
    </p>
  )
}

interface RowProps {
  list: ImMessageList
  message: ImMessageBody
  older: ImMessageBody | undefined
}

function Row({ list, message, older }: RowProps) {
  useEffect(() => list.markAsRead(message), [list, message])
  const shown = list.wrapImMessage(message)
  const time = kindOfMessage(shown) === CustomMessageType.summary ? null : messageTimeLabel(message, older)
  const hold = useLongPress<HTMLDivElement>(
    kindOfMessage(shown) ? undefined : (bubble) => showMessageMenu(shown, bubble),
  )
  return (
    <div className={styles.message}>
      {time && <time className={styles.time}>{time}</time>}
      <div {...hold}>
        <ChatMessageCard message={shown} />
      </div>
    </div>
  )
}
