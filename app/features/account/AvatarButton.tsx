import cameraBadge from '../../ui/icons/camera-badge.svg'
import { type Face, ProfileAvatar } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import styles from './AvatarButton.module.css'

interface Props {
  label: string
  profile: Face
  /** With its border. */
  size: number
  borderWidth?: number | undefined
  onTap(): unknown
}

/** One's own picture, which a tap changes. */
export function AvatarButton({ label, profile, size, borderWidth = 3, onTap }: Props) {
  return (
    <TapGuard aria-label={label} onTap={onTap}>
      <ProfileAvatar
        profile={profile}
        size={size - 2 * borderWidth}
        borderWidth={borderWidth}
        borderColor="white"
      />
      <img className={styles.camera} src={cameraBadge} alt="" width={26} height={26} />
    </TapGuard>
  )
}
