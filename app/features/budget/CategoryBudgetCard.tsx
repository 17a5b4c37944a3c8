import type { BelongType } from '../../../shared/records/bill'
import type { CategoryBudgetModel } from '../../../shared/records/budget'
import { amountText } from '../../core/amounts'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { ShadowCard } from '../../ui/buttons'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { BudgetProgressBar } from './BudgetProgressBar'
import styles from './CategoryBudgetCard.module.css'

interface Props {
  budgetItem: CategoryBudgetModel
  animate?: boolean
  className?: string | undefined
  /** Where a tap leads: the bills behind the budget. Without it the card only shows. */
  opens?: Omit<BudgetDetailExtra, 'item_data'>
}

/** What the page of a category's budget is opened with. */
export interface BudgetDetailExtra {
  /** The first day of the budget's month. */
  date: string
  /** The most that the budget may be, in cents. */
  remain_budget: number
  item_data: CategoryBudgetModel
  belong_type: BelongType
}

/** What one category has cost, and what is left of its budget. */
export function CategoryBudgetCard({ budgetItem, animate = false, className, opens }: Props) {
  const { amount_type_icon, amount_type_name, expense, target } = budgetItem
  const open = () =>
    appRouter().push('/bill/bill_category_budget_detail', { ...opens, item_data: budgetItem })
  const content = (
    <>
      <span className={styles.line}>
        <RoundedImage source={amount_type_icon} width={24} />
        <span className={styles.words}>
          <span className="medium14_333333">{amount_type_name}</span>
          <span className="regular13_999999">
            已花费{shortAmount(expense)} /预算{shortAmount(target)}
          </span>
        </span>
        <span className={styles.rest}>
          <span className="dinproM14_333333">{amountText(Math.max(target - expense, 0))}</span>
          <span className="regular13_999999">剩余预算</span>
        </span>
      </span>
      <BudgetProgressBar spent={expense} target={target} height={8} animate={animate} />
    </>
  )
  return (
    <ShadowCard className={className}>
      {opens ? (
        <TapGuard className={styles.card} onTap={open}>
          {content}
        </TapGuard>
      ) : (
        <div className={styles.card}>{content}</div>
      )}
    </ShadowCard>
  )
}

/** "¥100.0", "¥12.34" */
function shortAmount(cents: number): string {
  const yuan = cents / 100
  return `${commonStore().currencySymbol}${Number.isInteger(yuan) ? yuan.toFixed(1) : yuan}`
}
