import { type RefObject, useEffect, useRef } from 'react'
import { formatDate, isToday, parseLocalDateTime } from '../../../../shared/dates'
import type { BillFlowModel, FlowCommentModel } from '../../../../shared/records/bill'
import { ShadowCard } from '../../../ui/buttons'
import comment from '../../../ui/icons/comment.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import { BubbleFrom } from '../talk/BubbleFrom'
import { FlowEmojiReactionBar } from '../talk/FlowEmojiReactionBar'
import type { BillDetailViewModel } from './BillDetailViewModel'
import styles from './CommentCard.module.css'

const reactionWidth = 311

export function CommentCard({ bill, viewModel }: { bill: BillFlowModel; viewModel: BillDetailViewModel }) {
  const { comments, reactions } = bill
  const list = useOwnNewCommentInSight(comments)
  return (
    <ShadowCard className={styles.card}>
      <header className={styles.header}>
        <h2 className="medium14_333333">评论</h2>
        {comments.length > 0 && <span className="regular13_999999">（共{comments.length}条）</span>}
        <TapGuard className={styles.write} aria-label="写评论" onTap={() => viewModel.showFlowCommentInput()}>
          <img src={comment} alt="" width={20} height={20} />
        </TapGuard>
      </header>
      <FlowEmojiReactionBar
        bill={bill}
        place={BubbleFrom.detail}
        width={reactionWidth}
        onReactionChanged={(bill) => viewModel.applyBillDetail(bill)}
      />
      {comments.length === 0 && reactions.length === 0 && (
        <p className={`${styles.none} regular14_999999`}>暂无评论</p>
      )}
      <ul ref={list} className={styles.comments}>
        {comments.map((one) => (
          <li key={one.id}>
            <button
              type="button"
              className={styles.comment}
              onClick={() => viewModel.confirmDeleteFlowComment(one)}
            >
              <Comment comment={one} />
            </button>
          </li>
        ))}
      </ul>
    </ShadowCard>
  )
}

/** On a small phone it would lie below the page's lower edge. */
function useOwnNewCommentInSight(comments: readonly FlowCommentModel[]): RefObject<HTMLUListElement | null> {
  const list = useRef<HTMLUListElement>(null)
  const known = useRef(comments)
  useEffect(() => {
    const before = known.current
    known.current = comments
    const added = comments.findIndex(
      ({ id, user_id }) => userService().isCurrentUserId(user_id) && !before.some((one) => one.id === id),
    )
    list.current?.children[added]?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }, [comments])
  return list
}

function Comment({ comment: { user_id, text, datetime } }: { comment: FlowCommentModel }) {
  return (
    <>
      <span className="regular14_999999">{userService().profileForUserId(user_id)?.nickname}：</span>
      <span className="regular14_333333">{text}</span>{' '}
      <time className="regular13_999999">{commentTime(datetime)}</time>
    </>
  )
}

function commentTime(datetime: string): string {
  const time = parseLocalDateTime(datetime)
  return time ? formatDate(time, isToday(time) ? '今天 HH:mm' : 'yyyy年M月d日 HH:mm') : datetime
}
