import type { ReactNode } from 'react'
import { appRouter } from '../../../../core/router'
import { classes } from '../../../../ui/classes'
import { ProfileAvatar } from '../../../../ui/pictures'
import { userService } from '../../../account/UserService'
import type { ImMessage } from '../../../chat/imTypes'
import { ButlerAvatarView } from '../../ButlerAvatarView'
import { butlerService } from '../../ButlerService'
import { isKeeperMessage, isOwnSideMessage } from '../keeperMessages'
import styles from './ChatRow.module.css'

interface Props {
  message: ImMessage
  /** points above it */
  gap?: number
  children: ReactNode
}

/** Who says something stands beside it: the reader on the right, all others on the left. */
export function ChatRow({ message, gap = 12, children }: Props) {
  return (
    <div className={classes(styles.row, isOwnSideMessage(message) && styles.own)} style={{ marginTop: gap }}>
      <ChatAvatar message={message} />
      <div className={styles.content}>{children}</div>
    </div>
  )
}

function ChatAvatar({ message }: { message: ImMessage }) {
  const isKeeper = isKeeperMessage(message)
  const user = userService().getUserInfo()
  const person = message.body.sender === user?.im_name ? user : userService().getFriendInfo()
  const face = isKeeper ? <ButlerAvatarView size={28} /> : <ProfileAvatar profile={person} size={28} />
  const name = isKeeper
    ? butlerService().currentButlerInfo?.keeper_name || '小管家'
    : (person?.nickname ?? '对方')
  const hasPicture = isKeeper ? butlerService().currentButlerInfo?.avatar : person?.avatar
  if (hasPicture)
    return (
      <span className={classes(styles.avatar, styles.ringed)}>
        <span className="unseen">{name}</span>
        {face}
      </span>
    )
  return (
    <button
      type="button"
      className={styles.avatar}
      aria-label={name}
      aria-description="小管家设置"
      onClick={() => appRouter().push('/butler/butler_setting_page')}
    >
      {face}
    </button>
  )
}
