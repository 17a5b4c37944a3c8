import { readJsonMap, readJsonString } from '../../../../../shared/json'
import { TapGuard } from '../../../../ui/TapGuard'
import type { ImMessage } from '../../../chat/imTypes'
import { pushRoute } from '../../../home/navigation'
import { useChatInput } from '../ChatInput'
import { readChatCardData } from '../keeperMessages'
import styles from './LinkHintCard.module.css'

/** A word from the app itself, for whom it is meant alone. */
export function LinkHintCard({ message }: { message: ImMessage }) {
  const input = useChatInput()
  if (!message.sentByMe) return null
  const link = readJsonMap(readChatCardData(message), 'link')
  const [content, tip, route] = ['content', 'tip', 'route'].map((key) => readJsonString(link, key))
  const follow = () => {
    if (!route) return
    input.hideChatKeyboard()
    return pushRoute(route)
  }
  return (
    <div className={styles.row}>
      <TapGuard className={styles.card} onTap={follow}>
        {content}
        {tip && <span>{tip}</span>}
      </TapGuard>
    </div>
  )
}
