import { formatDate } from '../../../../shared/dates'
import { BillAmountUserType } from '../../../../shared/records/billChoices'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import { SettingsRow } from '../../../ui/rows'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { ChoiceChip } from '../search/ChoiceChip'
import styles from './BillClearPage.module.css'
import type { BillClearViewModel } from './BillClearViewModel'

export function BillClearPage({ viewModel }: { viewModel: BillClearViewModel }) {
  useObservable(viewModel)
  const [start, end] = [viewModel.startDate.valueOrNull, viewModel.endDate.valueOrNull]
  return (
    <TitledPageScaffold
      title="账单清除"
      footer={
        <div className={styles.footer}>
          <PrimaryButton isIncomplete={!start || !end} onTap={() => viewModel.clearBillsInRange()}>
            开始清除
          </PrimaryButton>
        </div>
      }
    >
      <ShadowCard className={styles.card}>
        <h2 className="medium14_333333">选择账单时间范围</h2>
        <DayRow title="开始时间" day={start} onTap={() => viewModel.pickStartDate()} />
        <DayRow title="结束时间" day={end} onTap={() => viewModel.pickEndDate()} />
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <h2 className="medium14_333333">选择账单关联方</h2>
        <div className={styles.targets}>
          {BillAmountUserType.members.map((target) => (
            <ChoiceChip
              key={target.name}
              isChosen={target === viewModel.target.value}
              onTap={() => viewModel.chooseTarget(target)}
            >
              {target.label}
            </ChoiceChip>
          ))}
        </div>
      </ShadowCard>
    </TitledPageScaffold>
  )
}

function DayRow({ title, day, onTap }: { title: string; day: Date | null; onTap(): unknown }) {
  return (
    <div className={styles.day}>
      <SettingsRow title={title} value={day && formatDate(day, 'yyyy.M.d')} onTap={onTap} />
    </div>
  )
}
