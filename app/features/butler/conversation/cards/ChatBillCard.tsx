import { firstCharacters } from '../../../../../shared/characters'
import { FlowType } from '../../../../../shared/records/bill'
import type { ChatFlowItem } from '../../../../../shared/records/chatCards'
import { chatFlowToBillFlowModel } from '../../../../../shared/records/chatCards'
import { classes } from '../../../../ui/classes'
import deletion from '../../../../ui/icons/delete.svg'
import edit from '../../../../ui/icons/edit.svg'
import magnifier from '../../../../ui/icons/magnifier.svg'
import picture from '../../../../ui/icons/picture-marker.svg'
import { TapGuard } from '../../../../ui/TapGuard'
import { userService } from '../../../account/UserService'
import { signedAmount } from '../../../bill/list/billRowTexts'
import { CategoryIcon } from '../../../category/CategoryIcon'
import { useAppTypesConfig } from '../../../category/categoryConfig'
import type { ImMessage } from '../../../chat/imTypes'
import { useChatInput } from '../ChatInput'
import styles from './ChatBillCard.module.css'
import { ChatCard } from './ChatCard'
import cardStyles from './cards.module.css'
import {
  confirmDeleteChatFlow,
  isChatFlowDeleted,
  isOcrFlowMessage,
  openChatFlowDetail,
  openChatFlowEditor,
  readChatFlowGroups,
} from './chatFlows'

interface Props {
  message: ImMessage
  gap?: number
}

/** Bills that the butler has booked, as they are now. */
export function ChatBillCard({ message, gap }: Props) {
  const input = useChatInput()
  const groups = readChatFlowGroups(message)
  const isGone = groups.every(({ flows }) => flows.every(isChatFlowDeleted))
  const [first] = groups[0]?.flows ?? []
  const isSaving = first?.flow_type === FlowType.store
  return (
    <ChatCard message={message} {...(gap !== undefined && { gap })}>
      <article className={cardStyles.card} aria-label="账单卡片">
        {groups.map(({ title, date, flows }, index) => (
          <section key={date} className={styles.group}>
            <header className={cardStyles.line}>
              <span>{isGone && index === 0 ? '账单信息' : title}</span>
              <span>{flows.every(isChatFlowDeleted) ? '已删除' : date}</span>
            </header>
            {flows.map((flow) => (
              <ChatFlowRow key={flow.id} flow={flow} isOneOfMany={flows.length > 1} />
            ))}
          </section>
        ))}
      </article>
      {first && !isChatFlowDeleted(first) && !isOcrFlowMessage(message) && (
        <div className={styles.actions}>
          <TapGuard
            aria-label={isSaving ? '取消存入' : '删除账单'}
            onTap={() => confirmDeleteChatFlow(first)}
          >
            <img src={deletion} alt="" width={16} height={16} />
          </TapGuard>
          <TapGuard
            aria-label={isSaving ? '查看存钱计划' : '编辑账单'}
            onTap={() => {
              input.hideChatKeyboard()
              return openChatFlowEditor(first)
            }}
          >
            <img src={isSaving ? magnifier : edit} alt="" width={16} height={16} />
          </TapGuard>
        </div>
      )}
    </ChatCard>
  )
}

function ChatFlowRow({ flow, isOneOfMany }: { flow: ChatFlowItem; isOneOfMany: boolean }) {
  const input = useChatInput()
  const config = useAppTypesConfig()
  const bill = chatFlowToBillFlowModel(flow)
  const { flow_type, remark, amount_type, plan_name, amount_user, images } = flow
  const isDeleted = isChatFlowDeleted(flow)
  const open = () => {
    if (isDeleted) return
    input.hideChatKeyboard()
    return openChatFlowDetail(flow)
  }
  return (
    <TapGuard className={styles.row} onTap={open}>
      <CategoryIcon bill={bill} config={config} size={24} />
      <span className={styles.words}>
        <span className={styles.title}>
          <b className={cardStyles.text}>
            {flow_type === FlowType.store ? plan_name : remark || amount_type}
          </b>
          {images.length > 0 && <img src={picture} alt="有图片" width={16} height={16} />}
          {isDeleted && isOneOfMany && <i>已删除</i>}
        </span>
        <span className={styles.owner}>
          <span className={cardStyles.text}>{ownerOf(amount_user)}</span> <span>{flow_type.label}</span>
        </span>
      </span>
      <span className={classes(styles.amount, styles[isDeleted ? 'deleted' : flow_type.name], 'figure')}>
        {signedAmount(bill)}
      </span>
    </TapGuard>
  )
}

const longestName = 5

function ownerOf(userId: number | null): string {
  if (userId === null) return '共同'
  const name = userService().profileForUserId(userId)?.nickname ?? ''
  const start = firstCharacters(name, longestName)
  return start === name ? name : `${start}...`
}
