import { PrimaryButton } from '../../../ui/buttons'
import { RoundedImage } from '../../../ui/pictures'
import { screenWidth } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { longestPlanName } from '../SavingsPlanForm'
import styles from './PlanCreatePage.module.css'
import type { PlanStepViewModel } from './PlanStepViewModel'
import { SaveWayFormCard } from './SaveWayFormCard'

export function PlanCreatePage({ viewModel: { creation } }: { viewModel: PlanStepViewModel }) {
  useObservable(creation)
  const form = creation.wayForm.valueOrNull
  return (
    <TitledPageScaffold
      title="存钱计划"
      footer={
        <footer className={styles.footer}>
          <PrimaryButton isIncomplete={!creation.canCreate} onTap={() => creation.submitPlanForm()}>
            确认
          </PrimaryButton>
        </footer>
      }
    >
      <section className={styles.cover}>
        <RoundedImage source={creation.selectedPlanCoverUrl} width={screenWidth()} height={271} />
        <input
          className="medium17_333333"
          aria-label="计划名称"
          placeholder="点击输入存钱计划"
          maxLength={longestPlanName}
          value={creation.name.value}
          onChange={(event) => creation.setPlanName(event.target.value)}
        />
        <TapGuard className={styles.edit} onTap={() => creation.openPlanCoverPicker()}>
          编辑封面
        </TapGuard>
      </section>
      {form && <SaveWayFormCard form={form} />}
    </TitledPageScaffold>
  )
}
