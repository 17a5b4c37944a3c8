import { CustomMessageType } from '../../../../shared/records/chat'
import { classes } from '../../../ui/classes'
import { NetworkImage } from '../../../ui/pictures'
import type { ImMessage } from '../../chat/imTypes'
import bubbles from '../conversation/cards/bubbles.module.css'
import { ChatBillCard } from '../conversation/cards/ChatBillCard'
import { ChatMessageCard } from '../conversation/cards/ChatMessageCard'
import { ChatRow } from '../conversation/cards/ChatRow'
import { isOwnSideMessage, kindOfMessage, textOfMessage } from '../conversation/keeperMessages'
import styles from './PreviewMessageCard.module.css'

/** As in the chat, in larger letters. */
export function PreviewMessageCard({ message }: { message: ImMessage }) {
  const kind = kindOfMessage(message)
  if (!kind)
    return (
      <ChatRow message={message}>
        <p className={classes(bubbles.bubble, isOwnSideMessage(message) && bubbles.own, styles.words)}>
          {textOfMessage(message)}
        </p>
      </ChatRow>
    )
  if (kind === CustomMessageType.image)
    return (
      <ChatRow message={message}>
        <NetworkImage source={textOfMessage(message)} width={125} height={125} radius={8} />
      </ChatRow>
    )
  if (kind === CustomMessageType.flow || kind === CustomMessageType.ocr)
    return <ChatBillCard message={message} gap={12} />
  return <ChatMessageCard message={message} />
}
