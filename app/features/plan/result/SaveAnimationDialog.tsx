import { useState } from 'react'
import { SaveAnimationType, type SavingsPlanModel } from '../../../../shared/records/plan'
import { PrimaryButton } from '../../../ui/buttons'
import { Fireworks } from '../../../ui/motion/Fireworks'
import { showOverlay } from '../../../ui/overlay'
import { screenHeight } from '../../../ui/screen'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import { PlanResultView } from './PlanResultView'
import { PlanResultVM } from './PlanResultVM'
import styles from './SaveAnimationDialog.module.css'

interface Props {
  plan: SavingsPlanModel
  type: SaveAnimationType
  /** False: all parts are there at once. */
  animated?: boolean
}

/** Celebrates what has become of a plan. True when the person wants to see more of it. */
export async function showSaveAnimationDialog(props: Props): Promise<boolean> {
  const dialog = (close: (wantsMore?: boolean) => void) => <SaveAnimationDialog {...props} close={close} />
  const tag = `SaveAnimationDialog${props.type.name}${props.plan.name}`
  return (await showOverlay<boolean>(dialog, { tag, align: 'bottom', maskColor: 'transparent' })) === true
}

function SaveAnimationDialog({
  plan,
  type,
  animated = true,
  close,
}: Props & { close(wantsMore?: boolean): void }) {
  useOwnViewModel(() => new PlanResultVM(plan.id, close))
  const [hasPlayed, setPlayed] = useState(false)
  const isNew = type === SaveAnimationType.create || type === SaveAnimationType.update
  return (
    <div className={styles.dialog} style={{ height: screenHeight() }}>
      <PlanResultView
        plan={plan}
        title={type.message}
        actions={<PrimaryButton onTap={() => close(true)}>{isNew ? '查看详情' : '确认'}</PrimaryButton>}
        isAnimated={animated}
        isStamped={type === SaveAnimationType.completed}
        onClose={close}
      >
        {!hasPlayed && isNew && <Fireworks onEnd={() => setPlayed(true)} />}
      </PlanResultView>
    </div>
  )
}
