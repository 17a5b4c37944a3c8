import { formatPlaceholders } from '../../../../shared/placeholders'
import { apiDelete, apiPost } from '../../../net/apiRequest'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import type { RowInSight } from '../../../ui/sheets/keepInSight'
import { showToast } from '../../../ui/toast'

const longestComment = 30
export const commentHint = '说点什么吧'

/** Types a comment. A blank one is not sent and stays in sight. */
export function openCommentInput(send: (text: string) => unknown, target?: RowInSight): void {
  void showKeyboardInputSheet({
    hintText: commentHint,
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

/** `from` tells the server where it was written. True when it has it. */
export async function postFlowComment(billId: number, text: string, from: string): Promise<boolean> {
  const { isSuccess } = await apiPost('/api/flows/comment', { id: billId, text, from })
  if (isSuccess) showToast('评论成功')
  return isSuccess
}

export async function deleteFlowComment(billId: number, commentId: string): Promise<boolean> {
  const path = formatPlaceholders('/api/flows/comment/%1/%2', [billId, encodeURIComponent(commentId)])
  const { isSuccess } = await apiDelete(path)
  if (isSuccess) showToast('删除评论成功')
  return isSuccess
}
