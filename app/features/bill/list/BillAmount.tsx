import { type BillFlowModel, flowTypeFromValue } from '../../../../shared/records/bill'
import { amountText } from '../../../core/amounts'
import { classes } from '../../../ui/classes'
import styles from './BillAmount.module.css'
import { signedAmount } from './billRowTexts'

interface Props {
  bill: BillFlowModel
  /** Whether it tells that money came or went. */
  hasSign?: boolean
  isLarge?: boolean
}

/** At the end of a bill's row, in the colour of its kind. */
export function BillAmount({ bill, hasSign = true, isLarge }: Props) {
  const { name } = flowTypeFromValue(bill.flow_type)
  return (
    <span className={classes(styles.amount, isLarge && styles.large, styles[name], 'figure')}>
      {hasSign ? signedAmount(bill) : amountText(bill.amount)}
    </span>
  )
}
