import { type ReactNode, useState } from 'react'
import {
  type BillTabType,
  FlowType,
  flowTypeFromValue,
  BillTabType as Tab,
} from '../../../shared/records/bill'
import { type BillCategoryModel, categoriesForType } from '../../../shared/records/category'
import type { ValueNotifier } from '../../core/Observable'
import { SwipedPages, TabBar } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import styles from './BillIconsDialog.module.css'
import { CategoryPickerGrid } from './CategoryPickerGrid'
import { useAppTypesConfig } from './categoryConfig'

/** In the order of the tabs. */
export const categoryTabs = [
  { tab: Tab.expense, flowType: FlowType.expense },
  { tab: Tab.income, flowType: FlowType.income },
]

const labels = categoryTabs.map(({ flowType }) => flowType.label)
const tabs = categoryTabs.map(({ tab }) => tab)

interface Props {
  /** 0 expense, 1 income; follows the finger and moves the tabs. -1 leaves them where they are. */
  tabIndex: ValueNotifier<number>
  selectedCategoryId: number
  onSelect(tab: BillTabType, category: BillCategoryModel): void
  /** Over the tabs, at the right. */
  children?: ReactNode
}

/** The categories of expense and income, side by side. */
export function BillIconsDialog({ tabIndex, selectedCategoryId, onSelect, children }: Props) {
  const config = useAppTypesConfig('BillIconsDialogState')
  const asked = useObservable(tabIndex)
  const [index, setIndex] = useState(Math.max(0, asked))
  if (asked !== -1 && asked !== index) setIndex(asked)
  const show = (position: number) => {
    tabIndex.value = position
  }
  return (
    <div className={styles.picker}>
      <div className={styles.tabs}>
        <TabBar
          tabs={labels}
          chosen={labels[index] ?? '支出'}
          indicator={<i className={styles.bar} />}
          onChoose={(label) => show(labels.indexOf(label))}
        />
        {children}
      </div>
      <SwipedPages
        tabs={tabs}
        chosen={tabs[index] ?? Tab.expense}
        onChoose={(tab) => show(tabs.indexOf(tab))}
      >
        {(tab) => (
          <div className={styles.page}>
            <CategoryPickerGrid
              categories={config ? categoriesForType(config, flowTypeFromValue(tab.value)).active : []}
              selectedCategoryId={selectedCategoryId}
              onCategoryPicked={(category) => onSelect(tab, category)}
            />
          </div>
        )}
      </SwipedPages>
    </div>
  )
}
