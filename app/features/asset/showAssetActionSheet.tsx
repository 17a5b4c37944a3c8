import { showActionSheet } from '../../ui/sheets/ActionSheet'

interface Actions {
  onEdit(): unknown
  onDelete(): unknown
  /** Some things can only be deleted. */
  showEdit?: boolean
}

/** What can be done with an account, or with a bill. */
export function showAssetActionSheet({ onEdit, onDelete, showEdit = true }: Actions): void {
  showActionSheet([
    ...(showEdit ? [{ label: <span className="medium17_333333">编辑</span>, onTap: onEdit }] : []),
    { label: <span className="medium17_E26955">删除</span>, onTap: onDelete },
  ])
}
