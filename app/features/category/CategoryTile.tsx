import type { ReactNode } from 'react'
import { classes } from '../../ui/classes'
import styles from './CategoryTile.module.css'

interface Props {
  label: string
  picture: ReactNode
  isChosen: boolean
  disabled?: boolean | undefined
  onTap(): void
}

/** One of a grid of categories. */
export function CategoryTile({ label, picture, isChosen, disabled, onTap }: Props) {
  return (
    <button
      type="button"
      className={classes(styles.item, isChosen && styles.chosen)}
      aria-pressed={isChosen}
      disabled={disabled}
      onClick={onTap}
    >
      <span className={styles.icon}>{picture}</span>
      {label}
    </button>
  )
}
