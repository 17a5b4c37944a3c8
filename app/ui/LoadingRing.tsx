import type { CSSProperties } from 'react'
import { enumeration, type MemberOf } from '../../shared/enumeration'
import { classes } from './classes'
import styles from './LoadingRing.module.css'

export const ACProgressRotationEnum = enumeration('ACProgressRotationEnum', {
  clockwise: { label: '顺时针', direction: 'normal' },
  anticlock: { label: '逆时针', direction: 'reverse' },
})

interface Props {
  isBlack?: boolean
  rotation?: MemberOf<typeof ACProgressRotationEnum>
  /** From 0 to 1, how much has come. Without it the ring turns. */
  share?: number | undefined
}

/** In the middle of a page, usually a dark one, until a picture or a video has come. */
export function LoadingRing({ isBlack, rotation = ACProgressRotationEnum.clockwise, share }: Props) {
  const isTold = share !== undefined
  return (
    <span
      className={classes(styles.ring, isBlack && styles.black, isTold && styles.told)}
      style={{ animationDirection: rotation.direction, '--share': share } as CSSProperties}
      role="progressbar"
      aria-label="加载中"
      aria-valuenow={isTold ? Math.round(share * 100) : undefined}
    />
  )
}
