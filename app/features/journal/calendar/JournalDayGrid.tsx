import { type CSSProperties, memo, useEffect, useRef } from 'react'
import { daysFrom, daysInMonth, formatDate, parseDate } from '../../../../shared/dates'
import type { DayStatusModel, PairDayStatusModel } from '../../../../shared/records/journal'
import { today } from '../../../host/today'
import { classes } from '../../../ui/classes'
import { isHttpUrl, RoundedImage } from '../../../ui/pictures'
import blank from '../../../ui/pictures/wallet-blank.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { useObservable } from '../../../ui/useObservable'
import { WeekdayNames } from '../../../ui/WeekdayNames'
import { JournalCheckInTap } from '../checkIn/JournalCheckInTap'
import { JournalEntrySource } from '../checkIn/journalCheckInArguments'
import type { JournalCalendarVM } from './JournalCalendarVM'
import styles from './JournalDayGrid.module.css'

/** Points below the days, where the button lies. */
const footer = 126

interface Props {
  /** "2026-12" */
  month: string
  /** Day by day; none until they are known. */
  statuses: (PairDayStatusModel | null)[]
  /** The day to which the Tab key leads. */
  firstReached: string
  viewModel: JournalCalendarVM
}

/** One month: each day with the own wallet above the partner's. Nothing is drawn anew while a finger moves the months. */
export const JournalDayGrid = memo(function JournalDayGrid({
  month,
  statuses,
  firstReached,
  viewModel,
}: Props) {
  const [year = 0, number = 0] = month.split('-').map(Number)
  const days = daysFrom(`${month}-01`, 1, daysInMonth(year, number))
  const firstColumn = new Date(year, number - 1, 1).getDay() || 7
  const isKnown = statuses.length > 0
  const present = useObservable(today)
  const grid = useRef<HTMLDivElement>(null)
  const wasSeen = useRef(false)
  // On a small screen today may lie below. Whoever comes back finds the month as it was left.
  useEffect(() => {
    const cell = grid.current?.querySelector<HTMLElement>(`[data-day="${present}"]`)
    if (cell && !wasSeen.current)
      grid.current?.scrollTo({ top: cell.offsetTop + cell.offsetHeight + footer - grid.current.clientHeight })
    wasSeen.current = true
  }, [present])
  return (
    <div ref={grid} className={styles.month} aria-busy={!isKnown}>
      <div className={styles.grid}>
        <WeekdayNames className="regular13_999999" />
        {days.map((day, index) => {
          const status = statuses[index] ?? null
          return (
            <div
              key={day}
              className={styles.day}
              style={{ gridColumnStart: index === 0 ? firstColumn : undefined } as CSSProperties}
            >
              <span className={classes(styles.label, day === present && styles.today, 'figure')}>
                {day === present ? '今天' : index + 1}
              </span>
              <OwnDay
                day={day}
                status={status?.self.id ? status.self : null}
                isKnown={isKnown}
                isToCome={day > present}
                isStop={day === firstReached}
              />
              <PartnerDay day={day} status={status?.ta.id ? status.ta : null} viewModel={viewModel} />
            </div>
          )
        })}
      </div>
    </div>
  )
})

const nameOf = (day: string) => formatDate(parseDate(day) ?? new Date(), 'M月d日')

const JournalStatusImage = ({ image }: { image: string }) => (
  <RoundedImage source={image} width={40} placeholder={<img src={blank} alt="" width={40} height={40} />} />
)

interface DayProps {
  day: string
  status: DayStatusModel | null
}

interface OwnDayProps extends DayProps {
  isKnown: boolean
  isToCome: boolean
  isStop: boolean
}

function OwnDay({ day, status, isKnown, isToCome, isStop }: OwnDayProps) {
  const cell = { className: styles.cell, 'data-day': day, tabIndex: isStop ? 0 : -1 }
  if (isToCome && !status)
    return <TapGuard {...cell} aria-label={nameOf(day)} onTap={() => showToast('无法添加未来日期的状态哦')} />
  return (
    <JournalCheckInTap
      {...cell}
      aria-label={`${nameOf(day)} 我的钱包 ${isKnown ? (status?.title ?? '未打卡') : '加载中'}`}
      checkIn={() =>
        isKnown ? { day: parseDate(day) ?? new Date(), status, source: JournalEntrySource.history } : null
      }
    >
      {isKnown ? <JournalStatusImage image={status?.image ?? ''} /> : <i className={styles.unknown} />}
    </JournalCheckInTap>
  )
}

function PartnerDay({ day, status, viewModel }: DayProps & Pick<Props, 'viewModel'>) {
  if (!status || !isHttpUrl(status.image)) return <span className={styles.cell} />
  return (
    <TapGuard
      className={styles.cell}
      aria-label={`${nameOf(day)} Ta的钱包 ${status.title}`}
      onTap={() => viewModel.openPartnerStatus(day, status)}
    >
      <JournalStatusImage image={status.image} />
    </TapGuard>
  )
}
