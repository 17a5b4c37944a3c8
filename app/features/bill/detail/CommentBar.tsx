import { rollSideways } from '../../../ui/rollSideways'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { EmojiChoiceButton } from '../talk/EmojiChoiceButton'
import { commentHint } from '../talk/flowComments'
import type { BillDetailViewModel } from './BillDetailViewModel'
import styles from './CommentBar.module.css'

/** At the lower edge of a bill's page: an emoji with one tap, or a comment. */
export function CommentBar({ viewModel }: { viewModel: BillDetailViewModel }) {
  const choices = useObservable(viewModel.emojiChoices)
  return (
    <footer className={styles.bar}>
      {choices.length > 0 && (
        <div className={styles.emojis} onWheel={rollSideways}>
          {choices.map((choice) => (
            <EmojiChoiceButton
              key={choice.emoji}
              choice={choice}
              onTap={() => viewModel.pickEmoji(choice.emoji)}
            />
          ))}
        </div>
      )}
      <TapGuard className={styles.entry} aria-label="评论" onTap={() => viewModel.showFlowCommentInput()}>
        <span className={styles.field}>{commentHint}</span>
        <span className={styles.send}>评论</span>
      </TapGuard>
    </footer>
  )
}
