import type { ChatTextModel } from '../../../../shared/records/chat'
import { rollSideways } from '../../../ui/rollSideways'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './QuickQuestions.module.css'

interface Props {
  bubbles: readonly ChatTextModel[]
  onAsk(bubble: ChatTextModel): unknown
}

/** What the butler can be asked with one tap. */
export function QuickQuestions({ bubbles, onAsk }: Props) {
  return (
    <div className={styles.questions} onWheel={rollSideways}>
      {bubbles.map((bubble) => (
        <TapGuard key={bubble.content} onTap={() => onAsk(bubble)}>
          {bubble.content}
        </TapGuard>
      ))}
    </div>
  )
}
