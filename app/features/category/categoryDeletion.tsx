import type { BillCategoryModel } from '../../../shared/records/category'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import styles from './categoryDeletion.module.css'

/** What is to become of a category. Nothing when the question is put away. */
export async function askCategoryDeletion(
  category: BillCategoryModel,
): Promise<'delete' | 'transfer' | undefined> {
  const title = '确认删除该类目？'
  const { count, regular_count } = category
  if (count === 0 && regular_count === 0) {
    const question = { title, confirmText: '确认删除', buttons: 'both' } as const
    return (await showCustomMessageDialog(question)) ? 'delete' : undefined
  }
  const content = (
    <p className={styles.warning}>
      删除该类目后，同时会删除该类目下的共计<strong> {count}条 </strong>记账流水数据
      {regular_count > 0 && (
        <>
          和<strong> {regular_count}条 </strong>定时记账
        </>
      )}
    </p>
  )
  const answer = await showCustomMessageDialog({
    title,
    content,
    confirmText: '转移数据',
    cancelText: '仍要删除',
    buttons: 'both',
  })
  return answer === undefined ? undefined : answer ? 'transfer' : 'delete'
}
