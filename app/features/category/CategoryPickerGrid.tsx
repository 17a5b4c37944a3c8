import type { BillCategoryModel } from '../../../shared/records/category'
import { classes } from '../../ui/classes'
import { RoundedImage } from '../../ui/pictures'
import styles from './CategoryPickerGrid.module.css'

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
      {categories.map((category) => {
        const isChosen = category.id === selectedCategoryId
        return (
          <button
            key={category.id}
            type="button"
            className={classes(styles.item, isChosen && styles.chosen)}
            aria-pressed={isChosen}
            disabled={disabledCategoryIds?.includes(category.id)}
            onClick={() => onCategoryPicked(category)}
          >
            <span className={styles.icon}>
              <RoundedImage source={category.icon} width={32} />
            </span>
            {category.name}
          </button>
        )
      })}
    </div>
  )
}
