import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { type NoticeItemModel, NotificationType } from '../../../../shared/records/notice'
import { classes } from '../../../ui/classes'
import { EmojiText } from '../../../ui/Emoji'
import { RoundedImage } from '../../../ui/pictures'
import unread from '../../../ui/pictures/unread-campaign.svg'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './NoticeCard.module.css'

interface Props {
  notice: NoticeItemModel
  type: NotificationType
  onTap(): unknown
}

export function NoticeCard({ notice, type, onTap }: Props) {
  const isUnread = notice.status === 0
  if (type === NotificationType.campaign) {
    return (
      <TapGuard className={styles.campaign} aria-label={notice.title} onTap={onTap}>
        <RoundedImage
          source={notice.image}
          width={343}
          height={131}
          placeholder={<span className={classes(styles.headline, 'medium17_333333')}>{notice.title}</span>}
        />
        {isUnread && <img src={unread} alt="未读" className={styles.new} />}
      </TapGuard>
    )
  }
  return (
    <TapGuard className={styles.card} onTap={onTap}>
      <span className={styles.time}>
        {formatNoticeTime(notice.datetime)}
        {isUnread && <i role="img" aria-label="未读" />}
      </span>
      {type === NotificationType.message ? (
        <span className={classes(styles.message, 'regular14_333333')}>
          <EmojiText text={notice.content} size={18} />
        </span>
      ) : (
        <>
          <span className={classes(styles.title, 'regular14_333333')}>{notice.title}</span>
          {notice.content && (
            <span className={classes(styles.body, 'regular13_999999')}>{notice.content}</span>
          )}
        </>
      )}
    </TapGuard>
  )
}

/** "2024年5月6日  07:08" */
export function formatNoticeTime(text: string): string {
  const moment = parseLocalDateTime(text)
  return moment ? formatDate(moment, 'yyyy年M月d日  HH:mm') : text
}
