import { PrimaryButton, SecondaryButton } from '../../../ui/buttons'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { PlanResultView } from './PlanResultView'
import styles from './WaitingPlanPage.module.css'
import type { WaitingPlanVM } from './WaitingPlanVM'

export function WaitingPlanPage({ viewModel }: { viewModel: WaitingPlanVM }) {
  useObservable(viewModel)
  return (
    <PlanResultView
      plan={viewModel.plan.value}
      title={viewModel.title}
      actions={<PlanActions viewModel={viewModel} />}
      onClose={() => viewModel.close()}
    />
  )
}

function PlanActions({ viewModel }: { viewModel: WaitingPlanVM }) {
  if (viewModel.hasBegun.value)
    return <PrimaryButton onTap={() => viewModel.openPlan()}>查看详情</PrimaryButton>
  if (viewModel.role === null) return <PrimaryButton onTap={() => viewModel.close()}>确认</PrimaryButton>
  if (viewModel.role === 'initiator')
    return (
      <SecondaryButton className={styles.cancel} onTap={() => viewModel.cancelPlan()}>
        取消计划
      </SecondaryButton>
    )
  return (
    <>
      <div className={styles.choice}>
        <SecondaryButton onTap={() => viewModel.changePlan()}>修改计划</SecondaryButton>
        <PrimaryButton onTap={() => viewModel.confirmPlan()}>确定</PrimaryButton>
      </div>
      <TapGuard className={styles.refuse} onTap={() => viewModel.cancelPlan()}>
        我不想启动这个存钱计划
      </TapGuard>
    </>
  )
}
