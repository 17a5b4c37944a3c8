import { type ButtonHTMLAttributes, type Ref, useState } from 'react'
import { classes } from './classes'
import styles from './TapGuard.module.css'
import { TapLock } from './TapLock'

interface Props extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> {
  onTap(): unknown
  ref?: Ref<HTMLButtonElement> | undefined
}

/** A button that an impatient or double tap can't fire twice. Draws nothing of its own. */
export function TapGuard({ onTap, className, ...button }: Props) {
  const [lock] = useState(() => new TapLock())
  return (
    <button
      type="button"
      className={classes(styles.tap, className)}
      onClick={(event) => lock.run(onTap, event.timeStamp)}
      {...button}
    />
  )
}
