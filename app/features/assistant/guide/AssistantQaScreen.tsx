import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { PressBounce } from '../../../ui/motion/PressBounce'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { areNodesEqual } from './AssistantQANode'
import styles from './AssistantQaScreen.module.css'
import type { AssistantQaViewModel } from './AssistantQaViewModel'
import { GuideScreenFrame } from './GuideScreenFrame'

export function AssistantQaScreen({ viewModel }: { viewModel: AssistantQaViewModel }) {
  const { question = '', transition, options } = useObservable(viewModel.node)
  const chosen = useObservable(viewModel.chosen)
  const bottom = (
    <>
      <PrimaryButton onTap={chosen ? () => void viewModel.onGuideNextTap() : undefined}>下一步</PrimaryButton>
      <TapGuard
        className={classes('regular13_999999', styles.back, !viewModel.canStepBack && styles.hidden)}
        onTap={() => viewModel.guideStepBack()}
      >
        回到上一步
      </TapGuard>
    </>
  )
  return (
    <GuideScreenFrame viewModel={viewModel} text={question} bottom={bottom}>
      <div className={styles.options}>
        {!transition &&
          options.map((option) => {
            const isChosen = chosen !== null && areNodesEqual(option, chosen)
            return (
              <PressBounce
                key={question + option.anwer}
                className={classes('medium15_333333', styles.option, isChosen && styles.chosen)}
                bounce={styles.squash}
                isChosen={isChosen}
                onTap={() => viewModel.onGuideOptionTap(option)}
              >
                {option.anwer}
              </PressBounce>
            )
          })}
      </div>
    </GuideScreenFrame>
  )
}
