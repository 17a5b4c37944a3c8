import type { ReactNode } from 'react'
import type { UserProfileModel } from '../../../shared/records/user'
import { ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import styles from './InfoCard.module.css'

interface Props {
  /** Lies over the upper edge of the card. */
  avatar: ReactNode
  id: number | null | undefined
  /** Rows. */
  children: ReactNode
}

/** What a profile tells of a person. */
export function InfoCard({ avatar, id, children }: Props) {
  return (
    <ShadowCard className={styles.card}>
      <div className={styles.avatar}>{avatar}</div>
      <p className={classes(styles.id, 'regular13_999999')}>ID : {id}</p>
      {children}
    </ShadowCard>
  )
}

/** How somebody signed in, and with which version of the app. */
export function InfoFooter({ profile }: { profile: UserProfileModel | null }) {
  return (
    <dl className={classes(styles.footer, 'regular13_999999')}>
      <dt>登录方式</dt>
      <dd>{profile?.login_type}</dd>
      <dt>版本</dt>
      <dd>{profile?.appv && `V${profile.appv}`}</dd>
    </dl>
  )
}
