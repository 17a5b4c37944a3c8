import { RoundBackButton } from '../../ui/buttons'
import backdrop from '../../ui/pictures/match-backdrop.svg'
import styles from './MatchBackdrop.module.css'

/** Behind the top of a page that looks for a partner, with the way back. */
export function MatchBackdrop() {
  return (
    <>
      <img src={backdrop} alt="" className={styles.backdrop} />
      <div className={styles.back}>
        <RoundBackButton />
      </div>
    </>
  )
}
