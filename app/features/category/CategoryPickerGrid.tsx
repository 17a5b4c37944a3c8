import type { BillCategoryModel } from '../../../shared/records/category'
import { RoundedImage } from '../../ui/pictures'
import styles from './CategoryPickerGrid.module.css'
import { CategoryTile } from './CategoryTile'

interface Props {
  categories: readonly BillCategoryModel[]
  selectedCategoryId: number
  disabledCategoryIds?: readonly number[]
  onCategoryPicked(category: BillCategoryModel): void
}

export function CategoryPickerGrid({
  categories,
  selectedCategoryId,
  disabledCategoryIds,
  onCategoryPicked,
}: Props) {
  return (
    <div className={styles.grid}>
      {categories.map((category) => (
        <CategoryTile
          key={category.id}
          label={category.name}
          picture={<RoundedImage source={category.icon} width={32} />}
          isChosen={category.id === selectedCategoryId}
          disabled={disabledCategoryIds?.includes(category.id)}
          onTap={() => onCategoryPicked(category)}
        />
      ))}
    </div>
  )
}
