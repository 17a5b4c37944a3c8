import { useRef } from 'react'
import type { BillFlowModel, FlowCommentModel } from '../../../../shared/records/bill'
import comment from '../../../ui/icons/comment.svg'
import { userService } from '../../account/UserService'
import { BubbleFrom } from '../talk/BubbleFrom'
import { FlowEmojiReactionBar } from '../talk/FlowEmojiReactionBar'
import styles from './BillTalk.module.css'
import { sanitizeUtf16 } from './billRowTexts'

const commentsShown = 2
const reactionWidth = 267

export interface BillTalkActions {
  /** Given the row, so that what opens can stand beside it. */
  onCommentTap(row: HTMLElement): void
  onHold(row: HTMLElement): void
  onReactionChanged(): void
}

interface Props {
  bill: BillFlowModel
  actions: BillTalkActions
  /** Opens the whole talk. */
  onMore: (() => void) | undefined
  /** One may be picked for a bill that has none. */
  takesEmoji: boolean
}

/** The last comments on a bill, and its emoji. */
export function BillTalk({ bill, actions, onMore, takesEmoji }: Props) {
  const { comments } = bill
  const box = useRef<HTMLDivElement>(null)
  const hasEmoji = takesEmoji || bill.reactions.length > 0
  if (!hasEmoji && comments.length === 0) return null
  return (
    <div ref={box} className={styles.talk}>
      {comments.length > 0 && (
        <div className={styles.comments}>
          <img src={comment} alt="" width={16} height={16} />
          <button type="button" onClick={() => box.current && actions.onCommentTap(box.current)}>
            {comments.slice(-commentsShown).map((one) => (
              <CommentLine key={one.id} comment={one} />
            ))}
          </button>
          {comments.length > commentsShown && (
            <button type="button" className="regular13_999999" onClick={onMore}>
              全部{comments.length}条回复 &gt;
            </button>
          )}
        </div>
      )}
      {hasEmoji && (
        <FlowEmojiReactionBar
          bill={bill}
          place={BubbleFrom.home}
          width={reactionWidth}
          popupOffset={-20}
          onReactionChanged={actions.onReactionChanged}
        />
      )}
    </div>
  )
}

function CommentLine({ comment: { user_id, text } }: { comment: FlowCommentModel }) {
  const nickname = userService().profileForUserId(user_id)?.nickname ?? ''
  return (
    <span className={styles.comment}>
      <span className="regular13_999999">{sanitizeUtf16(nickname, 'comment_nickname')}：</span>
      <span className="regular13_666666">{sanitizeUtf16(text, 'comment_text')}</span>
    </span>
  )
}
