import type { ComponentType } from 'react'
import type { CustomMessageType } from '../../../../../shared/records/chat'
import { ErrorBoundary } from '../../../../ui/ErrorBoundary'
import type { ImMessage } from '../../../chat/imTypes'
import { kindOfMessage } from '../keeperMessages'
import { ChatBillCard } from './ChatBillCard'
import { ChatLinkCard } from './ChatLinkCard'
import { ChatNoticeCard } from './ChatNoticeCard'
import { ChatPlanCard } from './ChatPlanCard'
import { ChatSavesCard } from './ChatSavesCard'
import { ChatSummaryCard } from './ChatSummaryCard'
import { ChatTextBubble } from './ChatTextBubble'
import { LinkHintCard } from './LinkHintCard'
import { RiskTips } from './RiskTips'
import { UnsupportedMessageCard } from './UnsupportedMessageCard'
import { VoiceMessageBubble } from './VoiceMessageBubble'

/** Who draws which kind of message. */
const cards: { [kind in CustomMessageType['name']]?: ComponentType<{ message: ImMessage }> } = {
  flow: ChatBillCard,
  ocr: ChatBillCard,
  summary: ChatSummaryCard,
  notice: ChatNoticeCard,
  link: ChatLinkCard,
  hint: LinkHintCard,
  savePlan: ChatPlanCard,
  save: ChatSavesCard,
  audio: VoiceMessageBubble,
}

/** One that can't be drawn never ends the list. */
export function ChatMessageCard({ message }: { message: ImMessage }) {
  const kind = kindOfMessage(message)
  const Card = kind ? (cards[kind.name] ?? UnsupportedMessageCard) : ChatTextBubble
  return (
    <ErrorBoundary instead={() => <UnsupportedMessageCard message={message} />}>
      <Card message={message} />
      <RiskTips message={message} />
    </ErrorBoundary>
  )
}
