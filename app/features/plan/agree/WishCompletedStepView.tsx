import { classes } from '../../../ui/classes'
import { Fireworks } from '../../../ui/motion/Fireworks'
import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import fingerprint from '../../../ui/pictures/fingerprint.svg'
import complete from '../../../ui/pictures/plan-complete.svg'
import { adaptHeight } from '../../../ui/screen'
import styles from './BookStep.module.css'
import { PlanBook } from './PlanBook'
import type { StepProps } from './WishPlanViewModel'

/** The plan as the two sign it, or have signed it. */
export function WishCompletedStepView({ viewModel }: StepProps) {
  const form = viewModel.form.value
  const { planCompleted } = form
  const isStarted = viewModel.planStarted.value
  return (
    <>
      <h1 className={styles.heading}>{viewModel.showsInviteActions ? '等待对方确认' : '确认计划书'}</h1>
      <SlideUpInWidget distance={adaptHeight(200)} delay={300}>
        <section
          ref={(book) => {
            viewModel.planCard = book
          }}
          className={styles.book}
          aria-label="计划书"
        >
          <div className={styles.page}>
            <PlanBook
              form={form}
              initiatorSignature={<Signature className={!planCompleted && styles.first} />}
              partnerSignature={
                (isStarted || planCompleted) && <Signature className={isStarted && styles.second} />
              }
            />
          </div>
        </section>
      </SlideUpInWidget>
      {planCompleted && (
        <img src={complete} alt="已完成" width={96} height={96} className={styles.complete} />
      )}
      {isStarted && <Fireworks />}
    </>
  )
}

/** A thumb was pressed under a name. */
function Signature({ className }: { className: string | false | undefined }) {
  return (
    <img
      src={fingerprint}
      alt="已签名"
      width={27}
      height={32}
      className={classes(styles.signature, className)}
    />
  )
}
