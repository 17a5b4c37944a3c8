import type { ReactNode } from 'react'
import coins from '../../../ui/pictures/coin-pile.svg'
import pair from '../../../ui/pictures/match-pair.svg'
import styles from './PlanHeading.module.css'

/** The two and their coins, above what is asked. */
export function PlanHeading({ children }: { children: ReactNode }) {
  return (
    <header className={styles.heading}>
      <img src={pair} alt="" width={160} height={110} />
      <img src={coins} alt="" className={styles.coins} />
      <h1 className="medium17_333333">{children}</h1>
    </header>
  )
}
