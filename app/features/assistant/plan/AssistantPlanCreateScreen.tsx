import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import mascot from '../../../ui/pictures/mascot.svg'
import { bottomSafeSpacingFrom } from '../../../ui/screen'
import { useObservable } from '../../../ui/useObservable'
import { AssistantFeatureSwiper } from './AssistantFeatureSwiper'
import styles from './AssistantPlanCreateScreen.module.css'
import type { AssistantPlanCreateViewModel } from './AssistantPlanCreateViewModel'
import speech from './speech.module.css'

export function AssistantPlanCreateScreen({ viewModel }: { viewModel: AssistantPlanCreateViewModel }) {
  const isGenerated = useObservable(viewModel.generated)
  return (
    <main className={styles.screen} aria-label="生成计划">
      <div className={styles.speech}>
        <p className={classes('medium14_333333', speech.bubble, styles.bubble)}>
          正在为你制作专属计划，请稍等一下哦～
        </p>
        <img src={mascot} alt="" width={96} height={96} />
      </div>
      <div className={styles.features}>
        <AssistantFeatureSwiper carousel={viewModel.features} />
      </div>
      <PrimaryButton
        className={styles.button}
        style={{ marginBottom: bottomSafeSpacingFrom(50) }}
        onTap={isGenerated ? () => viewModel.openPlan() : undefined}
      >
        {isGenerated ? '查看计划' : '计划生成中…'}
      </PrimaryButton>
    </main>
  )
}
