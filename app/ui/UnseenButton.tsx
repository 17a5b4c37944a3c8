import { classes } from './classes'
import styles from './UnseenButton.module.css'

interface Props {
  children: string
  onTap(): void
}

/** Does what a finger swipes or drags, for a keyboard and for who can't see the page. Shows while the keyboard is on it. */
export function UnseenButton({ children, onTap }: Props) {
  return (
    <button type="button" className={classes('unseen', styles.button)} onClick={onTap}>
      {children}
    </button>
  )
}
