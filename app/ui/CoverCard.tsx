import { type ReactNode, type RefObject, useRef, useState } from 'react'
import styles from './CoverCard.module.css'
import { classes } from './classes'
import { type CoverPalette, useCoverPalette } from './coverPalette'
import { RoundedImage } from './pictures'
import { TapGuard } from './TapGuard'
import { useSeen } from './useSeen'

interface SeenCover {
  card: RefObject<HTMLElement | null>
  cover: string
  /** Of the cover. Until it is known, what is written on it is white. */
  palette: CoverPalette | null
}

/**
 * The picture comes once some of its card is in sight. A partner may have made hundreds of them with large ones, and each
 * takes a moment in which the app stands still.
 */
export function useSeenCover(address: string): SeenCover {
  const card = useRef<HTMLElement>(null)
  const [isSeen, setSeen] = useState(false)
  useSeen(card, () => setSeen(true), 0)
  const cover = isSeen ? address : ''
  return { card, cover, palette: useCoverPalette(cover) }
}

interface Props extends SeenCover {
  width?: number
  height: number
  className?: string | undefined
  onTap(): unknown
  children: ReactNode
  /** Lies on the card and takes taps of its own. */
  note?: ReactNode
}

/** A card with a picture that somebody has chosen. */
export function CoverCard({
  card,
  cover,
  palette,
  width = 343,
  height,
  className,
  onTap,
  children,
  note,
}: Props) {
  return (
    <article
      ref={card}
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
