import { type CSSProperties, type Ref, useState } from 'react'
import { dottedDay } from '../../../../shared/dates'
import { formatCompactAmount } from '../../../core/amounts'
import { toChineseNumeral } from '../../../core/toChineseNumeral'
import { classes } from '../../../ui/classes'
import { elasticOut } from '../../../ui/easing'
import heart from '../../../ui/icons/heart.svg'
import { ProfileAvatar, RoundedImage } from '../../../ui/pictures'
import coin from '../../../ui/pictures/coin.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import styles from './PlanPeriodCard.module.css'
import type { PlanPeriodRow } from './planPeriodRows'

interface Props {
  isFreePlan: boolean
  period: PlanPeriodRow
  index: number
  /** The one that asks for money now. */
  isPresent: boolean
  onTap(): unknown
  ref?: Ref<HTMLButtonElement> | undefined
}

/** One period of a plan. Once both have saved, it has another face. */
export function PlanPeriodCard({ isFreePlan, period, index, isPresent, onTap, ref }: Props) {
  const { self, partner } = period
  const isSaved = self.done && partner.done
  // Only what happens in sight is celebrated, and again after a deposit was taken back.
  const [wasOpen, setWasOpen] = useState(!isSaved)
  if (!isSaved && !wasOpen) setWasOpen(true)

  const cents = [self, partner].reduce((sum, { done, amount }) => sum + (done ? (amount ?? 0) : 0), 0)
  const face = {
    isPresent,
    label: isFreePlan ? `第${toChineseNumeral(index + 1)}期` : dottedDay(self.date),
    amount: formatCompactAmount(cents / 100),
  }
  return (
    <TapGuard
      ref={ref}
      className={classes(styles.card, isSaved && wasOpen && styles.celebrating)}
      onTap={onTap}
    >
      <Face {...face} state={self.done ? '待Ta存入' : '待存入'} isCovered={isSaved} />
      {isSaved && <Face {...face} state="已存入" className={styles.saved} />}
      <PlanPeriodFlipCards period={period} />
    </TapGuard>
  )
}

interface FaceProps {
  label: string
  isPresent: boolean
  amount: string
  state: string
  className?: string | undefined
  isCovered?: boolean
}

function Face({ label, isPresent, amount, state, className, isCovered }: FaceProps) {
  return (
    <span className={classes(styles.face, className)} aria-hidden={isCovered}>
      <span>
        {label}
        {isPresent && <em className={styles.present}>本期</em>}
      </span>
      <span className={styles.amount}>{amount}</span>
      <span className={styles.state}>{state}</span>
    </span>
  )
}

/** The two people. Whoever has saved turns into a coin. */
function PlanPeriodFlipCards({ period }: Pick<Props, 'period'>) {
  const isSaved = period.self.done && period.partner.done
  const people = [
    { name: 'self', profile: userService().getUserInfo() },
    { name: 'partner', profile: userService().getFriendInfo() },
  ] as const
  return (
    <span className={styles.people} style={{ '--elastic': elasticOut } as CSSProperties}>
      {people.map(({ name }) => (
        <i
          key={name}
          className={classes(styles.burst, styles[name], period[name].done && !isSaved && styles.ring)}
        />
      ))}
      {people.map(({ name, profile }) => (
        <span key={name} className={classes(styles.person, styles[name])}>
          <span className={classes(styles.sides, period[name].done && styles.turned)}>
            <ProfileAvatar profile={profile} size={36} borderWidth={2} borderColor="white" />
            <RoundedImage
              source={period[name].picture}
              width={36}
              radius={18}
              fit="contain"
              placeholder={<img src={coin} alt="" width={36} height={36} />}
            />
          </span>
        </span>
      ))}
      {isSaved && <img src={heart} alt="" width={20} height={20} className={styles.heart} />}
    </span>
  )
}
