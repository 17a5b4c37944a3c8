import { isJsonObject, readJsonMap, readJsonString } from '../../../../../shared/json'
import { trackCmgoEvent } from '../../../../core/analytics'
import { classes } from '../../../../ui/classes'
import { TapGuard } from '../../../../ui/TapGuard'
import type { ImMessage } from '../../../chat/imTypes'
import { pushRoute } from '../../../home/navigation'
import { useChatInput } from '../ChatInput'
import { readChatCardData } from '../keeperMessages'
import styles from './bubbles.module.css'
import { ChatRow } from './ChatRow'

/** What the butler says, with a way to where it can be seen. */
export function ChatLinkCard({ message }: { message: ImMessage }) {
  const input = useChatInput()
  const link = readJsonMap(readChatCardData(message), 'link')
  const tip = readJsonString(link, 'tip')
  const follow = () => {
    const { route, analysis } = link
    if (isJsonObject(analysis))
      trackCmgoEvent(readJsonString(analysis, 'report_str'), readJsonMap(analysis, 'args'))
    if (typeof route !== 'string') return
    input.hideChatKeyboard()
    return pushRoute(route)
  }
  return (
    <ChatRow message={message} gap={8}>
      <div className={classes(styles.bubble, styles.linked, message.sentByMe && styles.faint)}>
        {readJsonString(link, 'content')}
        {tip && (
          <TapGuard className={styles.tip} onTap={follow}>
            {tip}
          </TapGuard>
        )}
      </div>
    </ChatRow>
  )
}
