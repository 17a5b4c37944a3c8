import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { CustomMessageType } from '../../../../shared/records/chat'
import { packageText } from '../../../core/texts/packageTexts'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { classes } from '../../../ui/classes'
import next from '../../../ui/icons/next.svg'
import { stayPlayed } from '../../../ui/motion/stayPlayed'
import { useLoadMore } from '../../../ui/useLoadMore'
import { useLongPress } from '../../../ui/useLongPress'
import { useObservable } from '../../../ui/useObservable'
import type { ImMessageBody } from '../../chat/imTypes'
import { mxim } from '../../chat/MXIM'
import { ButlerAvatarView } from '../ButlerAvatarView'
import { ChatMessageCard } from './cards/ChatMessageCard'
import { type HistoryState, type ImMessageList, messageTimeLabel } from './ImMessageList'
import styles from './ImMessageListView.module.css'
import { isOwnSideMessage, kindOfMessage } from './keeperMessages'
import { showMessageMenu } from './showMessageMenu'

/** So far before the end of the list older messages are loaded. */
const loadedAhead = 50
/** So far from the newest message it counts as out of sight, and a way back to it shows. */
const nearEnd = 60
const farFromEnd = 600

interface Props {
  list: ImMessageList
  /** Below the newest message. */
  children: ReactNode
}

/** A conversation. It rests on its newest message, and whoever reads further up stays there. */
export function ImMessageListView({ list, children }: Props) {
  const messages = useObservable(list.messages)
  const history = useObservable(list.history)
  const isInFront = useObservable(appLifecycleTracker().isForeground)
  const [distance, setDistance] = useState<'none' | 'some' | 'far'>('none')
  const scroller = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const oldest = useRef<HTMLDivElement>(null)
  /** Whoever has asked for the newest message reads nothing on the way. */
  const isReturning = useRef(false)
  const [newest] = messages
  const canLoad = messages.length > 0 && history !== 'complete'
  useLoadMore(scroller, content, oldest, canLoad ? () => list.loadOlder() : undefined, loadedAhead)
  useStayWhileReading(
    scroller,
    content,
    () => distance !== 'none' && !isReturning.current,
    newest && isOwnSideMessage(list.wrapImMessage(newest)) ? newest.id : '',
  )

  const isSeen = isInFront && distance === 'none'
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new message is seen anew.
  useEffect(() => {
    if (isSeen) list.markAsRead()
  }, [list, isSeen, newest?.id])

  const noteDistance = () => {
    const way = -(scroller.current?.scrollTop ?? 0)
    if (way < nearEnd) isReturning.current = false
    setDistance(way < nearEnd ? 'none' : way < farFromEnd ? 'some' : 'far')
  }
  const toNewest = () => {
    const { current: list } = scroller
    isReturning.current = true
    // Only the last part of a long way is shown: there everything has its height.
    if (list) list.scrollTop = Math.max(list.scrollTop, -farFromEnd)
    list?.scrollTo({ top: 0, behavior: 'smooth' })
  }
  const stayHere = () => {
    isReturning.current = false
  }
  const unseen = isSeen ? 0 : list.unseen.length
  return (
    <div ref={stayPlayed} className={styles.list}>
      <div
        ref={scroller}
        className={styles.scroller}
        role="log"
        aria-label="聊天记录"
        onScroll={noteDistance}
        onPointerDown={stayHere}
        onWheel={stayHere}
        onKeyDown={stayHere}
      >
        <div ref={content} className={styles.content}>
          <div ref={oldest} />
          <ChatHistoryLoadFooter state={history} onRetry={() => list.loadOlder()} />
          {messages
            .map((message, index) => (
              <Row key={message.id} list={list} message={message} older={messages[index + 1]} />
            ))
            .reverse()}
          {children}
        </div>
      </div>
      {messages.length === 0 && history === 'complete' && <NothingSaid />}
      {(distance === 'far' || (distance === 'some' && unseen > 0)) && (
        <button type="button" className={styles.toNewest} onClick={toNewest}>
          {unseen > 0 ? `${unseen}条新消息` : '回到最新'}
          <img src={next} alt="" width={16} height={16} />
        </button>
      )}
    </div>
  )
}

/**
 * What comes in at the end must not push away what is being read further up. Whoever writes wants to see it there.
 *
 * @param own the newest message when the reader has written it
 */
function useStayWhileReading(
  scroller: { current: HTMLElement | null },
  content: { current: HTMLElement | null },
  isReading: () => boolean,
  own: string,
): void {
  const before = useRef<{ last: Element | null; below: number; own: string }>({ last: null, below: 0, own })
  useLayoutEffect(() => {
    const [list, whole] = [scroller.current, content.current]
    if (!list || !whole) return
    const { last, below, own: formerOwn } = before.current
    before.current = { last: null, below: 0, own }
    if (own && own !== formerOwn) list.scrollTop = 0
    // At the end nothing has to be measured.
    else if (isReading()) {
      const belowOf = (row: Element | null) =>
        row instanceof HTMLElement && row.isConnected
          ? whole.offsetHeight - row.offsetTop - row.offsetHeight
          : null
      const grown = (belowOf(last) ?? below) - below
      // Any assignment would stop a list that is on its way.
      if (grown !== 0) list.scrollTop -= grown
      const rows = whole.querySelectorAll(`:scope > .${styles.message}`)
      const newest = rows.item(rows.length - 1)
      before.current = { last: newest, below: belowOf(newest) ?? 0, own }
    }
  })
}

function NothingSaid() {
  return (
    <div className={styles.empty}>
      <ButlerAvatarView size={82} />
      <p>说一句“午饭25”，我就帮你们记下来～</p>
    </div>
  )
}

const historyTexts = { loading: 'loading', loaded: 'loadedSuccessfully', failed: 'loadFailed' } as const

function ChatHistoryLoadFooter({ state, onRetry }: { state: HistoryState; onRetry(): void }) {
  if (state === 'resting' || state === 'complete') return null
  const content = (
    <>
      <i />
      {packageText('mx_im', historyTexts[state])}
    </>
  )
  if (state === 'failed')
    return (
      <button type="button" className={styles.history} onClick={onRetry}>
        {content}
      </button>
    )
  return (
    <p className={styles.history} role={state === 'loading' ? 'status' : undefined}>
      {content}
    </p>
  )
}

interface RowProps {
  list: ImMessageList
  message: ImMessageBody
  older: ImMessageBody | undefined
}

function Row({ list, message, older }: RowProps) {
  const shown = list.wrapImMessage(message)
  const time = kindOfMessage(shown) === CustomMessageType.summary ? null : messageTimeLabel(message, older)
  const hasMenu = kindOfMessage(shown) === null
  const bubble = useRef<HTMLDivElement>(null)
  const hold = useLongPress<HTMLDivElement>(hasMenu ? (bubble) => showMessageMenu(shown, bubble) : undefined)
  if (!mxim().chatUser) {
    mxim().log.info('ui null or friend null.')
    return null
  }
  return (
    <div className={classes(styles.message, list.arrived.has(message.id) && styles.arrived)}>
      {time && <time className={styles.time}>{time}</time>}
      <div {...hold} ref={bubble} className={styles.held}>
        <ChatMessageCard message={shown} />
        {hasMenu && (
          <button
            type="button"
            className="unseen"
            aria-label="更多操作"
            onClick={() => bubble.current && showMessageMenu(shown, bubble.current)}
          />
        )}
      </div>
    </div>
  )
}
