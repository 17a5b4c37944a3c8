import { type CSSProperties, useState } from 'react'
import type { FlowReactionModel } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import { Emoji } from '../../../ui/Emoji'
import { ProfileAvatar } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import styles from './FlowReactionChip.module.css'

interface Props {
  reaction: FlowReactionModel
  /** Unfolds as it appears. */
  isNew: boolean
  onTap(): unknown
}

/** An emoji and the faces of those who chose it. A tap joins them, or leaves. */
export function FlowReactionChip({ reaction, isNew, onTap }: Props) {
  const { emoji, user_ids } = reaction
  const [chosen, setChosen] = useState({ by: user_ids, before: user_ids })
  if (chosen.by.join() !== user_ids.join()) setChosen({ by: user_ids, before: chosen.by })
  const users = userService()
  const names = user_ids.map((id) => users.profileForUserId(id)?.nickname ?? '')
  return (
    <TapGuard
      className={classes(styles.chip, isNew && styles.new)}
      style={{ '--faces': `${20 + 18 * (user_ids.length - 1)}px` } as CSSProperties}
      aria-label={`${emoji} ${names.join('、')}`}
      aria-pressed={user_ids.some((id) => users.isCurrentUserId(id))}
      onTap={onTap}
    >
      <Emoji emoji={emoji} size={22} />
      <span className={styles.faces}>
        {user_ids.map((id, index) => (
          <span
            key={id}
            className={classes(styles.face, !chosen.before.includes(id) && styles.joined)}
            style={{ '--place': index } as CSSProperties}
          >
            <ProfileAvatar
              profile={users.profileForUserId(id)}
              size={20}
              borderWidth={index > 0 ? 2 : 0}
              borderColor="white"
            />
          </span>
        ))}
      </span>
    </TapGuard>
  )
}
