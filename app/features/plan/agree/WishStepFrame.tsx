import type { ReactNode } from 'react'
import { WishPageType } from '../../../../shared/records/plan'
import { PillButton, PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { FlyAwayWrapper } from '../../../ui/motion/FlyAwayWrapper'
import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import { PlanPartners } from '../share/PlanPartners'
import type { StepProps, WishPlanViewModel } from './WishPlanViewModel'
import styles from './WishStepFrame.module.css'

/** What all steps have in common: how they go, and what can be done at the lower edge. */
export function WishStepFrame({ viewModel, children }: StepProps & { children: ReactNode }) {
  const step = viewModel.step.value
  return (
    <>
      <FlyAwayWrapper
        isLeaving={viewModel.isLeaving.value}
        duration={step.leavingTime}
        onEnd={() => viewModel.advanceWishPageStep()}
      >
        <div className={styles.content}>
          {children}
          {step.hasBook && (
            <div className={styles.partners}>
              <SlideUpInWidget>
                <PlanPartners />
              </SlideUpInWidget>
            </div>
          )}
        </div>
      </FlyAwayWrapper>
      <footer className={classes(styles.bottom, viewModel.bottomVisible.value && styles.visible)}>
        <StepActions viewModel={viewModel} />
      </footer>
    </>
  )
}

function StepActions({ viewModel }: StepProps) {
  if (viewModel.showsInviteActions)
    return (
      <ActionRow
        less={['回到列表', () => viewModel.backToPlanList()]}
        more={['邀请Ta确认计划', () => viewModel.sharePlanBook({ sendInvitePush: true })]}
      />
    )
  if (viewModel.planStarted.value)
    return (
      <ActionRow
        less={['分享计划书', () => viewModel.sharePlanBook()]}
        more={['开始存钱', () => viewModel.startSaving()]}
      />
    )
  return (
    <PrimaryButton
      isIncomplete={!isReady(viewModel)}
      style={{ opacity: isReady(viewModel) ? 1 : 0.5, color: 'var(--text)' }}
      onTap={() => viewModel.finishStep()}
    >
      {labelOf(viewModel)}
    </PrimaryButton>
  )
}

type Action = readonly [label: string, run: () => unknown]

function ActionRow({ less, more }: { less: Action; more: Action }) {
  return (
    <div className={styles.row}>
      <PillButton color="#f1f1f1" className="medium15_333333" onTap={less[1]}>
        {less[0]}
      </PillButton>
      <PrimaryButton onTap={more[1]}>{more[0]}</PrimaryButton>
    </div>
  )
}

function isReady(viewModel: WishPlanViewModel): boolean {
  if (viewModel.step.value === WishPageType.basic) return viewModel.isBasicStepComplete
  return viewModel.step.value !== WishPageType.planWay || viewModel.chosenItem !== null
}

function labelOf({ step, form }: WishPlanViewModel): string {
  if (!step.value.hasBook) return '下一步'
  return form.value.planCompleted ? '分享' : '开启计划'
}
