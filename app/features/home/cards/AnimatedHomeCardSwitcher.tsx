import { type ReactNode, useEffect, useEffectEvent } from 'react'
import type { BelongType } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import { followSwipe } from '../../../ui/followSwipe'
import { useObservable } from '../../../ui/useObservable'
import styles from './AnimatedHomeCardSwitcher.module.css'
import type { HomeCards } from './HomeCards'

interface Props {
  cards: HomeCards
  /** True when a move starts, false when it ends. */
  onAnimating(isAnimating: boolean): void
  children(scope: BelongType): ReactNode
}

/** Shows one of the month cards. A finger or a mouse pulls the next one in. */
export function AnimatedHomeCardSwitcher({ cards, onAnimating, children }: Props) {
  const shown = useObservable(cards.cardScope)
  const move = useObservable(cards.cardMove)
  const isAnimating = move !== null
  const tell = useEffectEvent(onAnimating)
  useEffect(() => tell(isAnimating), [isAnimating])
  return (
    <div
      className={styles.switcher}
      onPointerDown={(press) => followSwipe(press.nativeEvent, (_end, velocity) => cards.swipeCard(velocity))}
    >
      {move && (
        <div key={move.from.name} className={classes(styles.leaving, styles[move.way])} inert>
          {children(move.from)}
        </div>
      )}
      <div key={shown.name} className={classes(move && styles.arriving, move && styles[move.way])}>
        {children(shown)}
      </div>
    </div>
  )
}
