import { classes } from '../../../../ui/classes'
import question from '../../../../ui/icons/question.svg'
import type { ImMessage } from '../../../chat/imTypes'
import styles from './bubbles.module.css'
import { ChatRow } from './ChatRow'

/** In place of what this version doesn't know, or can't read. */
export function UnsupportedMessageCard({ message }: { message: ImMessage }) {
  return (
    <ChatRow message={message} gap={8}>
      <p className={classes(styles.bubble, styles.unsupported)}>
        <img src={question} alt="" width={16} height={16} />
        当前版本暂不支持查看此类消息
      </p>
    </ChatRow>
  )
}
