import { DailyFlowGroupModel } from '../../../../shared/records/bill'
import { type DayExpenseModel, recordToBillFlow } from '../../../../shared/records/billLists'
import { amountText } from '../../../core/amounts'
import styles from './categoryDays.module.css'

/** A day of a category as lists of bills take it. Its total stands for the expense, whatever the kind. */
export function dayGroupOf({ date, total, list }: DayExpenseModel): DailyFlowGroupModel {
  return {
    ...DailyFlowGroupModel.fromJson({ date, expense: total }),
    list: list?.map(recordToBillFlow) ?? [],
  }
}

/** At the right end of its date. */
export function DayTotal({ expense }: DailyFlowGroupModel) {
  return (
    <span className={styles.total}>
      <i>总</i>
      {amountText(expense)}
    </span>
  )
}
