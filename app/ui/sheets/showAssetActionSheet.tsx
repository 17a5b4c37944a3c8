import { dismissOverlay } from '../overlay'
import { showActionSheet } from './ActionSheet'

const tag = 'asset_delete_edit_dialog'

interface Actions {
  onEdit(): unknown
  onDelete(): unknown
  /** Some things can only be deleted. */
  showEdit?: boolean
}

/** The menu of an account, a bill or a budget. */
export function showAssetActionSheet({ onEdit, onDelete, showEdit = true }: Actions): void {
  const edit = { label: <span className="medium17_333333">编辑</span>, onTap: onEdit }
  const remove = { label: <span className="medium17_E26955">删除</span>, onTap: onDelete }
  showActionSheet(showEdit ? [edit, remove] : [remove], tag)
}

export const closeAssetActionSheet = () => dismissOverlay(tag)
