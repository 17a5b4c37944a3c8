import { ChatNotices } from '../../../../../shared/records/chatCards'
import { TapGuard } from '../../../../ui/TapGuard'
import type { ImMessage } from '../../../chat/imTypes'
import { useChatInput } from '../ChatInput'
import { readChatCardData } from '../keeperMessages'
import { ChatCard } from './ChatCard'
import styles from './ChatNoticeCard.module.css'
import { noticeChipColor, onNoticeChipTap } from './noticeChips'

const usualRadius = 16

/** What to do next, one chip for each. */
export function ChatNoticeCard({ message }: { message: ImMessage }) {
  const input = useChatInput()
  const { notices } = ChatNotices.fromJson(readChatCardData(message))
  return (
    <ChatCard message={message} className={styles.chips}>
      {notices.map((notice, index) => (
        <TapGuard
          // biome-ignore lint/suspicious/noArrayIndexKey: two may read the same
          key={index}
          style={{
            ...noticeChipColor(notice),
            borderRadius: notice.radius < 1 ? usualRadius : notice.radius,
          }}
          onTap={() => onNoticeChipTap(notice, input)}
        >
          {notice.content}
        </TapGuard>
      ))}
    </ChatCard>
  )
}
