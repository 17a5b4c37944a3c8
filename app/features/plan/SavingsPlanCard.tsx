import type { CSSProperties } from 'react'
import type { SavingsPlanModel } from '../../../shared/records/plan'
import { formatCompactAmount } from '../../core/amounts'
import { CoverCard, useSeenCover } from '../../ui/CoverCard'
import { classes } from '../../ui/classes'
import type { CoverPalette } from '../../ui/coverPalette'
import complete from '../../ui/pictures/plan-complete.svg'
import { TapGuard } from '../../ui/TapGuard'
import { userService } from '../account/UserService'
import { planTargetText } from './planSummary'
import styles from './SavingsPlanCard.module.css'
import { isWaiting, openSavingsPlan, openWishPlanCard } from './savingsPlans'

/** A savings plan in the list of all: how far it is, and what it waits for. */
export function SavingsPlanCard({ plan }: { plan: SavingsPlanModel }) {
  const seen = useSeenCover(plan.cover)
  const { palette } = seen
  const { id, name, completed, current, target } = plan
  const isOpen = !completed && !isWaiting(plan)
  return (
    <CoverCard
      {...seen}
      width={331}
      height={isOpen ? 190 : 158}
      className={classes(styles.card, palette?.isLight && styles.light)}
      onTap={() => openWishPlanCard(plan)}
      note={
        completed && (
          <TapGuard className={styles.note} onTap={() => openSavingsPlan(id)}>
            存钱已完成，
            <br />
            快去享受双人之旅吧～
          </TapGuard>
        )
      }
    >
      <h2 className={styles.name}>{name}</h2>
      <div className={classes(styles.row, isOpen && styles.open)}>
        <p className={styles.amount}>
          {formatCompactAmount((isWaiting(plan) ? target : current) / 100)}
          {isOpen && <small>{planTargetText(plan)}</small>}
        </p>
        {!completed && <PlanState plan={plan} />}
      </div>
      {isOpen && palette?.dominantColour && <SavedShares plan={plan} palette={palette} />}
      {completed && <img src={complete} alt="已完成" width={72} height={72} className={styles.complete} />}
    </CoverCard>
  )
}

/** The card's tap does what it says. */
function PlanState({ plan }: { plan: SavingsPlanModel }) {
  if (!isWaiting(plan) && plan.stored) return <span className={styles.kept}>已坚持{plan.terms}期</span>
  const waitsForPartner = isWaiting(plan) && userService().isCurrentUserId(plan.user_id)
  return (
    <span className={classes(styles.state, waitsForPartner && styles.waiting)}>
      {waitsForPartner ? '等待确认' : isWaiting(plan) ? '去确认' : '去存钱'}
      {plan.dot && <i className={styles.dot} />}
    </span>
  )
}

/** What each of the two has saved, of the target or of what is more. */
function SavedShares({ plan, palette }: { plan: SavingsPlanModel; palette: CoverPalette }) {
  const { self_current, other_current, target } = plan
  const whole = Math.max(self_current + other_current, target)
  const shares = [self_current, other_current].filter((saved) => saved > 0)
  return (
    <div className={styles.strip} style={{ '--cover': palette.dominantColour } as CSSProperties}>
      <div className={styles.shares}>
        {shares.map((saved, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: both may have saved the same
          <i key={index} style={{ width: `${(100 * saved) / whole}%` }} />
        ))}
      </div>
    </div>
  )
}
