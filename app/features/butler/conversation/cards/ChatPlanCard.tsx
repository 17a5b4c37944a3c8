import { readJsonMap } from '../../../../../shared/json'
import { SaveType, SavingsPlanModel, saveTypeShortLabel } from '../../../../../shared/records/plan'
import { amountText } from '../../../../core/amounts'
import { classes } from '../../../../ui/classes'
import { TapGuard } from '../../../../ui/TapGuard'
import { userService } from '../../../account/UserService'
import type { ImMessage } from '../../../chat/imTypes'
import { planDateRangeText } from '../../../plan/planSummary'
import { openWishPlanCard } from '../../../plan/savingsPlans'
import { useChatInput } from '../ChatInput'
import { readChatCardData } from '../keeperMessages'
import { ChatCard } from './ChatCard'
import styles from './ChatPlanCard.module.css'
import cardStyles from './cards.module.css'

/** A plan by which the two save, as it is now. */
export function ChatPlanCard({ message }: { message: ImMessage }) {
  const input = useChatInput()
  const plan = SavingsPlanModel.fromJson(readJsonMap(readChatCardData(message), 'plan'))
  const { name, user_id, target, method, confirm_status, confirm_status_content } = plan
  const look = lookOf[confirm_status]
  const open = () => {
    input.hideChatKeyboard()
    return openWishPlanCard(plan)
  }
  return (
    <ChatCard message={message}>
      <article className={classes(cardStyles.card, styles.card)} aria-label="存钱计划卡片">
        <p>{userService().isCurrentUserId(user_id) ? '你' : '对方'}创建了一个新的存钱计划</p>
        <div className={styles.panel}>
          <p className={cardStyles.line}>
            <b className={cardStyles.text}>{name}</b>
            <span className={styles.target}>
              <i>存</i>
              <span className="figure">{amountText(target)}</span>
            </span>
          </p>
          <p>情侣存钱计划-{wayOf(method)}</p>
          <p>{planDateRangeText(plan)}</p>
        </div>
        <TapGuard
          className={classes(styles.button, look)}
          disabled={confirm_status < 0 || confirm_status > 2}
          onTap={open}
        >
          {confirm_status_content}
        </TapGuard>
      </article>
    </ChatCard>
  )
}

const lookOf: Record<number, string | undefined> = { 1: styles.waiting, 2: styles.confirmed }

const wayOf = (method: SaveType) =>
  saveTypeShortLabel(method === SaveType.unknown ? SaveType.daily_free : method).replace('\n', '')
