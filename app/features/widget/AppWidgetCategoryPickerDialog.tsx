import { useState } from 'react'
import type { BillCategoryModel } from '../../../shared/records/category'
import { ValueNotifier } from '../../core/Observable'
import { showOverlay } from '../../ui/overlay'
import { BillIconsDialog } from '../category/BillIconsDialog'
import styles from './AppWidgetCategoryPickerDialog.module.css'

interface Props {
  chosenId: number
  choose(category: BillCategoryModel): void
}

/** Nothing when it is put away. */
export function showAppWidgetCategoryPicker(chosenId = 0): Promise<BillCategoryModel | undefined> {
  return showOverlay((close) => <AppWidgetCategoryPickerDialog chosenId={chosenId} choose={close} />)
}

function AppWidgetCategoryPickerDialog({ chosenId, choose }: Props) {
  const [tabIndex] = useState(() => new ValueNotifier(0))
  return (
    <section className={styles.dialog} aria-label="选择类目">
      <BillIconsDialog
        tabIndex={tabIndex}
        selectedCategoryId={chosenId}
        onSelect={(_tab, category) => choose(category)}
      />
    </section>
  )
}
