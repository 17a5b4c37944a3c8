import type { ReactNode } from 'react'
import { classes } from '../../../../ui/classes'
import type { ImMessage } from '../../../chat/imTypes'
import { isOwnSideMessage, textOfMessage } from '../keeperMessages'
import styles from './bubbles.module.css'
import { ChatRow } from './ChatRow'

export function ChatTextBubble({ message }: { message: ImMessage }) {
  return (
    <ChatRow message={message}>
      <p className={classes(styles.bubble, isOwnSideMessage(message) && styles.own)}>
        {textOfMessage(message)}
      </p>
    </ChatRow>
  )
}

/** A card under what the butler says to it. */
export function ChatCardRow({
  message,
  gap,
  children,
}: {
  message: ImMessage
  gap?: number
  children: ReactNode
}) {
  const words = textOfMessage(message)
  return (
    <ChatRow message={message} {...(gap !== undefined && { gap })}>
      {words && <p className={classes(styles.bubble, isOwnSideMessage(message) && styles.own)}>{words}</p>}
      {children}
    </ChatRow>
  )
}
