import { type CSSProperties, useEffect, useState } from 'react'
import { SavePlanConfirmStatus } from '../../../../shared/records/plan'
import { appEventBus } from '../../../core/AppEventBus'
import { classes } from '../../../ui/classes'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import { WishCompletedEvent } from '../events'
import { bubbleTitleText, isBigBubble } from './bubblePlaces'
import styles from './WishBubble.module.css'

interface Props {
  wish: SavingsPlanForm
  onTap(): unknown
}

/** One wish, floating. The halo says that there is a plan for it, or that it has come true. */
export function WishBubble({ wish, onTap }: Props) {
  // A load that comes meanwhile neither cuts the entrance off nor changes the beat.
  const [{ isAppearing, floatDuration }] = useState(wish)
  const [isSwelling, setSwelling] = useState(false)
  const { id, plan_id, completed, confirm_status, user_id } = wish
  // All under one key: the bubble that came last answers for the pond.
  useEffect(
    () => appEventBus().subscribeEvent(WishCompletedEvent, () => setSwelling(true), 'wish_once_completed'),
    [],
  )
  const isWaiting = plan_id !== null && confirm_status === SavePlanConfirmStatus.unConfirmed.number
  return (
    <TapGuard
      className={classes(
        styles.bubble,
        isBigBubble(wish) && styles.big,
        (plan_id !== null || completed) && styles.planned,
        isAppearing && styles.appearing,
        wish.isLeaving && styles.leaving,
        isSwelling && styles.swelling,
      )}
      style={
        {
          '--color': `#${wish.color}`,
          '--float': `${floatDuration}ms`,
          // Each is on its own way already.
          '--begun': `${-((id * 619) % floatDuration)}ms`,
        } as CSSProperties
      }
      aria-label={wish.title}
      onAnimationEnd={({ pseudoElement }) => pseudoElement === '::before' && setSwelling(false)}
      onTap={onTap}
    >
      <span>{bubbleTitleText(wish)}</span>
      {isWaiting && !userService().isCurrentUserId(user_id) && <i className={styles.dot} />}
    </TapGuard>
  )
}
