import { useLayoutEffect } from 'react'
import { secondTaps } from './secondTaps'
import styles from './TouchVeil.module.css'

/**
 * Lies over what has just come: the second tap of an impatient finger is meant for what it saw before. It takes no
 * focus either. What has one is a layer of the screen, whose coming and going `secondTaps` knows by it.
 */
export function TouchVeil() {
  // Before the next touch, however busy the phone is.
  useLayoutEffect(() => {
    secondTaps().noteChange()
    return () => secondTaps().noteChange()
  }, [])
  return <div className={styles.veil} onMouseDown={(event) => event.preventDefault()} aria-hidden />
}
