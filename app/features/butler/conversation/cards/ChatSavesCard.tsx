import { type SaveReminder, SaveReminders } from '../../../../../shared/records/chatCards'
import { SaveType } from '../../../../../shared/records/plan'
import { amountText } from '../../../../core/amounts'
import { trackCmgoEvent } from '../../../../core/analytics'
import { classes } from '../../../../ui/classes'
import check from '../../../../ui/icons/check-white.svg'
import { TapGuard } from '../../../../ui/TapGuard'
import { userService } from '../../../account/UserService'
import type { ImMessage } from '../../../chat/imTypes'
import { openSavingPlanDetail } from '../../../plan/savingsPlans'
import { readChatCardData } from '../keeperMessages'
import { ChatCard } from './ChatCard'
import styles from './ChatSavesCard.module.css'
import cardStyles from './cards.module.css'

/** What the plans ask for on a day, and who has saved it. */
export function ChatSavesCard({ message }: { message: ImMessage }) {
  const { saves } = SaveReminders.fromJson(readChatCardData(message))
  return (
    <ChatCard message={message} className={styles.reminders}>
      {saves.map((reminder) => (
        <SaveReminderCard key={reminder.plan_id} reminder={reminder} />
      ))}
    </ChatCard>
  )
}

function SaveReminderCard({ reminder }: { reminder: SaveReminder }) {
  const { plan_id, plan_name, date, method, record } = reminder
  const isReader = ({ user_id }: { user_id: number | null }) => userService().isCurrentUserId(user_id)
  const people = [
    [userService().getUserInfo(), record.find(isReader)],
    [userService().getFriendInfo(), record.find((one) => !isReader(one))],
  ] as const
  const open = () => {
    trackCmgoEvent('AI.Message.RemindCard.Button.CK', { type: '存钱消息' })
    return openSavingPlanDetail(plan_id)
  }
  return (
    <TapGuard className={classes(cardStyles.card, styles.reminder)} onTap={open}>
      <span className={cardStyles.line}>
        <b className={cardStyles.text}>{plan_name}</b>
        <small>{date.replaceAll('-', '.')}</small>
      </span>
      {people.map(([person, { saved, unit } = { saved: false, unit: 0 }], index) => (
        <span
          key={index === 0 ? 'self' : 'partner'}
          className={classes(cardStyles.line, saved && styles.saved)}
        >
          <span className={classes(styles.person, cardStyles.text)}>
            <i>{saved && <img src={check} alt="" width={12} height={12} />}</i>
            <span className={cardStyles.text}>{person?.nickname}</span>
          </span>
          <span>
            {saved ? '已存' : '待存'}{' '}
            <span className="figure">
              {!saved && method === SaveType.daily_free.name ? '__' : amountText(unit)}
            </span>
          </span>
        </span>
      ))}
    </TapGuard>
  )
}
