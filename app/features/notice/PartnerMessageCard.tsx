import { ShadowCard } from '../../ui/buttons'
import { ProfileAvatar } from '../../ui/pictures'
import { userService } from '../account/UserService'
import styles from './PartnerMessageCard.module.css'

export interface PartnerMessage {
  user_id: number
  content: string
}

/** What the partner says; one's own messages and empty ones aren't shown. */
export function PartnerMessageCard({ message: { user_id, content } }: { message: PartnerMessage }) {
  if (userService().isCurrentUserId(user_id) || content === '') return null
  const sender = userService().profileForUserId(user_id)
  return (
    <ShadowCard className={styles.card}>
      <ProfileAvatar profile={sender} size={36} />
      <div>
        <p className="regular15_999999">{sender?.nickname}</p>
        <p className="medium15_333333">{content}</p>
      </div>
    </ShadowCard>
  )
}
