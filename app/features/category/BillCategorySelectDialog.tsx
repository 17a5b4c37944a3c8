import { useState } from 'react'
import type { FlowType } from '../../../shared/records/bill'
import back from '../../ui/icons/back.svg'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { RoundedImage } from '../../ui/pictures'
import allCategories from '../../ui/pictures/all-categories.svg'
import { ConfirmSheet } from '../../ui/sheets/ConfirmSheet'
import { TapGuard } from '../../ui/TapGuard'
import { showToast } from '../../ui/toast'
import styles from './BillCategorySelectDialog.module.css'
import { type CategorySelectItem, categorySelectItems, isSameItem, toggleItem } from './CategorySelectItem'
import { CategoryTile } from './CategoryTile'

interface Props {
  flowType: FlowType
  /** Ticked at first. */
  chosen: readonly CategorySelectItem[]
}

const tag = 'BillCategorySelectDialog'

/** Several categories of one kind. Gives nothing when it is put away. */
export function showBillCategorySelectDialog(
  flowType: FlowType,
  chosen: readonly CategorySelectItem[],
): Promise<readonly CategorySelectItem[] | undefined> {
  return showOverlay(<BillCategorySelectDialog flowType={flowType} chosen={chosen} />, {
    tag,
    align: 'bottom',
  })
}

function BillCategorySelectDialog({ flowType, chosen }: Props) {
  const [items] = useState(() => categorySelectItems(flowType))
  const [ticked, setTicked] = useState(chosen)
  const confirm = () => {
    if (ticked.length === 0) showToast('请选择类目')
    else dismissOverlay(tag, ticked)
  }
  return (
    <ConfirmSheet
      height={321}
      padding="16px 16px 34px"
      iconMargin={4}
      leading={
        <TapGuard onTap={() => dismissOverlay(tag)} aria-label="取消">
          <img src={back} alt="" width={20} height={20} />
        </TapGuard>
      }
      title={<span className="medium17_333333">{flowType.label}</span>}
      onCancel={() => dismissOverlay(tag)}
      onConfirm={confirm}
    >
      <div className={styles.items}>
        {items.map((item) => (
          <CategoryTile
            key={`${item.label} ${item.isAll}`}
            label={item.label}
            picture={
              item.isAll ? (
                <img src={allCategories} alt="" width={32} height={32} />
              ) : (
                <RoundedImage source={item.icon} width={32} />
              )
            }
            isChosen={ticked.some((other) => isSameItem(other, item))}
            onTap={() => setTicked(toggleItem(ticked, item, items))}
          />
        ))}
      </div>
    </ConfirmSheet>
  )
}
