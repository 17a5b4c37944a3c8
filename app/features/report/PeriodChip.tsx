import left from '../../ui/icons/arrow-left-gold.svg'
import right from '../../ui/icons/arrow-right-gold.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './PeriodChip.module.css'
import type { ReportDateController } from './ReportDateController'

/** The period of a report, between the arrows that move it; a tap picks another. */
export function PeriodChip({ dateController }: { dateController: ReportDateController }) {
  useObservable(dateController)
  const { label } = dateController.periodKind
  return (
    <div className={styles.period}>
      <button type="button" aria-label={`上一${label}`} onClick={() => dateController.showPreviousPeriod()}>
        <img src={left} alt="" width={8} height={12} />
      </button>
      <TapGuard className="medium14_333333" onTap={() => dateController.openPeriodPicker()}>
        {dateController.periodLabel}
      </TapGuard>
      <button type="button" aria-label={`下一${label}`} onClick={() => dateController.showNextPeriod()}>
        <img src={right} alt="" width={8} height={12} />
      </button>
    </div>
  )
}
