import { amountText } from '../../../core/amounts'
import expense from '../../../ui/icons/expense.svg'
import income from '../../../ui/icons/income.svg'
import saving from '../../../ui/icons/saving.svg'
import { SettingsRow } from '../../../ui/rows'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './PlanningSettingsPage.module.css'
import type { PlanningSettingsViewModel } from './PlanningSettingsViewModel'
import { plannedTypes } from './planTargets'

const rows = {
  expense: { icon: expense, title: '两人共同支出规划', unset: '设置预算' },
  income: { icon: income, title: '两人共同收入规划', unset: '设置预算' },
  store: { icon: saving, title: '两人共同存钱规划', unset: '添加存钱计划' },
}

export function PlanningSettingsPage({ viewModel }: { viewModel: PlanningSettingsViewModel }) {
  useObservable(viewModel)
  return (
    <TitledPageScaffold
      title="规划设置"
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.retry()}
    >
      <h2 className={`${styles.heading} medium17_333333`}>{viewModel.planningMonthLabel}的财务规划目标</h2>
      <div className={styles.rows}>
        {plannedTypes.map((flowType) => {
          const { icon, title, unset } = rows[flowType.value]
          const target = viewModel.targetOf(flowType)
          return (
            <SettingsRow
              key={title}
              isCard
              icon={icon}
              title={title}
              titleStyle="medium15_333333"
              valueStyle={target > 0 ? 'medium14_333333' : 'regular14_999999'}
              value={target > 0 ? amountText(target) : unset}
              onTap={() => viewModel.changeTarget(flowType, title)}
            />
          )
        })}
      </div>
    </TitledPageScaffold>
  )
}
