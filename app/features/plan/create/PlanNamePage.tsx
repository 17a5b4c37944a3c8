import { PrimaryButton } from '../../../ui/buttons'
import edit from '../../../ui/icons/edit.svg'
import car from '../../../ui/pictures/plan-car.svg'
import home from '../../../ui/pictures/plan-home.svg'
import show from '../../../ui/pictures/plan-show.svg'
import travel from '../../../ui/pictures/plan-travel.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { longestPlanName } from '../SavingsPlanForm'
import { PlanHeading } from './PlanHeading'
import styles from './PlanNamePage.module.css'
import type { PlanStepViewModel } from './PlanStepViewModel'

const popularNames = { 一起旅游: travel, 一起看演出: show, 一起买房: home, 一起买车: car }

export function PlanNamePage({ viewModel: { creation } }: { viewModel: PlanStepViewModel }) {
  useObservable(creation)
  return (
    <TitledPageScaffold
      title="存钱计划名称"
      titleView={<span />}
      loadState={creation.loadState.value}
      onRetry={() => creation.loadPlanDetail()}
    >
      <PlanHeading>为你的存钱计划想一个名称吧～</PlanHeading>
      <label className={styles.name}>
        <img src={edit} alt="" width={20} height={20} />
        <input
          className="medium17_333333"
          aria-label="计划名称"
          placeholder={`点击输入名称 0/${longestPlanName}`}
          maxLength={longestPlanName}
          value={creation.name.value}
          onChange={(event) => creation.setPlanName(event.target.value)}
        />
      </label>
      <PrimaryButton isIncomplete={!creation.isPlanNameValid} onTap={() => creation.confirmPlanName()}>
        确认
      </PrimaryButton>
      <h2 className={styles.popular}>其他情侣都在用的热门计划名称</h2>
      <div className={styles.names}>
        {Object.entries(popularNames).map(([name, picture]) => (
          <TapGuard key={name} onTap={() => creation.selectPopularPlanName(name)}>
            <span className="medium13_333333">{name}</span>
            <img src={picture} alt="" width={44} height={44} />
          </TapGuard>
        ))}
      </div>
    </TitledPageScaffold>
  )
}
