import styles from './TouchVeil.module.css'

/**
 * Lies over what has just come: the second tap of an impatient finger is meant for what it saw before. It takes no
 * focus either.
 */
export function TouchVeil() {
  return <div className={styles.veil} onMouseDown={(event) => event.preventDefault()} aria-hidden />
}
