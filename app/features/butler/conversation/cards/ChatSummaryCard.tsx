import type { ReactNode } from 'react'
import { formatDate, parseLocalDateTime } from '../../../../../shared/dates'
import { FlowType } from '../../../../../shared/records/bill'
import {
  type ChatSummary,
  ChatSummaryData,
  type ChatSummaryPerson,
} from '../../../../../shared/records/chatCards'
import { appEventBus } from '../../../../core/AppEventBus'
import { amountText, formatSignedAmount } from '../../../../core/amounts'
import { appRouter } from '../../../../core/router'
import { ProfileAvatar } from '../../../../ui/pictures'
import clip from '../../../../ui/pictures/paper-clip.svg'
import { TapGuard } from '../../../../ui/TapGuard'
import { userService } from '../../../account/UserService'
import type { ImMessage } from '../../../chat/imTypes'
import { BottomNavigatorType } from '../../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../../home/events'
import { pushRoute } from '../../../home/navigation'
import { useChatInput } from '../ChatInput'
import { readChatCardData } from '../keeperMessages'
import { ChatCard } from './ChatCard'
import styles from './ChatSummaryCard.module.css'
import cardStyles from './cards.module.css'

/** What was booked in a week or a month: by both together, then by each. */
export function ChatSummaryCard({ message }: { message: ImMessage }) {
  const input = useChatInput()
  const { summary } = ChatSummaryData.fromJson(readChatCardData(message))
  const follow = () => {
    if (summary.route) input.hideChatKeyboard()
    return openSummaryTip(summary)
  }
  return (
    <ChatCard message={message} gap={16} className={styles.place}>
      <article className={styles.note} aria-label={summary.title}>
        <img src={clip} alt="" className={styles.clip} />
        <h2>{summary.title}</h2>
        <div className={styles.panel}>
          {rowsOf(summary).map(([face, person]) => (
            <section key={person.user_id ?? 0}>
              {face}
              <Figures person={person} />
            </section>
          ))}
        </div>
        {summary.tip && (
          <TapGuard className={styles.tip} onTap={follow}>
            {summary.tip}
          </TapGuard>
        )}
      </article>
    </ChatCard>
  )
}

/** The two together, the reader, the partner. Of several for one place the last counts. */
function rowsOf({ items }: ChatSummary): [face: ReactNode, person: ChatSummaryPerson][] {
  const isReader = (id: number | null) => userService().isCurrentUserId(id)
  const places: [ReactNode, (id: number | null) => boolean][] = [
    [<b key="both">共同</b>, (id) => id === null],
    [<Face key="self" of={userService().getUserInfo()} />, isReader],
    [<Face key="partner" of={userService().getFriendInfo()} />, (id) => id !== null && !isReader(id)],
  ]
  return places.flatMap(([face, isHere]) => {
    const person = items.findLast(({ user_id }) => isHere(user_id))
    return person ? [[face, person]] : []
  })
}

const Face = ({ of }: { of: Parameters<typeof ProfileAvatar>[0]['profile'] }) => (
  <ProfileAvatar profile={of} size={32} borderWidth={2} borderColor="white" />
)

const kinds = [
  ['expense', '支出'],
  ['income', '收入'],
  ['store', '存入'],
] as const

function Figures({ person }: { person: ChatSummaryPerson }) {
  return (
    <div className={styles.figures}>
      {kinds.map(([kind, verb]) => {
        const total = person[kind]
        return (
          total && (
            <p key={kind} className={cardStyles.line}>
              <span className={styles[kind]}>
                <i style={{ background: FlowType[kind].badgeColor }}>{FlowType[kind].label.slice(0, 1)}</i>共
                {verb}
                <b>{total.flow_count}</b>笔
              </span>
              <span className={styles.total}>
                合计：<span className="figure">{amountText(total.total_amount)}</span>
              </span>
            </p>
          )
        )
      })}
      <p className={styles.remain}>
        结余：<span className="figure">{formatSignedAmount(person.remain, { showPlus: false })}</span>
      </p>
    </div>
  )
}

/** Where more can be seen: the page that it names, else the reports of that period. */
export async function openSummaryTip({ route, start_time, period }: ChatSummary): Promise<void> {
  const day = formatDate(parseLocalDateTime(start_time) ?? new Date())
  if (route) return pushRoute(route, day)
  // Only a home page that stands hears of it.
  await appRouter().go('/home')
  appEventBus().fireEvent(new SwitchHomeTabEvent(BottomNavigatorType.chart, undefined, period, day))
}
