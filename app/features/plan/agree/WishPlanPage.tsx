import type { ComponentType } from 'react'
import { WishPageType } from '../../../../shared/records/plan'
import { RoundBackButton, RoundCloseButton } from '../../../ui/buttons'
import settings from '../../../ui/icons/settings.svg'
import home from '../../../ui/icons/tab-home.svg'
import background from '../../../ui/pictures/wish-plan-background.svg'
import { showActionSheet } from '../../../ui/sheets/ActionSheet'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { WishBasicStepView } from './WishBasicStepView'
import { WishCompletedStepView } from './WishCompletedStepView'
import styles from './WishPlanPage.module.css'
import type { StepProps, WishPlanViewModel } from './WishPlanViewModel'
import { WishPlanWayStepView } from './WishPlanWayStepView'
import { WishProposalStepView } from './WishProposalStepView'
import { WishStepFrame } from './WishStepFrame'

const { basic, planWay, proposal, completed: bookWritten } = WishPageType
const views: Record<string, ComponentType<StepProps>> = {
  [basic.name]: WishBasicStepView,
  [planWay.name]: WishPlanWayStepView,
  [proposal.name]: WishProposalStepView,
}

export function WishPlanPage({ viewModel }: StepProps) {
  useObservable(viewModel)
  const step = viewModel.step.value
  const StepView = views[step.name] ?? WishCompletedStepView
  const goBack = () => void viewModel.onWishPlanBack()
  return (
    <main className={styles.page} aria-label="心愿计划">
      {!step.hasBook && <img src={background} alt="" className={styles.background} />}
      <WishStepFrame key={step.name} viewModel={viewModel}>
        <StepView viewModel={viewModel} />
      </WishStepFrame>
      <div className={styles.back}>
        {step === bookWritten ? (
          <RoundBackButton label="回到首页" icon={home} onTap={goBack} />
        ) : (
          <RoundCloseButton onTap={goBack} />
        )}
      </div>
      {viewModel.canChangePlan && (
        <TapGuard className={styles.menu} aria-label="更多" onTap={() => showWishPlanMenu(viewModel)}>
          <img src={settings} alt="" width={24} height={24} />
        </TapGuard>
      )}
      <div role="status" className={styles.notice}>
        {viewModel.notice.value.trim() && <p>{viewModel.notice.value}</p>}
      </div>
    </main>
  )
}

function showWishPlanMenu(viewModel: WishPlanViewModel): void {
  const edit = { label: <span className="medium17_333333">编辑</span>, onTap: () => viewModel.editPlan() }
  const remove = {
    label: <span className="medium17_E26955">删除</span>,
    onTap: () => viewModel.deleteWishPlan(),
  }
  showActionSheet(viewModel.canEdit ? [edit, remove] : [remove])
}
