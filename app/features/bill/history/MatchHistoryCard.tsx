import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import type { MatchHistoryModel } from '../../../../shared/records/matchHistory'
import { appEventBus } from '../../../core/AppEventBus'
import { ShadowCard } from '../../../ui/buttons'
import { ThinDivider } from '../../../ui/marks'
import { ProfileAvatar } from '../../../ui/pictures'
import { isInOtherCurrency } from './HistoryImportViewModel'
import { HistoryRangeDropdown } from './HistoryRangeDropdown'
import { HistoryRangeSelectedEvent } from './HistoryRangeSelectedEvent'
import styles from './MatchHistoryCard.module.css'

/** A text that is no date stays as it is. */
function shownDay(text: string | null): string {
  const day = parseLocalDateTime(text ?? '')
  return day ? formatDate(day, 'yyyy.M.d') : (text ?? '')
}

export function MatchHistoryCard({ history }: { history: MatchHistoryModel }) {
  const { start_date, end_date, range } = history
  return (
    <ShadowCard className={styles.card}>
      <p className="medium14_333333">
        {shownDay(start_date)}—{shownDay(end_date)}
        {isInOtherCurrency(history) && ` ${history.currency_code}`}
      </p>
      <div className={styles.two}>
        <Person avatar={history.self_avatar} gender={history.self_gender} nickname={history.self_nickname} />
        <span className="medium14_333333">&</span>
        <Person avatar={history.ta_avatar} gender={history.ta_gender} nickname={history.ta_nickname} />
      </div>
      <ThinDivider />
      <p className="medium14_333333">选择账单范围</p>
      <HistoryRangeDropdown
        selected={range}
        onChoose={(chosen) => appEventBus().fireEvent(new HistoryRangeSelectedEvent(chosen))}
      />
    </ShadowCard>
  )
}

interface PersonProps {
  avatar: string | null
  gender: number | null
  nickname: string | null
}

function Person({ avatar, gender, nickname }: PersonProps) {
  return (
    <span className={styles.person}>
      <ProfileAvatar profile={{ avatar: avatar ?? '', gender: gender ?? 0 }} size={20} />
      <span className="medium14_333333">{nickname}</span>
    </span>
  )
}
