import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import { adaptHeight } from '../../../ui/screen'
import styles from './BookStep.module.css'
import { PlanBook } from './PlanBook'
import type { StepProps } from './WishPlanViewModel'

/** The whole plan once more, before the partner gets to see it. */
export function WishProposalStepView({ viewModel }: StepProps) {
  const form = viewModel.form.value
  return (
    <>
      <h1 className={styles.heading}>确认计划书</h1>
      <SlideUpInWidget distance={adaptHeight(200)} delay={form.system ? 300 : 0}>
        <section className={styles.book} aria-label="计划书">
          <div className={styles.page}>
            <PlanBook form={form} editor={viewModel} />
          </div>
        </section>
      </SlideUpInWidget>
    </>
  )
}
