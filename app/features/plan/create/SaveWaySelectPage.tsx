import { fixedSaveTypes, SaveType, saveTypeShortLabel } from '../../../../shared/records/plan'
import { PrimaryButton } from '../../../ui/buttons'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { PlanHeading } from './PlanHeading'
import type { PlanStepViewModel } from './PlanStepViewModel'
import styles from './SaveWaySelectPage.module.css'

const { increment_daily, increment_weekly, increment_monthly, daily_free } = SaveType
const saveWayGroups = {
  定额存钱: fixedSaveTypes,
  递增存钱: [increment_daily, increment_weekly, increment_monthly],
  自由存钱: [daily_free],
}

export function SaveWaySelectPage({ viewModel: { creation } }: { viewModel: PlanStepViewModel }) {
  useObservable(creation)
  return (
    <TitledPageScaffold
      title="存钱方式"
      titleView={<span />}
      footer={
        <footer className={styles.footer}>
          <PrimaryButton onTap={() => creation.confirmSaveWay()}>确定</PrimaryButton>
        </footer>
      }
    >
      <PlanHeading>
        为<mark className={styles.name}>{creation.name.value}</mark>选择一个存钱方式～
      </PlanHeading>
      {Object.entries(saveWayGroups).map(([title, types]) => (
        <div key={title} className={styles.group} role="radiogroup" aria-label={title}>
          <h2 className="medium15_333333">{title}</h2>
          {types.map((type) => (
            <TapGuard
              key={type.name}
              role="radio"
              aria-checked={type === creation.saveType.value}
              onTap={() => creation.chooseSaveWay(type)}
            >
              {saveTypeShortLabel(type)}
            </TapGuard>
          ))}
        </div>
      ))}
    </TitledPageScaffold>
  )
}
