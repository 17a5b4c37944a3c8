import type { CSSProperties, ReactNode } from 'react'
import styles from './MarkerHighlightDecoration.module.css'

interface Props {
  thickness: number
  /** Of the stroke, down from the foot of the line. */
  shift?: number
  children: ReactNode
}

/** Underlined with a marker, each line of its own. */
export function MarkerHighlightDecoration({ thickness, shift = 0, children }: Props) {
  const stroke = { '--thickness': `${thickness}px`, '--shift': `${shift}px` } as CSSProperties
  return (
    <mark className={styles.marked} style={stroke}>
      {children}
    </mark>
  )
}
