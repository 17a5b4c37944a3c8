import { formatPlaceholders } from '../../../../shared/placeholders'
import type { BillFlowModel } from '../../../../shared/records/bill'
import { single } from '../../../core/single'
import { apiDelete, apiPost } from '../../../net/apiRequest'
import { RequestIds } from '../../../net/RequestIds'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import type { RowInSight } from '../../../ui/sheets/keepInSight'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { unsavedText } from '../../account/unsaved'
import { promptNotificationsAfterComment } from '../../notice/prompts/notifyPrompts'

const longestComment = 30
export const commentHint = '说点什么吧'

/** A comment that the server hasn't taken. */
const unsent = (billId: number) => unsavedText(`comment ${billId}`)
/** It keeps its name: sent again it stands there once. */
const requestIds = single(() => new RequestIds())
/** The partner may sign in on the same phone. */
const nameOf = (billId: number) => `${userService().currentUserId()} ${billId}`

function forget(billId: number): void {
  unsent(billId).forget()
  requestIds().noteAnswer(nameOf(billId))
}

/** Only its answer was lost: the next comment is another one, and mustn't take its place. */
function forgetIfSent({ id, comments }: Talk): void {
  const text = unsent(id).value?.trim()
  if (comments.some((one) => one.text === text && userService().isCurrentUserId(one.user_id))) forget(id)
}

type Talk = Pick<BillFlowModel, 'id' | 'comments'>

/** Types a comment. A blank one is not sent and stays in sight; one that wasn't sent stands there again. */
export function openCommentInput(bill: Talk, send: (text: string) => unknown, target?: RowInSight): void {
  forgetIfSent(bill)
  void showKeyboardInputSheet({
    hintText: commentHint,
    unsaved: unsent(bill.id),
    maxLength: longestComment,
    buttonText: '评论',
    target,
    onSubmit(text) {
      if (text.trim() === '') return
      dismissOverlay(keyboardInputTag)
      return send(text)
    },
  })
}

/** `from` tells the server where it was written. True when it has it; `tellOthers` runs as soon as that is so. */
export async function postFlowComment(
  billId: number,
  text: string,
  from: string,
  tellOthers?: () => Promise<void>,
): Promise<boolean> {
  unsent(billId).keep(text)
  const requestId = requestIds().idFor(nameOf(billId))
  const { isSuccess, code } = await runWithDelayedLoading(briefWait, () =>
    apiPost('/api/flows/comment', { id: billId, text, from }, null, { requestId }),
  )
  // Nobody can write to a bill that is gone, and what was written must not stay for good.
  if (isSuccess || code === 404) forget(billId)
  if (!isSuccess) return false
  showToast('评论成功')
  await tellOthers?.()
  void promptNotificationsAfterComment()
  return true
}

export async function deleteFlowComment(billId: number, commentId: string): Promise<boolean> {
  const path = formatPlaceholders('/api/flows/comment/%1/%2', [billId, encodeURIComponent(commentId)])
  const { isSuccess } = await runWithDelayedLoading(briefWait, () =>
    apiDelete(path, null, undefined, { requestId: `delete-${path}` }),
  )
  if (isSuccess) showToast('删除评论成功')
  return isSuccess
}
