import type { ExpenseTarget } from '../../../../shared/records/assistant'
import { ShadowCard } from '../../../ui/buttons'
import { DonutChartPainter } from '../../../ui/drawings/DonutChartPainter'
import noExpenses from '../../../ui/pictures/budget-pie.svg'
import styles from './AssistantDetailPage.module.css'

/** What the month has cost so far, by category, and how much of the budget that is. */
export function ExpenseRing({ total_expense, total_target, type_expense_list }: ExpenseTarget) {
  const parts = type_expense_list.map(({ amount_type_name, expense, color }) => ({
    label: amount_type_name,
    value: expense / 100,
    color: `#${color}`,
  }))
  return (
    <ShadowCard className={styles.ring}>
      {parts.some(({ value }) => value > 0) ? (
        <>
          <DonutChartPainter
            parts={parts}
            width={150}
            height={150}
            labelClass={styles.category}
            percentClass={styles.percent}
          />
          <p className={styles.budget}>
            {total_target < 1 ? (
              '预算未设置'
            ) : (
              <>
                预算使用进度
                <strong className="figure">{((total_expense / total_target) * 100).toFixed(1)}%</strong>
              </>
            )}
          </p>
        </>
      ) : (
        <>
          <img src={noExpenses} alt="" width={96} height={96} />
          <p className="medium13_666666">暂无数据</p>
        </>
      )}
    </ShadowCard>
  )
}
