import { formatAmountWithWan } from '../../../core/amounts'
import { PrimaryButton } from '../../../ui/buttons'
import { CloseButton } from '../../../ui/CloseButton'
import { classes } from '../../../ui/classes'
import comment from '../../../ui/icons/comment-dark.svg'
import { rollSideways } from '../../../ui/rollSideways'
import { screenWidth } from '../../../ui/screen'
import { useObservable } from '../../../ui/useObservable'
import { BubbleFrom } from '../../bill/talk/BubbleFrom'
import { EmojiChoiceButton } from '../../bill/talk/EmojiChoiceButton'
import { FlowEmojiReactionBar } from '../../bill/talk/FlowEmojiReactionBar'
import type { CommentRemindCardVM } from './CommentRemindCardVM'
import styles from './HomeMatchScope.module.css'

/** Asks for a word about a bill of the partner. */
export function HomeCommentRemindWidget({ viewModel }: { viewModel: CommentRemindCardVM }) {
  const card = useObservable(viewModel.card)
  const bill = useObservable(viewModel.bill)
  const isLeaving = useObservable(viewModel.isLeaving)
  if (!card || !bill) return null
  const { emojiChoices } = viewModel
  return (
    <aside className={classes(styles.remind, isLeaving && styles.leaving)} aria-label={card.title}>
      <p className={classes(styles.title, 'medium15_333333')}>
        {card.title}{' '}
        <span className={styles.bill}>
          {bill.amount_type} {formatAmountWithWan(bill.amount)}
        </span>
      </p>
      <CloseButton className={styles.closeRemind} size={18} onTap={() => viewModel.dismissCommentRemind()} />
      {bill.remark && <p className={classes(styles.remark, 'regular13_666666')}>{bill.remark}</p>}
      {emojiChoices.length > 0 && bill.reactions.length === 0 && (
        <div className={styles.emojis} onWheel={rollSideways}>
          {emojiChoices.map((choice) => (
            <EmojiChoiceButton
              key={choice.emoji}
              className={styles.emoji}
              choice={choice}
              onTap={() => viewModel.pickEmoji(choice.emoji)}
            />
          ))}
        </div>
      )}
      <FlowEmojiReactionBar
        bill={bill}
        place={BubbleFrom.homeRemindCard}
        width={screenWidth() - 64}
        onReactionChanged={(bill) => viewModel.onReactionChanged(bill)}
      />
      <PrimaryButton className={styles.answer} onTap={() => viewModel.openCommentRemindFlow()}>
        <img src={comment} alt="" width={18} height={18} />
        去评论一下
      </PrimaryButton>
    </aside>
  )
}
