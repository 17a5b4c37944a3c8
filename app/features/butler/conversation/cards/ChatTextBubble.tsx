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
