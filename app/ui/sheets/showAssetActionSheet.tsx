import { dismissOverlay } from '../overlay'
import { type ActionSheetItem, ButtonTokens, showActionSheet } from './ActionSheet'

const tag = 'asset_delete_edit_dialog'

interface Actions {
  onEdit(): unknown
  onDelete(): unknown
  /** Some things can only be deleted. */
  showEdit?: boolean
}

function actionsIn(size: 14 | 17, { onEdit, onDelete, showEdit = true }: Actions): ActionSheetItem[] {
  const { positive, negative } = ButtonTokens
  const edit = { label: <span className={`medium${size}_${positive.color}`}>编辑</span>, onTap: onEdit }
  const remove = { label: <span className={`medium${size}_${negative.color}`}>删除</span>, onTap: onDelete }
  return showEdit ? [edit, remove] : [remove]
}

/** The menu of an account or a bill. */
export function showAssetActionSheet(actions: Actions): void {
  showActionSheet(actionsIn(14, actions), tag, true)
}

/** The same in the size of all other menus. */
export const showEditActionSheet = (actions: Actions): void => showActionSheet(actionsIn(17, actions))

export const closeAssetActionSheet = () => dismissOverlay(tag)
