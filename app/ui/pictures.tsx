import { type ReactNode, useState } from 'react'
import type { UserProfileModel } from '../../shared/records/user'
import boy from './pictures/avatar-boy.svg'
import girl from './pictures/avatar-girl.svg'
import unknown from './pictures/avatar-unknown.svg'
import styles from './pictures.module.css'

export function isHttpUrl(text: string | null | undefined): text is string {
  return /^https?:\/\//.test(text ?? '')
}

interface RoundedImageProps {
  source: string | null | undefined
  width: number
  height?: number
  radius?: number
  fit?: 'cover' | 'contain'
  /** Stands in while the picture comes, when it fails, and when there is none. */
  placeholder?: ReactNode
}

/** A picture from the server. Its room is kept from the start, and a broken one never shows as broken. */
export function RoundedImage({
  source,
  width,
  height = width,
  radius = 0,
  fit = 'cover',
  placeholder,
}: RoundedImageProps) {
  const [loaded, setLoaded] = useState<string | null>(null)
  const size = { width, height, borderRadius: radius }
  return (
    <span className={styles.frame} style={size}>
      {(!isHttpUrl(source) || loaded !== source) && (placeholder ?? <span className={styles.placeholder} />)}
      {isHttpUrl(source) && (
        <img
          src={source}
          alt=""
          className={loaded === source ? styles.shown : styles.coming}
          style={{ objectFit: fit }}
          onLoad={() => setLoaded(source)}
          onError={() => setLoaded(null)}
          draggable={false}
        />
      )}
    </span>
  )
}

/** The picture of somebody without one: 1 is a boy, 0 unknown, anything else a girl. */
export function defaultAvatar(gender: number | null | undefined): string {
  if (!gender) return unknown
  return gender === 1 ? boy : girl
}

type Face = Pick<UserProfileModel, 'avatar' | 'gender'> &
  Partial<Pick<UserProfileModel, 'is_virtual' | 'is_expired'>>

interface ProfileAvatarProps {
  profile: Face | null
  size: number
  borderWidth?: number
  borderColor?: string
  /** Shown for nobody, and for a mascot partner whose term is over. */
  children?: ReactNode
}

export function ProfileAvatar({
  profile,
  size,
  borderWidth = 0,
  borderColor = 'transparent',
  children,
}: ProfileAvatarProps) {
  const isGone = profile === null || (profile.is_virtual && profile.is_expired)
  const face = profile && <img src={defaultAvatar(profile.gender)} alt="" width={size} height={size} />
  return (
    <span className={styles.avatar} style={{ padding: borderWidth, background: borderColor }}>
      {isGone ? (
        children
      ) : (
        <RoundedImage source={profile?.avatar} width={size} radius={size / 2} placeholder={face} />
      )}
    </span>
  )
}
