import type { ReactNode } from 'react'
import styles from './CoverCard.module.css'
import { classes } from './classes'
import type { CoverPalette } from './coverPalette'
import { RoundedImage } from './pictures'
import { TapGuard } from './TapGuard'

interface Props {
  cover: string
  /** Of the cover. Until it is known, what is written on it is white. */
  palette: CoverPalette | null
  width?: number
  height: number
  className?: string | undefined
  onTap(): unknown
  children: ReactNode
  /** Lies on the card and takes taps of its own. */
  note?: ReactNode
}

/** A card with a picture that somebody has chosen. */
export function CoverCard({ cover, palette, width = 343, height, className, onTap, children, note }: Props) {
  return (
    <article
      className={classes(styles.card, palette?.isLight && styles.light, className)}
      style={{ width, height }}
    >
      <TapGuard className={styles.face} onTap={onTap}>
        <RoundedImage source={cover} width={width} height={height} placeholder={<i />} />
        <i className={styles.shade} />
        {children}
      </TapGuard>
      {note}
    </article>
  )
}
