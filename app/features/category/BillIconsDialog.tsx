import { type ReactNode, useEffect, useRef, useState } from 'react'
import { type BillTabType, FlowType, BillTabType as Tab } from '../../../shared/records/bill'
import {
  type AppTypesConfig,
  type BillCategoryModel,
  categoriesForType,
} from '../../../shared/records/category'
import type { ValueNotifier } from '../../core/Observable'
import { TabBar } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import styles from './BillIconsDialog.module.css'
import { CategoryPickerGrid } from './CategoryPickerGrid'

/** In the order of the tabs. */
export const categoryTabs = [
  { tab: Tab.expense, flowType: FlowType.expense },
  { tab: Tab.income, flowType: FlowType.income },
]

const labels = categoryTabs.map(({ flowType }) => flowType.label)

interface Props {
  config: AppTypesConfig | null
  /** 0 expense, 1 income; follows the finger and moves the tabs. -1 leaves them where they are. */
  tabIndex: ValueNotifier<number>
  selectedCategoryId: number
  onSelect(tab: BillTabType, category: BillCategoryModel): void
  /** Over the tabs, at the right. */
  children?: ReactNode
}

/** The categories of expense and income, side by side. */
export function BillIconsDialog({ config, tabIndex, selectedCategoryId, onSelect, children }: Props) {
  const asked = useObservable(tabIndex)
  const [index, setIndex] = useState(Math.max(0, asked))
  if (asked !== -1 && asked !== index) setIndex(asked)
  const pager = useRef<HTMLDivElement>(null)
  const isFirst = useRef(true)
  useEffect(() => {
    const { current } = pager
    current?.scrollTo({ left: index * current.clientWidth, behavior: isFirst.current ? 'instant' : 'smooth' })
    isFirst.current = false
  }, [index])
  const settle = () => {
    const { scrollLeft = 0, clientWidth = 1 } = pager.current ?? {}
    tabIndex.value = Math.round(scrollLeft / clientWidth)
  }
  return (
    <div className={styles.picker}>
      <div className={styles.tabs}>
        <TabBar
          tabs={labels}
          chosen={labels[index] ?? '支出'}
          indicator={<i className={styles.bar} />}
          onChoose={(label) => {
            tabIndex.value = labels.indexOf(label)
          }}
        />
        {children}
      </div>
      <div ref={pager} className={styles.pager} onScrollEnd={settle}>
        {categoryTabs.map(({ tab, flowType }, position) => (
          <div key={tab.value} className={styles.page} inert={position !== index}>
            <CategoryPickerGrid
              categories={config ? categoriesForType(config, flowType).active : []}
              selectedCategoryId={selectedCategoryId}
              onCategoryPicked={(category) => onSelect(tab, category)}
            />
          </div>
        ))}
      </div>
    </div>
  )
}
