import type { ReactNode } from 'react'
import { classes } from '../../../../ui/classes'
import type { ImMessage } from '../../../chat/imTypes'
import { textOfMessage } from '../keeperMessages'
import { ChatTextBubble } from './ChatTextBubble'
import styles from './cards.module.css'

interface Props {
  message: ImMessage
  /** points above the card */
  gap?: number
  className?: string | undefined
  children: ReactNode
}

/** What the butler shows, below what it says to it. */
export function ChatCard({ message, gap = 8, className, children }: Props) {
  return (
    <>
      {textOfMessage(message) && <ChatTextBubble message={message} />}
      <div className={classes(styles.place, className)} style={{ marginTop: gap }}>
        {children}
      </div>
    </>
  )
}
