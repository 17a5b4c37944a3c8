import { type ReactNode, useEffect, useState } from 'react'
import type { UserProfileModel } from '../../shared/records/user'
import { Listeners } from '../core/Observable'
import { single } from '../core/single'
import { classes } from './classes'
import { useGatheredPicture } from './gatherPictures'
import boy from './pictures/avatar-boy.svg'
import girl from './pictures/avatar-girl.svg'
import unknown from './pictures/avatar-unknown.svg'
import mascot from './pictures/mascot-head.svg'
import styles from './pictures.module.css'

export function isHttpUrl(text: string | null | undefined): text is string {
  return /^https?:\/\//.test(text ?? '')
}

/** Stands in for a picture. */
export function ImagePlaceholder({ radius }: { radius: number }) {
  return <span className={styles.placeholder} style={{ borderRadius: radius }} />
}

interface NetworkImageProps {
  source: string | null
  /** Its own unless told. */
  width?: number
  height?: number
  /** How many times smaller than its own size it shows. */
  scale?: number
  radius?: number
  fit?: 'cover' | 'contain'
  placeholder?: ReactNode
  /** In place of a picture that didn't come; null for nothing. */
  errorContent?: ReactNode
  /** ms, in which the picture comes and the placeholder goes. */
  fade?: number
  fadeIn?: number
  fadeOut?: number
  onLoaded?(picture: HTMLImageElement): void
}

/** ms */
const usualFade = 200

/** Pictures that have been shown appear at once from then on. */
const shownBefore = new Set<string>()

const server = single(() => new Listeners())

/** The server is there again: pictures that didn't come are asked for once more. */
export const tryPicturesAgain = (): void => server().notify()

/** A picture from the server. A broken one never shows as broken. */
export function NetworkImage({
  source,
  width,
  height,
  scale = 1,
  radius = 0,
  fit = 'cover',
  placeholder = <ImagePlaceholder radius={25} />,
  errorContent = <ImagePlaceholder radius={25} />,
  fade = usualFade,
  fadeIn = fade,
  fadeOut = fade,
  onLoaded,
}: NetworkImageProps) {
  const [loaded, setLoaded] = useState(() => (source && shownBefore.has(source) ? source : null))
  const [failed, setFailed] = useState<string | null>(null)
  const [tries, setTries] = useState(0)
  useEffect(() => {
    if (failed === null) return
    return server().subscribe(() => {
      setFailed(null)
      setTries((tries) => tries + 1)
    })
  }, [failed])
  const picture = useGatheredPicture(source)
  const isShown = source !== null && loaded === source
  const isCovered = useLater(isShown, fadeOut)
  const hasFailed = source !== null && failed === source
  const isFixed = width !== undefined && height !== undefined
  return (
    <span
      className={styles.frame}
      style={{ width: width ?? 'fit-content', height, borderRadius: radius || undefined }}
    >
      {!isShown && (hasFailed ? errorContent : placeholder)}
      {isShown && !isCovered && (
        <span className={styles.going} style={{ animationDuration: `${fadeOut}ms` }}>
          {placeholder}
        </span>
      )}
      {source !== null && picture !== null && (
        <img
          key={tries}
          src={picture}
          alt=""
          className={classes(isFixed ? styles.filling : styles.own, !isShown && styles.coming)}
          // A long list has many of them: what is usual stands in the style sheet.
          style={{
            objectFit: fit === 'cover' ? undefined : fit,
            transitionDuration: fadeIn === usualFade ? undefined : `${fadeIn}ms`,
            zoom: isFixed || scale === 1 ? undefined : 1 / scale,
          }}
          onLoad={({ currentTarget }) => {
            shownBefore.add(source)
            setLoaded(source)
            onLoaded?.(currentTarget)
          }}
          onError={() => setFailed(source)}
          draggable={false}
        />
      )}
    </span>
  )
}

/** True once a value has been true for so many ms; at once where it was from the start. */
function useLater(value: boolean, pause: number): boolean {
  const [later, setLater] = useState(value)
  useEffect(() => {
    const timer = setTimeout(() => setLater(value), value ? pause : 0)
    return () => clearTimeout(timer)
  }, [value, pause])
  return value && later
}

interface RoundedImageProps {
  source: string | null | undefined
  width: number
  height?: number
  radius?: number
  fit?: 'cover' | 'contain'
  /** Stands in while the picture comes, when it fails, and when there is none. */
  placeholder?: ReactNode
  /** ms, in which the picture comes. */
  fade?: number
}

/** The same with its room kept from the start. A path on the phone is never loaded. */
export function RoundedImage({
  source,
  width,
  height = width,
  radius = 0,
  fit = 'cover',
  placeholder = <ImagePlaceholder radius={radius} />,
  fade = usualFade,
}: RoundedImageProps) {
  return (
    <NetworkImage
      source={isHttpUrl(source) ? source : null}
      width={width}
      height={height}
      radius={radius}
      fit={fit}
      placeholder={placeholder}
      errorContent={placeholder}
      fade={fade}
    />
  )
}

/** The picture of somebody without one: 1 is a boy, 0 unknown, anything else a girl. */
export function defaultAvatar(gender: number | null | undefined): string {
  if (!gender) return unknown
  return gender === 1 ? boy : girl
}

export type Face = Pick<UserProfileModel, 'avatar' | 'gender'> &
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
  const across = size + 2 * borderWidth
  const isGone = profile === null || (profile.is_virtual && profile.is_expired)
  const face = profile && (
    <img
      src={profile.is_virtual ? mascot : defaultAvatar(profile.gender)}
      alt=""
      width={size}
      height={size}
    />
  )
  return (
    <span
      className={styles.avatar}
      style={{ width: across, height: across, padding: borderWidth, background: borderColor }}
    >
      {isGone ? (
        children
      ) : (
        <RoundedImage source={profile?.avatar} width={size} radius={size / 2} placeholder={face} />
      )}
    </span>
  )
}
