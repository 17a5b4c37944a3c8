import { useState } from 'react'
import { HistorySelectRangeType } from '../../../../shared/records/billChoices'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './HistoryRangeDropdown.module.css'

interface Props {
  selected: HistorySelectRangeType
  onChoose(range: HistorySelectRangeType): void
}

/** Shows whose bills are chosen. A tap unfolds the others below. */
export function HistoryRangeDropdown({ selected, onChoose }: Props) {
  const [isExpanded, setExpanded] = useState(false)
  const choose = (range: HistorySelectRangeType) => {
    setExpanded(false)
    onChoose(range)
  }
  return (
    <div className={styles.dropdown}>
      <TapGuard
        className={`${styles.bar} medium14_333333`}
        aria-label={`账单范围：${selected.label}`}
        aria-expanded={isExpanded}
        onTap={() => setExpanded(!isExpanded)}
      >
        {selected.label}
        <img src={arrow} alt="" width={12} height={12} />
      </TapGuard>
      <div className={styles.panel} inert={!isExpanded}>
        {HistorySelectRangeType.members
          .filter((range) => range !== selected)
          .map((range) => (
            <TapGuard
              key={range.value}
              className={`${styles.option} medium15_333333`}
              onTap={() => choose(range)}
            >
              {range.label}
            </TapGuard>
          ))}
      </div>
    </div>
  )
}
