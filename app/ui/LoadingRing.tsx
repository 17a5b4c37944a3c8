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
}

/** In the middle of a page, usually a dark one, until a picture or a video has come. */
export function LoadingRing({ isBlack, rotation = ACProgressRotationEnum.clockwise }: Props) {
  return (
    <span
      className={classes(styles.ring, isBlack && styles.black)}
      style={{ animationDirection: rotation.direction }}
      role="progressbar"
      aria-label="加载中"
    />
  )
}
